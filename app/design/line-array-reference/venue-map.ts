/*
 * Keeps the venue's floor plan and draws it with the array's levels inside. Clicks on the canvas
 * are read according to `venueMap.mode`, change that shared object and end in a full redraw
 * through `renderVenueMap`. Levels appear once the outline is closed, the scale is calibrated and
 * an array has been computed, which is read from `page.__arrLastState`. Other code may hold the
 * same object, so it is changed in place and never replaced.
 */
import { toRadians } from '../../../core/geometry/angles'
import { pointOn } from '../../display/pointer'
import { tr } from '../../shell/i18n/tr'
import { typedNumber } from '../../shell/input/typed-number'
import { page } from '../../shell/page'
import { g, t } from '../../shell/page-helpers'
import { numberIn } from '../form-values'
import { type Drawing, line, startDrawing } from './drawing'
import { heatColour } from './heat-colour'
import { type ArrayState, pointInPolygon, type VenueMap, venueSPLAtPixel } from './venue-level'

/** px */
const CELL = 8
/**
 * Height of the listeners' ears above the floor, m; it is the same for the whole plan.
 */
const EAR_M = 1.2

/** One that is on the page already is taken over. */
export const venueMap: VenueMap = page.venueMap ?? {
  points: [],
  closed: false,
  scalePxPerM: null,
  bgImage: null,
  arrayPx: { x: 400, y: 80 },
  arrayRotDeg: 180,
  mode: 'idle',
  calibPts: [],
}

export const venueCanvas = () => document.getElementById('venueCanvas') as HTMLCanvasElement | null

export function renderVenueMap(): void {
  const drawing = startDrawing('venueCanvas')
  if (!drawing) return
  const { pen, width, height } = drawing
  const { points, closed, scalePxPerM, bgImage, calibPts } = venueMap
  if (bgImage) {
    // Fades the plan's picture behind the drawing. The alpha has to go back to 1, or everything
    // drawn later would be faded too.
    pen.globalAlpha = 0.55
    pen.drawImage(bgImage, 0, 0, width, height)
    pen.globalAlpha = 1
  }
  // Names the first step still to be done, and is false once the outline is closed and a scale is
  // set; only then can levels be drawn.
  const hint = !closed
    ? 'Gambar denah venue dulu ("Gambar Denah"), lalu tutup polygon-nya'
    : scalePxPerM === null && 'Kalibrasi skala dulu ("Kalibrasi Skala")'
  if (hint) drawing.write(hint, width / 2, height / 2, 'center')
  else if (page.__arrLastState) drawLevels(drawing, page.__arrLastState)

  pen.strokeStyle = pen.fillStyle = '#00d4ff'
  line(
    pen,
    [...points, ...(closed ? points.slice(0, 1) : [])].map(({ x, y }) => [x, y]),
  )
  // A calibration point is marked only while the second click is awaited.
  for (const { x, y } of [...points, ...(calibPts.length === 1 ? calibPts : [])]) {
    pen.beginPath()
    pen.arc(x, y, 4, 0, 2 * Math.PI)
    pen.fill()
  }
  if (scalePxPerM !== null) drawArray(drawing, scalePxPerM)
}

function drawLevels({ pen, width, height, write }: Drawing, state: ArrayState): void {
  const cells: { x: number; y: number; level: number }[] = []
  // Each cell is judged by its upper left corner, for the outline and for the level, so the
  // colours follow the outline in steps of 8 px and may reach slightly past it.
  for (let y = 0; y < height; y += CELL) {
    for (let x = 0; x < width; x += CELL) {
      if (!pointInPolygon(x, y, venueMap.points)) continue
      cells.push({ x, y, level: venueSPLAtPixel(x, y, state, venueMap, EAR_M) })
    }
  }
  // The peak is that of the cells inside the plan, so the colours shift when the outline or the
  // array moves. `reduce` also copes with more cells than could be spread into one `Math.max`
  // call.
  const peak = cells.reduce((loudest, { level }) => Math.max(loudest, level), -Infinity)
  for (const { x, y, level } of cells) {
    pen.fillStyle = heatColour(level, peak)
    pen.fillRect(x, y, CELL + 1, CELL + 1)
  }
  write(`Peak di venue: ${peak.toFixed(1)} dB`, 8, height - 8, 'left', '#fff')
}

function drawArray({ pen, write }: Drawing, scale: number): void {
  const { arrayPx, arrayRotDeg } = venueMap
  // Millimetres become plan pixels, but at least 6, so that the box stays visible: 400 mm at 10 px
  // per metre would be only 4 px.
  const [w, d] = [numberIn(g, 'boxW', 400), numberIn(g, 'boxD', 500)].map(mm =>
    Math.max(6, (mm / 1000) * scale),
  )
  pen.save()
  pen.translate(arrayPx.x, arrayPx.y)
  pen.rotate(toRadians(arrayRotDeg))
  pen.fillStyle = pen.strokeStyle = '#ffb300'
  pen.fillRect(-w / 2, -d / 2, w, d)
  // The arrow leaves the box towards positive y, thus down the canvas at 0°, which is the
  // direction the level computation takes as the aim.
  const tip = d / 2 + 22
  line(pen, [
    [0, d / 2],
    [0, tip],
    [-5, tip - 7],
    [0, tip],
    [5, tip - 7],
  ])
  pen.restore()
  const title = `Array (${page.__arrLastState?.n ?? '?'}×) — aim ${arrayRotDeg}°`
  // Half the diagonal clears the box at any rotation.
  write(title, arrayPx.x, arrayPx.y - Math.hypot(w, d) / 2 - 8, 'center', '#fff')
}

const MODE_NOTES: Record<string, string | undefined> = {
  draw: 'calib_click_first_point',
  'calibrate-a': 'calib_click_point1',
  'calibrate-b': 'calib_click_point2',
  'place-array': 'venue_click_place_array',
}

/**
 * A mode without a note, such as `idle`, clears the text. Nothing is redrawn here; that is left to
 * the caller.
 */
export function venueSetMode(mode: string): void {
  venueMap.mode = mode
  const note = MODE_NOTES[mode]
  t('venueModeNote', note ? tr(note) : '')
}

export function venueCanvasClick(evt: MouseEvent): void {
  const canvas = venueCanvas()
  if (!canvas) return
  const at = pointOn(canvas, canvas, evt)
  const { points, mode } = venueMap
  if (mode === 'idle') return
  if (mode === 'draw') {
    // A click within 12 px of the first point closes the outline and isn't added itself. It takes
    // three points before that, since fewer enclose no area.
    if (points.length > 2 && Math.hypot(at.x - points[0].x, at.y - points[0].y) < 12) {
      venueMap.closed = true
      venueSetMode('idle')
    } else points.push(at)
  } else if (mode === 'calibrate-a') {
    venueMap.calibPts = [at]
    venueSetMode('calibrate-b')
  } else if (mode === 'calibrate-b') {
    const [first] = venueMap.calibPts
    const metres = typedNumber(prompt('Jarak sebenarnya antara 2 titik ini (meter)?', '10') ?? '') ?? 0
    // Without a distance above 0 the former scale stays. Two points 300 px apart and 15 m give 20
    // px per metre.
    if (first && metres > 0) venueMap.scalePxPerM = Math.hypot(at.x - first.x, at.y - first.y) / metres
    venueMap.calibPts = []
    venueSetMode('idle')
  } else if (mode === 'place-array') {
    venueMap.arrayPx = at
    venueSetMode('idle')
  }
  renderVenueMap()
}

/**
 * The array keeps its place and its aim; outline, picture and scale go.
 */
export function venueClearPlan(): void {
  Object.assign(venueMap, { points: [], closed: false, bgImage: null, scalePxPerM: null })
  venueSetMode('idle')
  renderVenueMap()
}

export function venueImportImage(fileInput: HTMLInputElement): void {
  const file = fileInput.files?.[0]
  if (!file) return
  const image = new Image()
  const address = URL.createObjectURL(file)
  image.onload = () => {
    // The address may be released only now that the picture is loaded; on failure it is released
    // as well, and the former picture stays.
    URL.revokeObjectURL(address)
    venueMap.bgImage = image
    renderVenueMap()
  }
  image.onerror = () => URL.revokeObjectURL(address)
  image.src = address
}

export function venueRotateArray(deltaDeg: number): void {
  // `%` keeps the sign in JavaScript, so 360 is added first: 10° turned by −15° becomes 355°. This
  // holds for turns down to −360°.
  venueMap.arrayRotDeg = (venueMap.arrayRotDeg + deltaDeg + 360) % 360
  renderVenueMap()
}
