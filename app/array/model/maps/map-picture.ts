import { clamp } from '../../../../core/numbers'
import { colorForSmooth } from './map-colours'

/** The most canvas pixels per grid cell along a side, and the longest side of a canvas. */
const UPSAMPLE = 4
const MAX_UPSAMPLED_DIM = 360

/** The first contour lies at the top of the scale. */
const CONTOURS = 4
const CONTOUR_STEP_DB = 9
const CONTOUR_RGB = [15, 18, 26]
const CONTOUR_OPACITY = 0.18

/** Levels in dB over a plane, row after row, row 0 at the near edge and column 0 at the smallest x. */
export interface LevelGrid {
  nx: number
  nz: number
  levels: Float32Array
}

/** Opaque RGBA pixels, the plane's far edge in the top row. */
export interface MapPicture {
  width: number
  height: number
  pixels: Uint8ClampedArray<ArrayBuffer>
}

/** The mean over the part of each cell's 3 × 3 neighbourhood that lies inside the grid, `passes` times over. */
export function boxBlur(levels: Float32Array, nx: number, nz: number, passes: number): Float32Array {
  const blurred = passes > 0 ? levels.slice() : levels
  const along = new Float32Array(nx * nz)
  for (let pass = 0; pass < passes; pass++) {
    // The mean of a rectangle is the mean of its rows' means.
    for (let j = 0; j < nz; j++) meansOfThree(blurred, along, j * nx, 1, nx)
    for (let i = 0; i < nx; i++) meansOfThree(along, blurred, i, nx, nz)
  }
  return blurred
}

/** Along one row or column of `count` cells, `stride` apart. Its two ends have one neighbour only. */
function meansOfThree(
  from: Float32Array,
  to: Float32Array,
  first: number,
  stride: number,
  count: number,
): void {
  const last = first + (count - 1) * stride
  for (let at = first + stride; at < last; at += stride) {
    to[at] = (from[at - stride] + from[at] + from[at + stride]) / 3
  }
  to[first] = (from[first] + from[Math.min(last, first + stride)]) / 2
  to[last] = (from[last] + from[Math.max(first, last - stride)]) / 2
}

/** Without the test a silent neighbour (−∞) would spoil a point that lies exactly on a sounding cell. */
const blended = (a: number, b: number, share: number) => (share === 0 ? a : a + (b - a) * share)

/** The grid's value at fractional column `fx` and row `fz`; the edge cells' own values at the edges. */
export function bilinear(levels: Float32Array, nx: number, nz: number, fx: number, fz: number): number {
  const i = Math.floor(fx)
  const right = Math.min(nx - 1, i + 1)
  const near = Math.floor(fz) * nx
  const far = Math.min((nz - 1) * nx, near + nx)
  return blended(
    blended(levels[near + i], levels[near + right], fx - i),
    blended(levels[far + i], levels[far + right], fx - i),
    fz - Math.floor(fz),
  )
}

/**
 * Marks how much of each pixel of a row the contours cover, lines one pixel wide. Between two neighbours on
 * different sides a line goes through the crossing itself, so it is smooth and lies on the boundary of the colours.
 */
function markContours(
  ink: Float32Array,
  levels: Float32Array,
  width: number,
  row: number,
  top: number,
): void {
  const mark = (at: number, next: number) => {
    // Contour k lies at position k.
    const a = (top - levels[at]) / CONTOUR_STEP_DB
    const b = (top - levels[next]) / CONTOUR_STEP_DB
    const end = Math.min(CONTOURS, Math.ceil(Math.max(a, b)))
    for (let k = Math.max(0, Math.ceil(Math.min(a, b))); k < end; k++) {
      const share = (k - a) / (b - a) || 0 // no number beside silence
      ink[at] = Math.max(ink[at], 1 - share)
      ink[next] = Math.max(ink[next], share)
    }
  }
  const start = row * width
  for (let at = start + 1; at < start + width; at++) mark(at - 1, at)
  if (start + width < levels.length) for (let at = start; at < start + width; at++) mark(at, at + width)
}

/**
 * The picture of a plane's levels on the colour scale with this top, in dB: smoothed, upsampled, coloured. It pauses
 * after every row of pixels, for whoever has something else to do.
 */
export function* pictureOf(
  { nx, nz, levels }: LevelGrid,
  top: number,
  withContours: boolean,
): Generator<undefined, MapPicture> {
  const smooth = boxBlur(levels, nx, nz, 2)
  const factor = clamp(Math.floor(MAX_UPSAMPLED_DIM / Math.max(nx, nz)), 1, UPSAMPLE)
  const width = Math.min(MAX_UPSAMPLED_DIM, nx * factor)
  const height = Math.min(MAX_UPSAMPLED_DIM, nz * factor)
  const fine = new Float32Array(width * height)
  for (let row = 0; row < height; row++) {
    const fz = (row * (nz - 1)) / Math.max(1, height - 1)
    for (let i = 0; i < width; i++) {
      fine[row * width + i] = bilinear(smooth, nx, nz, (i * (nx - 1)) / Math.max(1, width - 1), fz)
    }
    yield
  }
  const ink = new Float32Array(width * height)
  for (let row = 0; withContours && row < height; row++) {
    markContours(ink, fine, width, row, top)
    yield
  }
  const pixels = new Uint8ClampedArray(width * height * 4)
  for (let row = 0; row < height; row++) {
    for (let i = 0; i < width; i++) {
      const at = row * width + i
      const pixel = ((height - 1 - row) * width + i) * 4
      const colour = colorForSmooth(fine[at], top)
      const opacity = CONTOUR_OPACITY * ink[at]
      for (let c = 0; c < 3; c++) pixels[pixel + c] = colour[c] + (CONTOUR_RGB[c] - colour[c]) * opacity
      pixels[pixel + 3] = 255
    }
    yield
  }
  return { width, height, pixels }
}
