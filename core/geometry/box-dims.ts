import type { BoxDims } from '../../contract/box-dims'
import { clamp } from '../numbers'
import { toRadians } from './angles'

/** Which shapes have more than outer sizes. Any other than these is rectangular. */
const SHAPES_WITH = {
  tiltDeg: ['trapezoid', 'pentagon'],
  taperDeg: ['tapered'],
  noseWidthMm: ['pentagon'],
  noseLengthMm: ['pentagon'],
}
type ShapeFigure = keyof typeof SHAPES_WITH

export const hasFigure = (shape: string, figure: ShapeFigure) => SHAPES_WITH[figure].includes(shape)

/** What is typed about a box: lengths in mm, angles in degrees. */
export interface BoxFigures {
  W: number
  H: number
  D: number
  T: number
  /** It takes only its own figures. Without one, all that are given count. */
  shape?: string
  tiltDeg?: number
  taperDeg?: number
  noseWidthMm?: number
  noseLengthMm?: number
}

const tangent = (degrees: number) => Math.tan(toRadians(degrees))

/** Checks no range: while someone types, a box may well have no cavity or no back. */
export function boxDimsOf({ W, H, D, T, shape, ...typed }: BoxFigures): BoxDims {
  const own = (figure: ShapeFigure) =>
    shape === undefined || hasFigure(shape, figure) ? (typed[figure] ?? 0) : 0
  const [tiltDeg, taperDeg] = [own('tiltDeg'), own('taperDeg')]
  const [noseWidthMm, noseLengthMm] = [clamp(own('noseWidthMm'), 0, W), clamp(own('noseLengthMm'), 0, D)]
  const backH = H - D * tangent(tiltDeg)
  const backW = W - D * tangent(taperDeg)
  const avgW =
    noseLengthMm > 0 ? (W * (D - noseLengthMm) + ((W + noseWidthMm) / 2) * noseLengthMm) / D : (W + backW) / 2
  const inner = { iW: W - 2 * T, iH: H - 2 * T, iD: D - 2 * T }
  const avgH = (H + backH) / 2
  return { W, H, D, T, ...inner, tiltDeg, backH, avgH, taperDeg, backW, avgW, noseWidthMm, noseLengthMm }
}

/** Litres between the walls; 0 where they leave no room or cross before they reach the back. */
export function innerLitres({ D, T, avgW, avgH, backW, backH }: BoxDims): number {
  const sizes = [avgW, avgH, D].map(size => (size - 2 * T) / 100)
  return Math.min(backW, backH, ...sizes) <= 0 ? 0 : sizes[0] * sizes[1] * sizes[2]
}

/** Half the inner width in mm at a share of the depth, 0 at the front. */
export function wallHalfWidthAtDepthMm(bd: BoxDims, nz: number): number {
  const z = clamp(nz, 0, 1)
  const outer =
    bd.noseLengthMm > 0
      ? bd.noseWidthMm + (bd.W - bd.noseWidthMm) * Math.min(1, (z * bd.D) / bd.noseLengthMm)
      : bd.W + (bd.backW - bd.W) * z
  return Math.max(0, (outer - 2 * bd.T) / 2)
}

/** The inner height in mm at a share of the depth, 0 at the front. */
export const wallHeightAtDepthMm = (bd: BoxDims, nz: number): number =>
  Math.max(0, bd.H + (bd.backH - bd.H) * clamp(nz, 0, 1) - 2 * bd.T)

/** By how many mm each side wall stands further out at the back than at the front; 0 unless the box widens. */
export const wallOverhangMm = (bd: BoxDims): number => Math.max(0, (bd.backW - bd.W) / 2) || 0
