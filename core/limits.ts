// What the parts of a loudspeaker stand. Simulation, hints, assistant and its articles go by the same figures.

/** Ω: the least that amplifiers are commonly built to drive. */
export const LOWEST_SAFE_LOAD = 3

/** Peak air speed, m/s, up to which a port stays quiet. */
export const QUIET_SPEED = 17

/** Peak air speed, m/s, above which turbulence holds the air of a port back: a rule of thumb. */
export const LAST_SPEED = 30

/** A driver with an Fs above this, Hz, is a tweeter: lower tones destroy it. */
export const HIGHEST_WOOFER_FS = 300

/** Times its Xmax that a tweeter's cone must stay below at rated power. */
export const TWEETER_STROKE = 2

/** Times its F3 from which a tweeter is crossed over. */
export const TWEETER_CORNER = 2
