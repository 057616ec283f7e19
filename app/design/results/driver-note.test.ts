/*
 * Checks which typed driver values make the note add the figures that the simulation arrives at.
 */
import { expect, test } from 'vitest'
import type { DriverParams } from '../../../contract/simulation'
import { driverNote } from './driver-note'

// Qts 0.389, and an efficiency of 9.64e-10 · Fs³ · Vas / Qes = 1.32 %, which is 93.4 dB.
const driver = { Fs: 40, Qes: 0.42, Qms: 5.2, Vas: 90, Qts: 0.38, SPL_1W: 94.3 } as DriverParams

// The patterns end in `$` where nothing may follow. Qts 0.41 is 5.5 % off 0.389 and gets named,
// 0.38 is 2 % off and doesn't; 94.3 dB lies within 1 dB of 93.4, 92.2 dB doesn't.
test.each<[Partial<DriverParams>, RegExp]>([
  [{}, /mengikuti\.$/],
  [{ Qts: 0.41 }, /Hasilnya Qts 0\.389\.$/],
  [{ SPL_1W: 92.2 }, /Hasilnya 93\.4 dB pada 1 W\/1 m di bass/],
  [{ Fs: 400 }, /dB pada 1 W\/1 m \(kurva/],
  [{ Qts: 0, SPL_1W: 97.5 }, /0\.389 dan 93\.4 dB/],
  [{ Qes: 0 }, /mengikuti\.$/],
])('with %j it says %s', (typed, text) => expect(driverNote({ ...driver, ...typed })).toMatch(text))
