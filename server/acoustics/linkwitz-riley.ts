/** The crossover of one way: its high-pass and low-pass corner in Hz, 0 for none, and their order, 2 or 4. */
export interface Corners {
  crossoverLow: number
  crossoverHigh: number
  crossoverOrder: number
}

export const NO_CORNERS: Corners = { crossoverLow: 0, crossoverHigh: 0, crossoverOrder: 4 }

/** What a filter does to one frequency: a factor, radians, and the group delay in s. */
export interface Filtered {
  magnitude: number
  phase: number
  delay: number
}

const UNFILTERED: Filtered = { magnitude: 1, phase: 0, delay: 0 }

/** A Butterworth low-pass of half the order, twice: 1 / (1 + s)² or 1 / (1 + √2 s + s²)² (Linkwitz 1976). */
function lowPass(order: number, corner: number, frequency: number): Filtered {
  const x = frequency / corner
  const square = x * x
  const omega = 2 * Math.PI * corner
  if (order === 2) {
    const magnitude = 1 / (1 + square)
    return { magnitude, phase: -2 * Math.atan(x), delay: (2 * magnitude) / omega }
  }
  const magnitude = 1 / (1 + square * square)
  return {
    magnitude,
    phase: -2 * Math.atan2(Math.SQRT2 * x, 1 - square),
    delay: (2 * Math.SQRT2 * (1 + square) * magnitude) / omega,
  }
}

/** The low-pass times s² or s⁴: of the second order it is the low-pass's opposite in phase, of the fourth its equal. */
function highPass(order: number, corner: number, frequency: number): Filtered {
  const { magnitude, phase, delay } = lowPass(order, corner, frequency)
  const square = (frequency / corner) ** 2
  return {
    magnitude: magnitude * (order === 2 ? square : square * square),
    phase: phase + (order * Math.PI) / 2,
    delay,
  }
}

/** High-pass and low-pass together. */
export function filtersAt(
  { crossoverLow, crossoverHigh, crossoverOrder }: Corners,
  frequency: number,
): Filtered {
  const below = crossoverLow ? highPass(crossoverOrder, crossoverLow, frequency) : UNFILTERED
  const above = crossoverHigh ? lowPass(crossoverOrder, crossoverHigh, frequency) : UNFILTERED
  return {
    magnitude: below.magnitude * above.magnitude,
    phase: below.phase + above.phase,
    delay: below.delay + above.delay,
  }
}
