import { signed } from '../../../core/numbers'

/** The shortest number that the device stores as the same value: its 0.699999988 was typed as 0.7. */
export function heldFigure(value: number): string {
  const held = Math.fround(value)
  let digits = 1
  // Nine tell any two values of single precision apart.
  while (digits < 9 && Math.fround(Number(value.toPrecision(digits))) !== held) digits++
  return String(Number(value.toPrecision(digits)))
}

/** "+0.0 dB", "-3.5 dB" */
export const signedDb = (db: number) => `${signed(db, 1)} dB`
