/*
 * Draws a small schematic of the cabinet on a canvas. The form is read once into a `Cabinet`
 * record with sizes in mm and a scale to pixels, and the drawing steps share it. They paint over
 * one another, so their order decides what stays visible: walls first, then lining, bracing,
 * driver and port, then sizes and the outer form.
 */
import type { Rect } from '../../core/geometry/outline'
import { bands, inset } from '../../core/geometry/rect'
import { dimArrow, label, roundRect } from '../display/canvas-pen'
import { publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { numberIn } from './form-values'
import { getMatColor } from './material-card'

type Surface = CanvasRenderingContext2D

/** What the diagram shows of the form; sizes in mm. */
interface Cabinet {
  W: number
  H: number
  D: number
  boxType: string
  bracing: string
  damping: string
  /** cm */
  portDiam: number
  color: string
  /** px per mm */
  scale: number
  front: Rect
  /** Thickness of a wall, px. */
  wall: number
}

function cabinetOn({ width, height }: HTMLCanvasElement): Cabinet {
  const [W, H, D] = [numberIn(g, 'boxW', 350), numberIn(g, 'boxH', 600), numberIn(g, 'boxD', 400)]
  // The front must fit the width and leave 40 px of height free for labels, and it never exceeds
  // 0.85 px per mm. On a canvas of 600 × 400, a box of 350 × 600 gets min(1.71, 0.6, 0.85) = 0.6,
  // so its front is 210 × 360 px and starts at y = 20.
  const scale = Math.min(width / W, (height - 40) / H, 0.85)
  return {
    W,
    H,
    D,
    boxType: g('boxType') || 'ported',
    bracing: g('bracingType') || 'single',
    damping: g('damping'),
    portDiam: numberIn(g, 'portDiam'),
    color: getMatColor(),
    scale,
    front: { x: 20, y: (height - H * scale) / 2, w: W * scale, h: H * scale },
    wall: numberIn(g, 'wallThick', 18) * scale,
  }
}

/**
 * A small schematic of the cabinet: its front with walls, lining, bracing, driver and port, and its outer form. The
 * window keeps the canvas hidden; it is drawn for callers on the page.
 */
function drawBoxDiagram(): void {
  const canvas = document.getElementById('boxDiagram') as HTMLCanvasElement | null
  const ctx = canvas?.getContext('2d')
  if (!canvas || !ctx) return
  ctx.clearRect(0, 0, canvas.width, canvas.height)
  const cabinet = cabinetOn(canvas)
  // Must come first: its opaque fills would hide the parts drawn inside the box.
  drawWalls(ctx, cabinet)
  if (cabinet.damping !== 'none') drawLining(ctx, cabinet)
  drawBracing(ctx, cabinet)
  drawDriver(ctx, cabinet)
  if (cabinet.boxType === 'ported' || cabinet.boxType === 'bandpass') drawPort(ctx, cabinet)
  drawSizes(ctx, cabinet)
  drawIsometric(ctx, cabinet)
}

/** The page and the other views call the diagram by this name. */
export const redrawBoxDiagram = (): void => drawBoxDiagram()

/** Fills strips of this depth along all four inner edges of a frame. */
function fillRim(ctx: Surface, frame: Rect, depth: number): void {
  for (const { x, y, w, h } of bands(frame, depth)) ctx.fillRect(x, y, w, h)
}

function drawWalls(ctx: Surface, { front, wall, color }: Cabinet): void {
  const cavity = inset(front, wall)
  roundRect(ctx, front.x, front.y, front.w, front.h, 6)
  ctx.fillStyle = '#1c2133'
  ctx.fill()
  ctx.strokeStyle = '#3a4a6a'
  ctx.lineWidth = 2
  ctx.stroke()
  roundRect(ctx, cavity.x, cavity.y, cavity.w, cavity.h, 3)
  ctx.fillStyle = '#0d1017'
  ctx.fill()

  ctx.fillStyle = color
  // Painted after both rounded fills, so the walls show the material's colour.
  fillRim(ctx, front, wall)
  ctx.strokeStyle = '#2a3550'
  ctx.lineWidth = 1
  for (const { x, y, w, h } of [front, cavity]) ctx.strokeRect(x, y, w, h)
}

function drawLining(ctx: Surface, { front, wall }: Cabinet): void {
  // Saving the state keeps the lowered alpha from reaching the bracing and the driver.
  ctx.save()
  ctx.globalAlpha = 0.7
  ctx.fillStyle = '#2a4a2a'
  // The lining starts at the inner face of the wall and is 0.55 of a wall deep: 5.94 px for a wall
  // of 10.8 px.
  fillRim(ctx, inset(front, wall), 0.55 * wall)
  ctx.restore()
}

function drawBracing(ctx: Surface, { front, wall, bracing }: Cabinet): void {
  const cavity = inset(front, wall)
  // Braces stop 2 px short of the walls on either side.
  const [left, right] = [cavity.x + 2, cavity.x + cavity.w - 2]
  const line = (y1: number, y2: number) => {
    ctx.beginPath()
    ctx.moveTo(left, y1)
    ctx.lineTo(right, y2)
    ctx.stroke()
  }
  ctx.strokeStyle = '#ff980040'
  ctx.lineWidth = (bracing === 'x' ? 0.5 : 0.6) * wall
  if (bracing === 'x') {
    line(cavity.y, cavity.y + cavity.h)
    line(cavity.y + cavity.h, cavity.y)
    return
  }
  // Shares of the whole front, counted from its top edge. With the front at y = 20 and 360 px
  // high, 0.5 and 0.3 give lines at 200 and 128. An unlisted bracing gives an empty list and no
  // line.
  const heights = { single: [0.5], double: [0.5, 0.3], perimeter: [0.5, 0.3] }[bracing] ?? []
  for (const share of heights) line(front.y + share * front.h, front.y + share * front.h)
  if (bracing === 'perimeter') {
    // The extra frame sits two wall thicknesses inside the cavity.
    const { x, y, w, h } = inset(cavity, 2 * wall)
    ctx.strokeStyle = '#00d4ff30'
    ctx.lineWidth = 0.4 * wall
    ctx.strokeRect(x, y, w, h)
  }
}

/**
 * Without a height of its own the ellipse is a circle. It only sets the path; the caller fills or
 * strokes it.
 */
function circle(ctx: Surface, x: number, y: number, radius: number, height = radius): void {
  ctx.beginPath()
  // A negative size in the form would make the canvas throw, in the middle of opening a project too.
  ctx.ellipse(x, y, Math.max(0, radius), Math.max(0, height), 0, 0, 2 * Math.PI)
}

function drawDriver(ctx: Surface, { front }: Cabinet): void {
  // Taken from the drawn front, not from a driver size: a front 210 px wide gives 37.8 px.
  const radius = 0.18 * Math.min(front.w, front.h)
  const [x, y] = [front.x + 0.4 * front.w, front.y + 0.35 * front.h]
  circle(ctx, x, y, radius)
  ctx.fillStyle = '#0a0c10'
  ctx.fill()
  ctx.strokeStyle = '#00d4ff'
  ctx.lineWidth = 2
  ctx.stroke()
  ctx.save()
  ctx.lineWidth = 1
  for (const ring of [0.85, 0.65, 0.4, 0.2]) {
    // The rings fade towards the middle, from about 0.30 for the outermost to 0.07 for the
    // innermost.
    ctx.globalAlpha = 0.35 * ring
    circle(ctx, x, y, ring * radius)
    ctx.stroke()
  }
  ctx.restore()
  // Drawn after the restore, so the centre dot has full opacity again.
  circle(ctx, x, y, 3)
  ctx.fillStyle = '#00d4ff'
  ctx.fill()
}

function drawPort(ctx: Surface, { front, portDiam, scale }: Cabinet): void {
  // From cm to mm, then to px, then halved: 10 cm at 0.6 px per mm gives a radius of 30 px.
  const radius = (portDiam * 10 * scale) / 2
  // The opening is drawn flattened, and the label below is placed from this height.
  const height = 0.35 * radius
  const [x, y] = [front.x + 0.7 * front.w, front.y + 0.72 * front.h]
  circle(ctx, x, y, radius, height)
  ctx.fillStyle = '#0a0c10'
  ctx.fill()
  ctx.strokeStyle = '#b36bff'
  ctx.lineWidth = 2
  ctx.stroke()
  label(ctx, `PORT Ø${portDiam}cm`, x, y + height + 14, '#b36bff', 9)
}

const TEXT = '#8a94aa'

function drawSizes(ctx: Surface, { front, W, H }: Cabinet): void {
  const middle = front.x + front.w / 2
  const below = front.y + front.h
  label(ctx, 'FRONT VIEW', middle, front.y - 10, TEXT, 9)
  label(ctx, `W: ${W}mm`, middle, below + 16, TEXT)
  dimArrow(ctx, front.x, below + 26, front.x + front.w, below + 26, TEXT)
  ctx.save()
  // The origin moves to the text's place before the quarter turn, so the label can be drawn at 0,
  // 0 and reads upwards. Turning first would swing the offset round the canvas corner.
  ctx.translate(front.x - 16, front.y + front.h / 2)
  ctx.rotate(-Math.PI / 2)
  label(ctx, `H: ${H}mm`, 0, 0, TEXT)
  ctx.restore()
}

/** Lies right of a canvas of the usual width. */
function drawIsometric(ctx: Surface, { front, D, scale, color }: Cabinet): void {
  // The origin is fixed in pixels, while the size follows the front.
  const { x, y, w, h } = { x: 390, y: 30, w: 0.55 * front.w, h: 0.6 * front.h }
  const depth = 0.28 * D * scale
  // The depth runs off at 0.5 rad, about 29°. For 400 mm at 0.6 px per mm it is 67.2 px, which
  // gives steps of 59 px across and 32.2 px up.
  const [dx, dy] = [depth * Math.cos(0.5), depth * Math.sin(0.5)]
  const face = (fill: string, ...corners: [number, number][]) => {
    ctx.beginPath()
    // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
    for (const corner of corners) ctx.lineTo(...corner)
    ctx.closePath()
    ctx.fillStyle = fill
    ctx.fill()
    ctx.strokeStyle = '#2a3550'
    ctx.lineWidth = 1
    ctx.stroke()
  }
  // Top and right side share the edge at `x + w`. `dy` is subtracted because y grows downwards on
  // a canvas.
  face('#141820', [x, y], [x + dx, y - dy], [x + w + dx, y - dy], [x + w, y])
  face('#1a2030', [x + w, y], [x + w + dx, y - dy], [x + w + dx, y + h - dy], [x + w, y + h])
  ctx.save()
  ctx.globalAlpha = 0.85
  ctx.fillStyle = color
  ctx.fillRect(x, y, w, h)
  ctx.restore()
  // Drawn after the restore, so the outline is opaque over the slightly transparent front.
  ctx.strokeStyle = '#3a4a6a'
  ctx.lineWidth = 1.5
  ctx.strokeRect(x, y, w, h)
  label(ctx, `D: ${g('boxD')}mm`, x + w + dx + 24, y - dy / 2, TEXT)
  label(ctx, 'ISO VIEW', x + w / 2, y - 20, TEXT, 9)
}

const published = publish({ drawBoxDiagram, redrawBoxDiagram })
/**
 * Adds the published functions to the type of `page`, so other modules can call them there with
 * type checks.
 */
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
