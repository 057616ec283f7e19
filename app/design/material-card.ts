/*
 * Fills the material card from the form's choices and the latest simulation. `updateMatInfo`
 * refreshes everything, while the finish advice can also be refreshed alone. The functions are
 * published on `page` as well, for callers that don't import them.
 */
import { MAT_INFO } from '../../contract/shell-materials'
import { tr } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { g, t } from '../shell/page-helpers'
import { renderInto, withBold } from '../shell/render-into'
import { isMultiWayActive } from './form-values'
import { FINISH_ADVICE, MATERIAL_ADVICE, materialFill, materialOf } from './materials'
import { frontAndSide } from './results/panel-resonances'
import { simData, staleMark } from './simulation'

/** Refreshes the material's constants, the two panel resonances and both advice texts. */
export function updateMatInfo(): void {
  const { density, E, eta } = materialOf(g('material'))
  t('matDensity', `${density} kg/m³`)
  t('matE', `${E.toFixed(1)} GPa`)
  t('matEta', `η = ${eta.toFixed(3)}`)
  showPanelResonances()
  updateMatSug()
  updateFinishSug()
}

function showPanelResonances(): void {
  // With several ways, the first band that has panel resonances stands for the cabinet, and its
  // label is added to the figures.
  const band = isMultiWayActive()
    ? page.multiwayData?.bands.find(({ panelResonances }) => panelResonances)
    : undefined
  const resonances = isMultiWayActive() ? band?.panelResonances : simData?.panelResonances
  const ids = ['panelFr0', 'panelFr1']
  if (resonances) {
    const suffix = (band ? ` (${band.label})` : '') + staleMark()
    const pair = frontAndSide(resonances)
    ids.forEach((id, i) => {
      t(id, pair[i] ? `${pair[i].freq} Hz${suffix}` : '—')
    })
  } else if (isMultiWayActive()) {
    // Only the multi-way case says that nothing is simulated yet; with a single driver and no
    // result the present text stays.
    for (const id of ids) t(id, tr('not_simulated_yet'))
  }
}

/**
 * `hasOwn` keeps inherited names such as `constructor` from passing as a key; an unknown key shows
 * a dash.
 */
const advice = (texts: Readonly<Record<string, string>>, key: string) =>
  withBold(Object.hasOwn(texts, key) ? texts[key] : '—')

function updateMatSug(): void {
  renderInto('matSugText', advice(MATERIAL_ADVICE, g('material')))
}

/**
 * An empty finish counts as carpet.
 */
export function updateFinishSug(): void {
  renderInto('finishSugText', advice(FINISH_ADVICE, g('finishType') || 'carpet'))
}

/** Fill of the chosen material in drawings. */
export const getMatColor = (): string => materialFill(g('material'))

const published = publish({ MAT_INFO, updateMatInfo, updateMatSug, updateFinishSug, getMatColor })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
