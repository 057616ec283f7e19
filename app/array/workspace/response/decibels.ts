import { figure } from '../../../../core/numbers'

/** "112.4 dB", or "— dB" for a level that nothing has. */
export const dB = (value: number, decimals = 1) => `${figure(value, decimals)} dB`

/** "+3.0 dB" */
export const signedDb = (value: number) => (value >= 0 && Number.isFinite(value) ? '+' : '') + dB(value)
