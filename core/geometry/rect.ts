import type { Point, Rect } from './outline'

export const rect = (x: number, y: number, w: number, h: number): Rect => ({ x, y, w, h })

export const inset = ({ x, y, w, h }: Rect, by: number) => rect(x + by, y + by, w - 2 * by, h - 2 * by)

/** The point at these shares of a rectangle's width and height. */
export const within = ({ x, y, w, h }: Rect, across: number, down: number): Point => ({
  x: x + across * w,
  y: y + down * h,
})

/** Top, bottom, and between them left and right, along the inside of a rectangle. */
export const bands = ({ x, y, w, h }: Rect, thickness: number): Rect[] => [
  rect(x, y, w, thickness),
  rect(x, y + h - thickness, w, thickness),
  rect(x, y + thickness, thickness, h - 2 * thickness),
  rect(x + w - thickness, y + thickness, thickness, h - 2 * thickness),
]
