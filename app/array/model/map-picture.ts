import { colorForSmooth } from './map-colours'

/** The most canvas pixels per grid cell along a side, and the longest side of a canvas. */
export const UPSAMPLE = 4
export const MAX_UPSAMPLED_DIM = 360

/** Contours lie this far under the top of the scale, dB. */
const CONTOURS_BELOW_TOP = [0, 9, 18, 27]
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
  let from = levels
  for (let pass = 0; pass < passes; pass++) {
    const to = new Float32Array(nx * nz)
    for (let j = 0; j < nz; j++) {
      const [near, far] = [Math.max(0, j - 1), Math.min(nz - 1, j + 1)]
      for (let i = 0; i < nx; i++) {
        const [left, right] = [Math.max(0, i - 1), Math.min(nx - 1, i + 1)]
        let sum = 0
        for (let z = near; z <= far; z++) for (let x = left; x <= right; x++) sum += from[z * nx + x]
        to[j * nx + i] = sum / ((far - near + 1) * (right - left + 1))
      }
    }
    from = to
  }
  return from
}

/** Without the test a silent neighbour (−∞) would spoil a point that lies exactly on a sounding cell. */
const between = (a: number, b: number, share: number) => (share === 0 ? a : a + (b - a) * share)

/** The grid's value at fractional column `fx` and row `fz`; the edge cells' own values at the edges. */
export function bilinear(levels: Float32Array, nx: number, nz: number, fx: number, fz: number): number {
  const [i, j] = [Math.floor(fx), Math.floor(fz)]
  const [right, far] = [Math.min(nx - 1, i + 1), Math.min(nz - 1, j + 1)]
  const near = between(levels[j * nx + i], levels[j * nx + right], fx - i)
  return between(near, between(levels[far * nx + i], levels[far * nx + right], fx - i), fz - j)
}

function upsample({ nx, nz, levels }: LevelGrid): LevelGrid {
  const factor = Math.min(UPSAMPLE, Math.max(1, Math.floor(MAX_UPSAMPLED_DIM / Math.max(nx, nz))))
  const width = Math.min(MAX_UPSAMPLED_DIM, nx * factor)
  const height = Math.min(MAX_UPSAMPLED_DIM, nz * factor)
  const fine = new Float32Array(width * height)
  for (let j = 0; j < height; j++) {
    const fz = (j * (nz - 1)) / Math.max(1, height - 1)
    for (let i = 0; i < width; i++) {
      fine[j * width + i] = bilinear(levels, nx, nz, (i * (nx - 1)) / Math.max(1, width - 1), fz)
    }
  }
  return { nx: width, nz: height, levels: fine }
}

/**
 * How much of each pixel a line one pixel wide covers that runs where the levels cross `level`. Between two
 * neighbours on different sides the line goes through the crossing itself, so it is smooth and lies on the
 * boundary of the colours.
 */
function contourCoverage({ nx, nz, levels }: LevelGrid, level: number): Float32Array {
  const coverage = new Float32Array(nx * nz)
  const mark = (at: number, next: number) => {
    const [a, b] = [levels[at], levels[next]]
    if (a >= level === b >= level) return
    const crossing = (level - a) / (b - a)
    const share = Number.isFinite(crossing) ? crossing : 0.5
    coverage[at] = Math.max(coverage[at], 1 - share)
    coverage[next] = Math.max(coverage[next], share)
  }
  for (let j = 0; j < nz; j++) {
    for (let i = 0; i < nx; i++) {
      const at = j * nx + i
      if (i + 1 < nx) mark(at, at + 1)
      if (j + 1 < nz) mark(at, at + nx)
    }
  }
  return coverage
}

/** The picture of a plane's levels on the colour scale with this top, in dB. */
export function pictureOf(grid: LevelGrid, top: number, withContours: boolean): MapPicture {
  const fine = upsample({ ...grid, levels: boxBlur(grid.levels, grid.nx, grid.nz, 2) })
  const { nx: width, nz: height, levels } = fine
  const contours = withContours ? CONTOURS_BELOW_TOP.map(below => contourCoverage(fine, top - below)) : []
  const pixels = new Uint8ClampedArray(width * height * 4)
  for (let j = 0; j < height; j++) {
    for (let i = 0; i < width; i++) {
      const at = j * width + i
      const pixel = ((height - 1 - j) * width + i) * 4
      let light = 1
      for (const coverage of contours) light *= 1 - CONTOUR_OPACITY * coverage[at]
      const colour = colorForSmooth(levels[at], top)
      for (let c = 0; c < 3; c++) pixels[pixel + c] = colour[c] * light + CONTOUR_RGB[c] * (1 - light)
      pixels[pixel + 3] = 255
    }
  }
  return { width, height, pixels }
}
