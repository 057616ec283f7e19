/*
 * Pins down what groupToApiPayload sends and what it refuses. The sent helper starts from a
 * default group with some fields replaced, so an expected value that a case doesn't set comes from
 * newDriverGroup or from the payload's own fallbacks. The refusal cases pass broken groups
 * directly.
 */
import { expect, test } from 'vitest'
import type { DriverGroup } from '../../../contract/driver-group'
import { ensureGroupArrayUnits } from '../layout/array-units'
import { exampleGroup } from './example-group'
import { groupToApiPayload } from './payload'

const sent = (fields: object) => groupToApiPayload(exampleGroup(fields))

test('the driver is sent in SI units, and what only serves drawings stays here', () => {
  const payload = sent({ facing: 90, basketIn: 12 })
  // SPL1W goes out under the server's name SPL_1W.
  expect(payload.driver).toMatchObject({ Mms: 0.085, Xmax: 0.0085, Sd: 0.053, SPL_1W: 97.5, Vas: 90 })
  for (const field of ['id', 'facing', 'basketIn', 'ductLateralOffset'])
    expect(payload).not.toHaveProperty(field)
})

test('crossover, level, delay and place are sent as they were set', () => {
  // None of these values is a default, so a field that got lost on the way would show.
  const settings = {
    crossoverLow: 90,
    crossoverHigh: 1600,
    crossoverOrder: 2,
    polarity: 'inverted',
    delayMs: 1.25,
    gainDb: -4.5,
    mute: true,
    lateralOffset: -60,
    verticalOffset: 150,
    acousticOffset: 240,
    portLateralOffset: 35,
    portVerticalOffset: -80,
    portAcousticOffset: 12,
  }
  expect(sent(settings)).toMatchObject(settings)
  expect(sent({})).toMatchObject({ polarity: 'normal', delayMs: 0, gainDb: 0, mute: false })
})

// The second slot lacks its height, so it becomes the round port, and its length of 0 is left out.
test.each([
  [{}, { diameter: 7, count: 1 }],
  [
    { portShape: 'slot', slotPortWMm: 120, portLengthMm: 0 },
    { diameter: 7, count: 1 },
  ],
  [
    { portShape: 'slot', slotPortWMm: 120, slotPortHMm: 40, portCount: 2, portLengthMm: 250 },
    { shape: 'slot', widthMm: 120, heightMm: 40, count: 2, lengthMm: 250 },
  ],
])('the port of %j', (fields, port) => {
  // toStrictEqual also fails on a key that holds undefined, so lengthMm must be absent, not just
  // empty.
  expect(sent(fields).port).toStrictEqual(port)
})

test('a sealed box has no tuning, an empty chain is none, and a corner of 0 is no filter', () => {
  const payload = sent({
    boxType: 'sealed',
    internal: { segments: [] },
    crossoverLow: 0,
    crossoverOrder: null,
  })
  // The default tuning of 42 is dropped for a sealed box, and the empty chain leaves no internal
  // key.
  expect(payload.box).toStrictEqual({ type: 'sealed', volume: 60, tuningFreq: null })
  expect(payload).toMatchObject({ crossoverLow: null, crossoverOrder: 4 })
})

test('units are sent once one of them has been moved', () => {
  const pair = exampleGroup({ quantity: 2 })
  const units = ensureGroupArrayUnits(pair)!
  expect(groupToApiPayload(pair).array).toBeNull()
  // The group holds this same units array, so moving units[1] below changes the group as well.
  pair.array = { units, layout: 'linear' }
  expect(groupToApiPayload(pair).array).toEqual({ layout: 'linear', axis: 'vertical', spacingMm: 0 })
  units[1].acousticOffset = 0.02
  // With a moved unit the layout is no longer sent.
  expect(groupToApiPayload(pair).array).toEqual({ units })
})

// Le of 0 counts as given; null and undefined are missing. toThrow looks for a part of the
// message, so the second text can stop after the first names.
test.each([
  [null, 'groups berisi entri yang bukan object'],
  [{}, 'Grup "(tanpa label)" tidak punya object "driver" (parameter T/S wajib diisi: Fs, Qts,'],
  [
    { label: 'HF', driver: { ...exampleGroup().driver, Le: 0, Pe: null, SPL1W: undefined } },
    'Grup "HF" driver-nya kurang field: Pe, SPL1W',
  ],
])('an incomplete group is refused by name', (group, text) => {
  expect(() => groupToApiPayload(group as unknown as DriverGroup)).toThrow(text)
})
