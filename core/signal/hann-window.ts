/** The symmetric Hann window of `n` points, at least 2: both ends are 0. */
export const hannWindow = (n: number) =>
  Float64Array.from({ length: n }, (_, i) => 0.5 - 0.5 * Math.cos((2 * Math.PI * i) / (n - 1)))
