/** "+0.0 dB", "-3.5 dB" */
export const signedDb = (db: number) => `${db >= 0 ? '+' : ''}${db.toFixed(1)} dB`
