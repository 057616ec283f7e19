/*
 * Sketches a horn's lobes on a half-circle grid, with a legend in matching colours. Rendering a
 * result stores the chosen points in picks, and draw reads them from there, so a new size or look
 * can repaint without the result. Grid and lobes share radiusAt and the same centre and rim, which
 * keeps the curves true to the rings.
 */
import { html } from 'lit-html'
import type { HornDirectivity, MultiwayResult } from '../../../contract/multiway-result'
import { toRadians } from '../../../core/geometry/angles'
import { fitCanvasToDisplay } from '../../display/surface'
import { setFont } from '../../display/text/faces'
import { writeSpokeAngle } from '../../display/text/lettering'
import { cssVar } from '../../shell/css-var'
import { publish } from '../../shell/page'
import { show } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { isLight, onLookChange } from '../../shell/theme'
import { hornBands } from './chart-layouts'
import { polarLobeDb, polarPicks } from './polar-lobe'

type Pen = CanvasRenderingContext2D

/**
 * One for each point that polarPicks can return, which is three at most.
 */
const COLORS = ['#00d4ff', '#ff9f43', '#a55eea']
/** dB from the rim to the centre. */
const RANGE = 44

const canvas = document.getElementById('cMultiwayPolar') as HTMLCanvasElement | null
let picks: HornDirectivity['curve'] = []

/**
 * With a rim of 110 px, -6 dB lies at 110 × (1 − 6/44) = 95 px.
 */
const radiusAt = (dB: number, rim: number) => rim * (1 - Math.abs(dB) / RANGE)

/** 0° points straight up, 90° to the right. */
function pointAt(cx: number, cy: number, degrees: number, radius: number): [x: number, y: number] {
  // Canvas angles start at the right and run clockwise, so a quarter turn back brings 0° to the
  // top.
  const angle = toRadians(degrees - 90)
  return [cx + radius * Math.cos(angle), cy + radius * Math.sin(angle)]
}

function drawPolarAxis(pen: Pen, cx: number, cy: number, r: number): void {
  pen.strokeStyle = isLight() ? 'rgba(10,14,22,0.18)' : 'rgba(255,255,255,0.12)'
  pen.fillStyle = cssVar('--t2')
  pen.lineWidth = 1
  setFont(pen, 9)
  for (const dB of [-40, -20, -10, -6, 0]) {
    pen.beginPath()
    // Clockwise from the left to the right, this is the upper half.
    pen.arc(cx, cy, radiusAt(dB, r), Math.PI, 2 * Math.PI)
    pen.stroke()
  }
  for (let degrees = -90; degrees <= 90; degrees += 30) {
    const [x, y] = pointAt(cx, cy, degrees, r)
    pen.beginPath()
    pen.moveTo(cx, cy)
    pen.lineTo(x, y)
    pen.stroke()
    writeSpokeAngle(pen, degrees, { x, y })
  }
}

function draw(): void {
  if (!canvas) return
  const { pen, width, height } = fitCanvasToDisplay(canvas)
  const [cx, cy] = [width / 2, height - 15]
  // A box under 60 px wide or 30 px high would give a negative radius, for which arc throws.
  const r = Math.max(0, Math.min(width / 2 - 30, height - 30))
  drawPolarAxis(pen, cx, cy, r)
  pen.lineWidth = 1.8
  picks.forEach(({ coverageH }, i) => {
    pen.strokeStyle = COLORS[i]
    pen.beginPath()
    for (let degrees = -90; degrees <= 90; degrees += 2) {
      // On a fresh path the first lineTo only sets the starting point. Coverage is the full angle,
      // so 90° puts the lobe at about -6 dB at ±45°.
      pen.lineTo(...pointAt(cx, cy, degrees, radiusAt(polarLobeDb(degrees, coverageH / 2), r)))
    }
    pen.stroke()
  })
}

/** Sketches the first horn's horizontal lobe at three frequencies. */
export function renderPolarPlot(result: MultiwayResult): void {
  const [horn] = hornBands(result)
  show('mwPolarCard', Boolean(horn))
  if (!horn) return
  picks = polarPicks(horn.curve)
  draw()
  const legend = picks.map(({ freq, coverageH }, i) => {
    const text = `■ ${Math.round(freq)}Hz (${Math.round(coverageH)}°H)`
    return html`${i ? '\u00a0\u00a0' : ''}<span style="color: ${COLORS[i]}">${text}</span>`
  })
  renderInto('mwPolarLegend', legend)
}

// Observing also reports the first size, so the bare grid may be drawn before there are picks.
if (canvas) new ResizeObserver(draw).observe(canvas)
onLookChange(draw)

const published = publish({ polarLobeDb, drawPolarAxis, renderPolarPlot })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
