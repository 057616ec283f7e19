import type { Point, Rect } from '../../core/geometry/outline'

export type Pen = CanvasRenderingContext2D

/** The sheets are paper in both themes. */
export const PAPER = '#fafaf5'
export const SELECTED = '#0080ff'

/** Width and dashes in canvas px. */
export interface Line {
  color: string
  width: number
  dash?: number[]
}

export const line = (color: string, width: number, dash?: number[]): Line => ({ color, width, dash })

/** Strokes the current path and leaves the pen solid. */
export function stroke(ctx: Pen, { color, width, dash }: Line): void {
  ctx.strokeStyle = color
  ctx.lineWidth = width
  if (dash) ctx.setLineDash(dash)
  ctx.stroke()
  if (dash) ctx.setLineDash([])
}

/** Strokes on a rim of paper: a thin dark outline is lost where it crosses a driver's picture. */
export function strokeOnPaper(ctx: Pen, line: Line): void {
  stroke(ctx, { color: `${PAPER}b0`, width: line.width + 2 })
  stroke(ctx, line)
}

/** Fills the current path. In wireframe mode the editor drops it. */
export function fill(ctx: Pen, style: string | CanvasGradient): void {
  ctx.fillStyle = style
  ctx.fill()
}

export function traceCircle(ctx: Pen, { x, y }: Point, radius: number): void {
  ctx.beginPath()
  ctx.arc(x, y, Math.max(0, radius), 0, 2 * Math.PI)
}

export function traceRect(ctx: Pen, { x, y, w, h }: Rect, cornerRadius = 0): void {
  ctx.beginPath()
  if (cornerRadius > 0) ctx.roundRect(x, y, w, h, cornerRadius)
  else ctx.rect(x, y, w, h)
}

export function tracePolygon(ctx: Pen, corners: Point[]): void {
  ctx.beginPath()
  for (const { x, y } of corners) ctx.lineTo(x, y)
  ctx.closePath()
}

export interface Look {
  fill?: string | CanvasGradient
  line?: Line
}

/** Fills the current path, then outlines it. */
export function paint(ctx: Pen, look: Look): void {
  if (look.fill) fill(ctx, look.fill)
  if (look.line) stroke(ctx, look.line)
}

export function paintRect(ctx: Pen, place: Rect, look: Look, cornerRadius = 0): void {
  traceRect(ctx, place, cornerRadius)
  paint(ctx, look)
}

export function paintDisc(ctx: Pen, centre: Point, radius: number, look: Look): void {
  traceCircle(ctx, centre, radius)
  paint(ctx, look)
}

export type Segment = [x1: number, y1: number, x2: number, y2: number]

export function strokeSegments(ctx: Pen, segments: Segment[], line: Line): void {
  ctx.beginPath()
  for (const [x1, y1, x2, y2] of segments) {
    ctx.moveTo(x1, y1)
    ctx.lineTo(x2, y2)
  }
  stroke(ctx, line)
}

/** An upright cross whose arms reach so far from its middle. */
export const crossAt = ({ x, y }: Point, arm: number): Segment[] => [
  [x - arm, y, x + arm, y],
  [x, y - arm, x, y + arm],
]

/** A level or upright dimension line with a tick across each end, so many px to either side. */
export function ticked(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  isUpright: boolean,
  reach = 4,
): Segment[] {
  const [dx, dy] = isUpright ? [reach, 0] : [0, reach]
  return [
    [x1, y1, x2, y2],
    [x1 - dx, y1 - dy, x1 + dx, y1 + dy],
    [x2 - dx, y2 - dy, x2 + dx, y2 + dy],
  ]
}

export const rectAbout = ({ x, y }: Point, w: number, h: number): Rect => ({
  x: x - w / 2,
  y: y - h / 2,
  w,
  h,
})

/** Draws in a frame whose origin is `pivot`, turned clockwise by `radians`. */
export function turned(ctx: Pen, pivot: Point, radians: number, draw: () => void): void {
  ctx.save()
  ctx.translate(pivot.x, pivot.y)
  ctx.rotate(radians)
  draw()
  ctx.restore()
}

/** An element's own colour, if it is one to which an opacity can be appended. */
export const colorOr = (color: unknown, otherwise: string): string =>
  typeof color === 'string' && /^#[0-9a-f]{6}$/i.test(color) ? color : otherwise
