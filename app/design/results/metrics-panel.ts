/*
 * Puts the figures of the latest simulation and of the form into the page, each text going to the
 * element whose id is its key. Chips and panel wait for a result and put the stale mark on what it
 * says; material, bracing, cost and weight are read from the form and go without one. The DSP rows
 * have two writers: the panel update in single-driver mode and `updateDspRecommendation` in
 * multi-way mode, each leaving them alone in the other's mode.
 */
import { html, nothing } from 'lit-html'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { g, show, t } from '../../shell/page-helpers'
import { renderInto, withBold } from '../../shell/render-into'
import { isMultiWayActive, numberIn } from '../form-values'
import { updateMatInfo } from '../material-card'
import { materialOf } from '../materials'
import { simData, staleMark } from '../simulation'
import { chamberProviso } from './chamber-proviso'
import { movingMass } from './driver-totals'
import { dspRecommendation, dspTexts, groupHints } from './dsp-hints'
import { findResonancePeakZ } from './impedance-peak'
import {
  cabinetWeight,
  chipTexts,
  costTexts,
  formTexts,
  metricTexts,
  portLengthStatus,
  portRecLabel,
  remarks,
  type Texts,
} from './metric-texts'
import { updatePortGeometryBanner } from './port-geometry-banner'

function write(texts: Texts): void {
  for (const [id, text] of Object.entries(texts)) t(id, text)
}

/** What the last result says, which is a former design's after a failure. */
function writeResult(texts: Texts): void {
  // `43 Hz` gets the mark; an empty text and the dash stay bare, since they hold no figure that
  // could be outdated.
  for (const [id, text] of Object.entries(texts)) t(id, text && text !== '—' ? text + staleMark() : text)
}

function updateChips(): void {
  if (!simData) return
  writeResult(chipTexts(simData, g))
  updatePortGeometryBanner()
}

function updateMetricsPanel(): void {
  if (!simData) return
  writeResult(metricTexts(simData, g))
  writeResult(remarks(simData, chamberProviso()))
  write(formTexts(g))
  // Has to come after `metricTexts`, which writes `mlMat` and `mlBrace` from the result: the
  // form's present choice replaces them here.
  updateShellFigures()
  // The result was computed as a duct network while the form names another box type.
  const isPathUnchosen = simData.metrics.boxType === 'network' && g('boxType') !== 'network'
  show('pathCountsFirst', isPathUnchosen)
  updateMatInfo()
  // The rest describes a single driver and would overwrite the rows that multi-way mode fills for
  // its groups.
  if (isMultiWayActive()) return
  // The metrics are spread last, so one named `Pe` or `Re` would win over the form's value.
  const load = {
    Pe: numberIn(g, 'Pe'),
    Re: numberIn(g, 'Re'),
    ...simData.metrics,
  }
  write(dspTexts(load, staleMark()))
  renderInto('dspRec', withBold(dspRecommendation(load, staleMark())))
  // Removes the hints per group that multi-way mode may have left.
  renderInto('dspGroups', nothing)
}

/** What follows from the form's shell alone: never a former design's, and renewed without a single-driver result. */
function updateShellFigures(): void {
  const mlBrace = document.querySelector('#bracingType :checked')?.textContent ?? '—'
  write({ mlMat: materialOf(g('material')).name, mlBrace, ...costTexts(g) })
}

const DSP_ROWS = ['dspAmp', 'dspZ', 'dspHPF', 'dspEQ', 'dspLim']

/** In multi-way mode every driver group has an amplifier and a hint of its own. */
export function updateDspRecommendation(): void {
  if (!isMultiWayActive()) return
  const bands = page.multiwayData?.bands ?? []
  for (const id of DSP_ROWS) t(id, bands.length ? '— (per-grup, lihat di bawah)' : '— (per-grup)')
  renderInto('dspRec', bands.length ? hintsFor(bands) : tr('mw_active_run_for_rec'))
  renderInto('dspGroups', bands.length ? hintsFor(bands) : nothing)
}

/**
 * Gives a plain sentence when no group yields a hint, otherwise one paragraph per hint.
 */
function hintsFor(bands: MultiwayBand[]) {
  const hints = groupHints(page.driverGroups ?? [], bands, staleMark())
  if (!hints.length) return 'Belum ada driver di tiap grup.'
  return hints.map(({ label, hint }) => html`<p><b>${label}</b>${hint}</p>`)
}

/** The cabinet's estimated weight, kg, in either mode. */
export const presentWeight = () =>
  cabinetWeight(g, isMultiWayActive() ? movingMass(page.driverGroups ?? []) : undefined)

const portLengthConfirmLabel = () => portLengthStatus(g)

const published = publish({
  updateChips,
  updateMetricsPanel,
  updateShellFigures,
  updateDspRecommendation,
  presentWeight,
  findResonancePeakZ,
  portRecLabel,
  portLengthConfirmLabel,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
