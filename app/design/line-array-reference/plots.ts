/*
 * Draws four kinds of canvas picture for the line array: polar traces, coverage heat maps, the
 * stack from the side and the rigged array. The polar and coverage exports hand a gain function to
 * a shared private routine, so the vertical and horizontal views differ only in pattern and texts.
 * The side views differ in source: one takes its values as arguments, the other reads the form
 * itself. Each routine asks `startDrawing` for its canvas first and does nothing when it gets
 * none.
 */
import { D2R } from '../../../core/geometry/angles'
import { g } from '../../shell/page-helpers'
import { numberIn } from '../form-values'
import { line, startDrawing } from './drawing'
import { heatColour } from './heat-colour'
import {
  ARRAY_COLORS,
  ARRAY_FREQS,
  combinedGainDB,
  combinedGainHorizontalDB,
  computeArrayGeometry,
  computeHorizontalPolarSeries,
  computePolarSeries,
  type LineElement,
  type PolarSeries,
} from './line-array'

/**
 * The aperture is the cabinet's height here; the horizontal version below takes a width and no
 * elements, since its series depends on one cabinet alone.
 */
export const drawArrayPolar = (elements: readonly LineElement[], aperture: number) =>
  drawPolar('arrayCanvas', '0°', freq => computePolarSeries(elements, freq, aperture))

export const drawArrayPolarHorizontal = (apertureH: number) =>
  drawPolar('arrayPolarHCanvas', '0° (depan)', freq => computeHorizontalPolarSeries(freq, apertureH))

/**
 * `seriesOf` is called once per frequency, after the grid is drawn, so the traces lie on top of
 * the rings and spokes.
 */
function drawPolar(id: string, ahead: string, seriesOf: (freq: number) => PolarSeries): void {
  const drawing = startDrawing(id)
  if (!drawing) return
  const { pen, width, height, write } = drawing
  // 34 px on each side are left for the labels. A canvas under 68 px would give a negative radius,
  // on which `arc` throws, hence the floor of 0.
  const [x0, y0, radius] = [width / 2, height / 2, Math.max(0, Math.min(width, height) / 2 - 34)]
  // Angle 0 points up and positive angles turn clockwise, because canvas y grows downward: `at(90,
  // r)` is the point r to the right of the centre.
  const at = (angleDeg: number, r: number) =>
    [x0 + r * Math.sin(angleDeg * D2R), y0 - r * Math.cos(angleDeg * D2R)] as const

  pen.strokeStyle = '#26304a'
  for (const [share, label] of [
    [1, '0dB'],
    [0.75, '-6'],
    [0.5, '-12'],
    [0.25, '-20'],
  ] as const) {
    pen.beginPath()
    pen.arc(x0, y0, radius * share, 0, 2 * Math.PI)
    pen.stroke()
    write(label, x0 + 3, y0 - radius * share + 11)
  }
  for (let angle = 0; angle < 360; angle += 30) line(pen, [[x0, y0], at(angle, radius)])
  write(ahead, x0, y0 - radius - 8, 'center')
  write('180°', x0, y0 + radius + 14, 'center')
  write('±90°', x0 - radius - 4, y0 + 4, 'right')
  write('±90°', x0 + radius + 4, y0 + 4)

  pen.lineWidth = 2
  ARRAY_FREQS.forEach((freq, i) => {
    pen.strokeStyle = ARRAY_COLORS[freq]
    // −20 dB lies in the centre, 0 dB on the outer ring; beside a splayed line's axis the trace may leave the plot.
    const r = (gain: number) => radius * Math.max(0, 1 + Math.log10(Math.max(gain, 1e-4)))
    // `gain` is a linear factor: 1 reaches the outer ring and 0.1 the centre. A gain of 0 is
    // raised to 1e-4, which gives 1 − 4 = −3, and the outer `Math.max` puts it in the centre
    // instead of mirroring it to the far side.
    line(
      pen,
      seriesOf(freq).map(({ angle, gain }) => at(angle, r(gain))),
    )
    pen.fillStyle = ARRAY_COLORS[freq]
    // Each legend entry takes 58 px, so the third swatch starts at 8 + 116 = 124 px and its text
    // 11 px further on.
    pen.fillRect(8 + 58 * i, height - 12, 8, 8)
    write(freq < 1000 ? `${freq}Hz` : `${freq / 1000}kHz`, 19 + 58 * i, height - 4)
  })
  // A canvas context keeps its line width until it is set again, so the 2 px of the traces is
  // taken back.
  pen.lineWidth = 1
}

/** @param reference dB SPL at 1 m of one cabinet on its axis */
export const drawCoverageMap = (
  elements: readonly LineElement[],
  aperture: number,
  reference: number,
  throwD: number,
) =>
  drawCoverage('arrayCoverageCanvas', reference, throwD, angle => combinedGainDB(elements, angle, aperture), {
    up: '',
    down: '',
    note: '',
  })

/**
 * Rows above the middle have positive angles and are labelled left ("kiri"), those below right
 * ("kanan"). The level is that of one cabinet, as the note in the title tells the user.
 */
export const drawCoverageMapHorizontal = (apertureH: number, reference: number, throwD: number) =>
  drawCoverage(
    'arrayCoverageHCanvas',
    reference,
    throwD,
    angle => combinedGainHorizontalDB(angle, apertureH),
    {
      up: ' (kiri)',
      down: ' (kanan)',
      note: ' (1 kabinet, tanpa array factor)',
    },
  )

/**
 * The grid is independent of the canvas size: one map costs 90 × 54 = 4860 calls of the gain
 * function.
 */
const COLUMNS = 90
const ROWS = 54
/** Half the height of the coverage maps, m. */
const HALF_SPAN = 10

/**
 * Works in two passes: every cell's level has to be known before the first is painted, because
 * both the colours and the −6 dB line are relative to the loudest cell.
 */
function drawCoverage(
  id: string,
  reference: number,
  throwD: number,
  gainAt: (angleDeg: number) => number,
  texts: { up: string; down: string; note: string },
): void {
  const drawing = startDrawing(id)
  if (!drawing) return
  const { pen, width, height, write } = drawing
  // Shows half as much again as the throw, but at least 10 m: a throw of 20 m gives a map 30 m
  // long.
  const maxDist = Math.max(10, 1.5 * throwD)
  const levels = Array.from({ length: ROWS }, (_, row) =>
    Array.from({ length: COLUMNS }, (_, column) => {
      // Runs from 1 m in the first column to `maxDist` in the last, so the logarithm below never
      // meets a distance of 0.
      const distance = 1 + (column / (COLUMNS - 1)) * (maxDist - 1)
      // Row 0 is +10 m and row 53 is −10 m. With an even number of rows none falls exactly on the
      // axis; the nearest two lie about 0.19 m above and below it.
      const offset = HALF_SPAN - (row / (ROWS - 1)) * 2 * HALF_SPAN
      // `atan2` gives radians and the gain functions take degrees. At 10 m the last term takes off
      // 20 dB, at 20 m about 26 dB.
      return reference + gainAt(Math.atan2(offset, distance) / D2R) - 20 * Math.log10(Math.max(distance, 1))
    }),
  )
  const peak = Math.max(...levels.flat())
  const [w, h] = [width / COLUMNS, height / ROWS]
  levels.forEach((cells, row) => {
    cells.forEach((level, column) => {
      pen.fillStyle = heatColour(level, peak)
      // The extra pixel overlaps the next cell, which hides the seams that fractional cell sizes
      // would leave.
      pen.fillRect(column * w, row * h, w + 1, h + 1)
    })
  })
  pen.strokeStyle = 'rgba(255,255,255,.65)'
  // A cell counts as covered down to and including 6 dB below the peak: with a peak of 112 dB, 106
  // dB is still inside.
  const inside = (row: number, column: number) => levels[row]?.[column] >= peak - 6
  for (let row = 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      const [x, y] = [(column + 1) * w, (row + 1) * h]
      // Each cell is compared only with its right and its lower neighbour, so every shared border
      // is looked at once. The line follows cell edges, and the rim of the map itself gets none.
      if (column + 1 < COLUMNS && inside(row, column) !== inside(row, column + 1))
        line(pen, [
          [x, y - h],
          [x, y],
        ])
      if (row + 1 < ROWS && inside(row, column) !== inside(row + 1, column))
        line(pen, [
          [x - w, y],
          [x, y],
        ])
    }
  }
  write(`+${HALF_SPAN}m${texts.up}`, 6, 14, 'left', '#fff')
  write(`-${HALF_SPAN}m${texts.down}`, 6, height - 20, 'left', '#fff')
  write('0 m', 6, height - 6, 'left', '#fff')
  write(`${maxDist.toFixed(0)} m`, width - 6, height - 6, 'right', '#fff')
  const title = `Peak ${peak.toFixed(1)} dB — white line: -6dB coverage${texts.note}`
  write(title, width - 6, 14, 'right', '#fff')
}

/** The stack from the side, 200 px per metre. */
export function drawArraySide(n: number, spacing: number, splay: number | number[]): void {
  const drawing = startDrawing('arraySideCanvas')
  if (!drawing) return
  const { pen, width, height, write } = drawing
  // The height left after 40 px is shared by n + 1 slots and held between 1 and 40 px. On a 300 px
  // canvas 8 cabinets get 260 / 9 ≈ 29 px each; the spacing has no part in it.
  const boxHeight = Math.max(1, Math.min(40, (height - 40) / (n + 1)))
  const [x, boxWidth] = [0.45 * width, 0.6 * width]
  const elements = computeArrayGeometry(n, spacing, splay)
  // Middle of a cabinet's lower edge (side 1) or upper edge (side −1), turned by the same angle in
  // radians as `pen.rotate` uses below, so that the dashed links meet the drawn boxes.
  const edge = ({ y, angle }: LineElement, side: 1 | -1) =>
    [
      x - (side * Math.sin(angle) * boxHeight) / 2,
      height / 2 + y * 200 + (side * Math.cos(angle) * boxHeight) / 2,
    ] as const
  for (const { y, angle } of elements) {
    pen.save()
    pen.translate(x, height / 2 + y * 200)
    pen.rotate(angle)
    pen.beginPath()
    pen.roundRect(-boxWidth / 2, -boxHeight / 2, boxWidth, boxHeight, 4)
    pen.fillStyle = '#1d2740'
    pen.strokeStyle = '#4a9eff'
    pen.fill()
    pen.stroke()
    pen.restore()
  }
  // `splay` may be one angle or a list; `flat` makes a list of both. The links appear as soon as
  // one angle is above 0.
  if ([splay].flat().some(angle => angle > 0)) {
    pen.strokeStyle = '#8892b0'
    pen.setLineDash([4, 4])
    for (let i = 1; i < elements.length; i++) line(pen, [edge(elements[i - 1], 1), edge(elements[i], -1)])
    pen.setLineDash([])
  }
  write('SIDE VIEW', width / 2, height - 6, 'center')
}

/** The rig from the side, with the coverage of every cabinet. */
export function drawMountingSide(): void {
  const drawing = startDrawing('mountSideCanvas')
  if (!drawing) return
  const { pen, width, height, write } = drawing
  const [tilt, mountHeight] = [numberIn(g, 'mountTilt', 0), numberIn(g, 'mountHeight', 4)]
  const [n, splay, spacing] = [
    numberIn(g, 'arrN', 4),
    numberIn(g, 'splay', 0),
    numberIn(g, 'spacing', 60) / 100,
  ]
  // Fits one and a half mounting heights plus 2 m into the canvas, at 30 px per metre at most. For
  // 4 m on a 200 px canvas that is 200 / 8 = 25 px per metre.
  const scale = Math.min(height / (mountHeight * 1.5 + 2), 30)
  const floor = 0.85 * height
  const [x, top] = [0.55 * width, floor - mountHeight * scale]
  pen.strokeStyle = '#8892b0'
  line(pen, [
    [0, floor],
    [width, floor],
  ])
  line(pen, [
    [x, 0],
    [x, top],
  ])
  for (let i = 0; i < n; i++) {
    pen.save()
    pen.translate(x, top + i * spacing * scale)
    // The splay is spread evenly around the tilt: 4 cabinets with 5° and no tilt stand at −7.5°,
    // −2.5°, 2.5° and 7.5°. Each turns about the middle of its own top edge, while those points
    // stay on one vertical line.
    pen.rotate((tilt + (i - (n - 1) / 2) * splay) * D2R)
    drawRiggedCabinet(pen, scale)
    pen.restore()
  }
  pen.setLineDash([4, 4])
  line(pen, [
    [x - 30, top],
    [x - 30, floor],
  ])
  pen.setLineDash([])
  write(`H=${mountHeight}m`, x - 34, (top + floor) / 2, 'right')
  write(`Tilt: ${tilt}°`, x + 8, top - 6)
  write('SIDE VIEW — ARRAY RIG', width / 2, height - 6, 'center')
}

/** Its top edge lies on the origin; it aims to the left. */
function drawRiggedCabinet(pen: CanvasRenderingContext2D, scale: number): void {
  const [w, h] = [(14 * scale) / 30, (8 * scale) / 30]
  pen.fillStyle = 'rgba(0,212,255,.08)'
  pen.beginPath()
  pen.moveTo(-w / 2, h / 2)
  // A sector of 60° around the aim, 2 m deep at the drawing's scale. `fill` closes it back to the
  // point set by `moveTo`.
  pen.arc(-w / 2, h / 2, 2 * scale, Math.PI - 30 * D2R, Math.PI + 30 * D2R)
  pen.fill()
  pen.fillStyle = '#1d2740'
  pen.fillRect(-w / 2, 0, w, h)
  // The outline colour is the one the caller has set; this function sets only fills.
  pen.strokeRect(-w / 2, 0, w, h)
  pen.fillStyle = '#00d4ff'
  pen.beginPath()
  pen.arc(-w / 4, h / 2, h / 5, 0, 2 * Math.PI)
  pen.fill()
  if (g('boxType') === 'ported') pen.fillRect(w / 8, h * 0.7, w / 4, h / 10)
}
