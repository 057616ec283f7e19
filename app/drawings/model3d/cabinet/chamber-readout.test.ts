import { expect, it } from 'vitest'
import type { ChamberModel } from '../../../../contract/chamber-model'
import { chamberReadout } from './chamber-readout'

const less = (displacement: number): ChamberModel => ({
  valid: true,
  chambers: [
    {
      id: 'chamber-b',
      fraction: 1,
      allocatedVb: 30,
      displacement,
      actualVb: 30 - displacement,
      driverIds: [],
      portIds: [],
    },
  ],
})

it.each<[string, ChamberModel | undefined, string]>([
  ['chamber-b', less(0.04), 'Chamber B: 30.0 L'],
  ['chamber-b', less(1.5), 'Chamber B: 28.5 L (30.0 L allocated − 1.5 L bracing/hardware)'],
  ['chamber-a', less(0), 'Chamber volume unavailable'],
  ['chamber-a', undefined, 'Chamber volume unavailable'],
  [
    'chamber-a',
    { valid: false, error: 'MULTIPLE_ACOUSTIC_DIVIDERS', count: 2 },
    'Chamber volume unavailable (MULTIPLE_ACOUSTIC_DIVIDERS)',
  ],
])('reads %s', (id, model, text) => expect(chamberReadout(id, model)).toBe(text))
