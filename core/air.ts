/** Air at 20 °C and 1013 hPa: kg/m³ and m/s. */
export const DENSITY = 1.204
export const SOUND_SPEED = 343

/** Bulk modulus ρc² of air that keeps its heat, Pa. */
export const STIFFNESS = DENSITY * SOUND_SPEED ** 2

/** Ratio of the specific heats. Air that can give its heat away is softer by this factor. */
export const HEAT_RATIO = 1.4

/** Viscosity, Pa·s, and Prandtl number. */
export const VISCOSITY = 1.82e-5
export const PRANDTL = 0.71

/** Sound pressure of 0 dB SPL, Pa. */
export const REFERENCE_PRESSURE = 20e-6
