/** Speed of sound, m/s. */
export const C = 343
/** Degrees to radians. */
export const D2R = Math.PI / 180
