/** Radians per degree. */
export const D2R = Math.PI / 180

/**
 * Keeps sign and whole turns: −90 gives −π/2, 720 gives 4π.
 */
export const toRadians = (degrees: number) => (degrees * Math.PI) / 180

export const toDegrees = (radians: number) => (radians * 180) / Math.PI
