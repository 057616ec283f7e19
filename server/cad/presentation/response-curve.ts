/*
 * Draws the simulated frequency response with its key figures, or two lines of explanation where
 * there is no simulation. The chart puts frequency on a logarithmic axis and shows a 50 dB window
 * whose top follows the loudest point. Grid, F3 marker and curve share the same two conversions to
 * paper positions, so they stay aligned.
 */
import type { PresentationRequest } from '../../../contract/presentation'
import { clamp, rounded } from '../../../core/numbers'
import { type Area, clippedTo, HEADING, heading, INK, line, path, pen, rect, text } from './marks'

type Simulation = NonNullable<PresentationRequest['simulation']>

/** Hz */
const [LOWEST, HIGHEST] = [10, 2000]
const MARKED_HZ = [10, 20, 50, 100, 200, 500, 1000, 2000]
/** dB */
const LEVEL_RANGE = 50

const WITHOUT_SIMULATION = [
  'No simulation came with this drawing,',
  'so it shows no response curve, F3 or maximum level.',
]

export function responseCurve(area: Area, simulation?: Simulation | null): string {
  const title = heading(area, 'SIMULATED RESPONSE')
  const lineAt = (n: number) => ({ x: area.x, y: area.y + HEADING + 4.5 * n })
  if (!simulation) return title + WITHOUT_SIMULATION.map((words, i) => text(lineAt(i + 1), words)).join('')
  const { f3, maxSPL } = simulation.metrics
  const figures = `F3 ${rounded(f3, 1)} Hz  ·  Maximum level ${maxSPL.toFixed(1)} dB SPL`
  const unit = text({ ...lineAt(1), x: area.x + area.width }, 'dB SPL (1 W, 1 m) over Hz', {
    anchor: 'end',
    size: 2.4,
    fill: INK.faint,
  })
  // Leaves 7 mm on the left for the level figures, 14 above for heading and key figures, and 5
  // below for the frequencies.
  const plot = { x: area.x + 7, y: area.y + 14, width: area.width - 7, height: area.height - 19 }
  return title + text(lineAt(1), figures, { bold: true }) + unit + chart(plot, simulation)
}

function chart(plot: Area, { frequencies, spl, metrics }: Simulation): string {
  // Frequencies beyond the end of the level list have no level and are dropped.
  const curve = frequencies
    .map((hz, i) => ({ hz, level: spl[i] }))
    .filter(({ hz, level }) => hz >= LOWEST && hz <= HIGHEST && level !== undefined)
  // At least 3 dB stay free above the peak: 87 gives a top of 90, but 88 gives 100. With no points
  // it is 10.
  const top = 10 * Math.ceil((curve.reduce((most, { level }) => Math.max(most, level), 0) + 3) / 10)
  const [right, bottom] = [plot.x + plot.width, plot.y + plot.height]
  // 100 Hz lies at ln 10 / ln 200, about 43 % of the width. Clamping holds an F3 outside the range
  // at the border.
  const xOf = (hz: number) =>
    plot.x + plot.width * clamp(Math.log(hz / LOWEST) / Math.log(HIGHEST / LOWEST), 0, 1)
  // Not clamped: levels below the window fall under the plot, and the clipping cuts them off.
  const yOf = (level: number) => plot.y + plot.height * ((top - level) / LEVEL_RANGE)
  const upright = (hz: number, look: ReturnType<typeof pen>) =>
    line({ x: xOf(hz), y: plot.y }, { x: xOf(hz), y: bottom }, look)
  const small = { size: 2.4, fill: INK.faint }

  const frequencyLines = MARKED_HZ.map(hz => {
    const words = hz < 1000 ? `${hz}` : `${hz / 1000}k`
    return (
      upright(hz, pen(INK.rule, 0.15)) +
      text({ x: xOf(hz), y: bottom + 3.6 }, words, { ...small, anchor: 'middle' })
    )
  })
  const levelLines = Array.from({ length: LEVEL_RANGE / 10 + 1 }, (_, i) => {
    const [level, y] = [top - 10 * i, yOf(top - 10 * i)]
    const figure = text({ x: plot.x - 1.2, y: y + 0.8 }, `${level}`, { ...small, anchor: 'end' })
    return line({ x: plot.x, y }, { x: right, y }, pen(INK.rule, 0.15)) + figure
  })
  const points = curve.map(({ hz, level }) => ({ x: xOf(hz), y: yOf(level) }))
  return [
    ...frequencyLines,
    ...levelLines,
    metrics.f3 > 0 ? upright(metrics.f3, pen(INK.faint, 0.2, '1.6 1')) : '',
    clippedTo(plot, 'plot', path('polyline', points, pen(INK.blue, 0.5))),
    rect(plot, pen(INK.main, 0.2)),
  ].join('')
}
