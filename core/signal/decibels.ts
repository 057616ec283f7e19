/** Never below −200 dB, so that silence has a level too. */
export const powerDb = (power: number) => 10 * Math.log10(Math.max(power, 1e-20))

/** Never below −180 dB. */
export const magnitudeDb = (magnitude: number) => 20 * Math.log10(Math.max(magnitude, 1e-9))

/** 10^(dB/10), by the exponential, which takes a third of the time. */
export const powerOfDb = (db: number) => Math.exp((db * Math.LN10) / 10)

export const magnitudeOfDb = (db: number) => 10 ** (db / 20)
