/*
 * Draws the response of each group's crossover, the sum of the groups and two handles per group as
 * one SVG template. Everything is computed anew from the texts the rows show at the moment, so an
 * edit appears before it is sent. The sum comes from the simulation's result on `page` if there is
 * one, else from the levels just computed. Nothing here handles a drag: the handles only carry the
 * group and the side as data attributes.
 */
import { html, nothing, svg } from 'lit-html'
import { DECADE_LINES } from '../../../display/frequency-axis'
import { page } from '../../../shell/page'
import { colourAt, xOfHandle } from '../../components/plot'
import { frequencyLines, levelLine } from '../../components/plot-grid'
import { alignmentOf } from './alignment-texts'
import { actualSumPoints, CROSSOVER_PLOT, groupLevelsDb, idealSumDb, levelPoints } from './crossover-response'
import { type Row, shownTexts } from './crossover-rows'

export const CORNER_OF_SIDE = { low: 'crossoverLow', high: 'crossoverHigh' } as const

/**
 * One end of a group's pass band. The selected handle is found by the identity of `row`, so it
 * must be the same object as in the list that is drawn.
 */
export interface Handle {
  row: Row
  side: keyof typeof CORNER_OF_SIDE
}

const ACTUAL = 'Sum (actual — Simulation combinedSPL, includes delay/polarity/position)'
const IDEALISED = 'Sum (idealized — no Simulation run yet; coherent in-phase magnitude only)'
const ABOUT_THE_SUM =
  'Setelah simulasi multi-way dijalankan, garis Sum adalah kurva gabungan dari tab Simulation (memperhitungkan fase), dinormalkan ke puncak 0 dB, sehingga notch nyata akibat offset, polaritas, atau delay yang tidak selaras ikut terlihat. Sebelum itu, garis ini hanya jumlah magnitudo ideal yang sefase: hampir selalu datar pada crossover LR, dan hanya memeriksa pembagian elektrisnya.'

function sumLine(levels: number[][]): { points: string; label: string } | undefined {
  // With fewer than two groups there is nothing to add up, and both the line and its legend
  // disappear.
  if (levels.length < 2) return undefined
  const actual = actualSumPoints(page.multiwayData)
  // The note on recalculation is added to either label, so an outdated curve stays visible with
  // its mark.
  const isDue = page.__mwResultStatus === 'stale' || page.__mwResultStatus === 'pending'
  return {
    points: actual ?? levelPoints(idealSumDb(levels)),
    label: (actual ? ACTUAL : IDEALISED) + (isDue ? ' · menghitung ulang…' : ''),
  }
}

/** A side that is switched off has its handle at the edge. */
function handle({ row, side }: Handle, selected?: Handle) {
  const corner = alignmentOf(shownTexts(row))[CORNER_OF_SIDE[side]]
  // A corner of 0 means no filter and has no place on a frequency axis. The low handle then sits
  // at the left edge and the high one at the right.
  const x = corner > 0 ? xOfHandle(CROSSOVER_PLOT, corner) : CROSSOVER_PLOT[side === 'low' ? 'left' : 'right']
  const radius = selected?.row === row && selected.side === side ? 7 : 5.5
  // The circle of radius 14 is there to be hit by the pointer, being much larger than the visible
  // point of 5.5 or 7.
  return svg`<g class="lc-handle ${row.isLocked ? 'locked' : ''}">
    <circle class="lc-hit" data-group=${row.index} data-handle=${side} cx=${x} cy=${CROSSOVER_PLOT.top} r="14"></circle>
    <circle class="lc-point" cx=${x} cy=${CROSSOVER_PLOT.top} r=${radius} fill=${colourAt(row.index)}></circle>
  </g>`
}

export function crossoverGraph(rows: Row[], selected?: Handle) {
  // Curves take their colour from the position in `rows`, handles from `row.index`. They match as
  // long as the two agree.
  const levels = rows.map(row => groupLevelsDb(alignmentOf(shownTexts(row))))
  const sum = sumLine(levels)
  return html`<div class="lc-graph"><svg viewBox="0 0 900 220" role="img" aria-label="Crossover response of each group">
      ${frequencyLines(CROSSOVER_PLOT, DECADE_LINES, 212)}${levelLine(CROSSOVER_PLOT, 0)}
      ${levels.map((group, i) => svg`<polyline class="xo-curve" stroke=${colourAt(i)} points=${levelPoints(group)}></polyline>`)}
      ${sum ? svg`<polyline class="xo-sum" points=${sum.points}></polyline>` : nothing}
      ${rows.map(row => [handle({ row, side: 'low' }, selected), handle({ row, side: 'high' }, selected)])}
    </svg></div>
    <p class="note xo-legend" ?hidden=${!sum}>
      <i></i><span>${sum?.label}</span><abbr class="info-mark" title=${ABOUT_THE_SUM}>ⓘ</abbr>
    </p>`
}
