import { signed } from '../../../core/numbers'

/** Seven digits are all that the device's single precision holds: its 0.699999988 was typed as 0.7. */
export const heldFigure = (value: number) => String(Number(value.toPrecision(7)))

/** "+0.0 dB", "-3.5 dB" */
export const signedDb = (db: number) => `${signed(db, 1)} dB`
