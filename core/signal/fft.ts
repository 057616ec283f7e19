// The fast Fourier transform, in place. Both parts have the same length, a power of two.

/** Keep to one kind of array where time matters: a loop that has met both runs slower for both. */
export type FftArray = Float64Array | Float32Array

interface Tables {
  /** Pairs of indices that change places in the bit-reversed order. */
  swaps: Uint32Array
  /** e^(−2πi·k/n) for k below n/2. */
  cos: Float64Array
  sin: Float64Array
}

const tablesBySize = new Map<number, Tables>()

function makeTables(n: number): Tables {
  const swaps: number[] = []
  for (let i = 1, j = 0; i < n; i++) {
    let bit = n >> 1
    for (; j & bit; bit >>= 1) j ^= bit
    j ^= bit
    if (i < j) swaps.push(i, j)
  }
  const angles = Float64Array.from({ length: n >> 1 }, (_, k) => (-2 * Math.PI * k) / n)
  return { swaps: Uint32Array.from(swaps), cos: angles.map(Math.cos), sin: angles.map(Math.sin) }
}

function tablesFor(n: number): Tables {
  if (!tablesBySize.has(n)) tablesBySize.set(n, makeTables(n))
  return tablesBySize.get(n)!
}

function reorder(values: FftArray, swaps: Uint32Array): void {
  for (let s = 0; s < swaps.length; s += 2) {
    const kept = values[swaps[s]]
    values[swaps[s]] = values[swaps[s + 1]]
    values[swaps[s + 1]] = kept
  }
}

/** Transforms of two points, whose twiddle is 1. */
function joinPairs(values: FftArray): void {
  for (let i = 0; i < values.length; i += 2) {
    const second = values[i + 1]
    values[i + 1] = values[i] - second
    values[i] += second
  }
}

/** Joins every four neighbouring transforms of `size` points into one: two radix-2 stages in one pass over memory. */
function joinFours(re: FftArray, im: FftArray, size: number, { cos, sin }: Tables): void {
  const n = re.length
  const stride = n / (4 * size)
  for (let start = 0; start < n; start += 4 * size) {
    for (let a = start, k = 0; a < start + size; a++, k += stride) {
      const b = a + size
      const c = b + size
      const d = c + size
      // The first stage: a with b, and c with d.
      const c2 = cos[2 * k]
      const s2 = sin[2 * k]
      const bRe = re[b] * c2 - im[b] * s2
      const bIm = re[b] * s2 + im[b] * c2
      const dRe = re[d] * c2 - im[d] * s2
      const dIm = re[d] * s2 + im[d] * c2
      const sumRe = re[a] + bRe
      const sumIm = im[a] + bIm
      const restRe = re[a] - bRe
      const restIm = im[a] - bIm
      // The second: the sums with each other, and the differences a quarter turn further.
      const c1 = cos[k]
      const s1 = sin[k]
      const uRe = (re[c] + dRe) * c1 - (im[c] + dIm) * s1
      const uIm = (re[c] + dRe) * s1 + (im[c] + dIm) * c1
      const vRe = (re[c] - dRe) * s1 + (im[c] - dIm) * c1
      const vIm = (im[c] - dIm) * s1 - (re[c] - dRe) * c1
      re[a] = sumRe + uRe
      im[a] = sumIm + uIm
      re[b] = restRe + vRe
      im[b] = restIm + vIm
      re[c] = sumRe - uRe
      im[c] = sumIm - uIm
      re[d] = restRe - vRe
      im[d] = restIm - vIm
    }
  }
}

/** X[k] = Σ x[n]·e^(−2πi·kn/N), unscaled. */
export function fftInPlace(re: FftArray, im: FftArray): void {
  const n = re.length
  if (n < 2) return
  const tables = tablesFor(n)
  reorder(re, tables.swaps)
  reorder(im, tables.swaps)
  const hasOddStage = Math.log2(n) % 2 === 1
  if (hasOddStage) {
    joinPairs(re)
    joinPairs(im)
  }
  for (let size = hasOddStage ? 2 : 1; 4 * size <= n; size *= 4) joinFours(re, im, size, tables)
}

/** Undoes `fftInPlace`: scaled by 1/N. */
export function ifftInPlace(re: FftArray, im: FftArray): void {
  // With the parts exchanged the forward transform turns the other way.
  fftInPlace(im, re)
  const scale = 1 / re.length
  for (let i = 0; i < re.length; i++) {
    re[i] *= scale
    im[i] *= scale
  }
}

/** The smallest transform size that holds `length` points. */
export function nextPowerOfTwo(length: number): number {
  let size = 1
  while (size < length) size *= 2
  return size
}
