import { signed } from '../../../core/numbers'

/** "+0.0 dB", "-3.5 dB" */
export const signedDb = (db: number) => `${signed(db, 1)} dB`
