/*
 * Pins down how completeGroups fills in groups that are resent with fields left out, using the
 * groups that were there before. The cases cover which former group is matched, which of its
 * fields carry over and which fall back to defaults, and what happens to parts, units and driver
 * names. The ids that it leaves empty are the business of identifyGroups, which has its own case
 * near the end.
 */
import { expect, test } from 'vitest'
import { PRESETS } from '../../design/driver-presets'
import { newSegment } from '../../design/network/segment-chain'
import { ensureGroupArrayUnits, groupHasRealUnitPositions } from '../layout/array-units'
import { identifyGroups, newHornConfig, nextGroupId } from './driver-groups'
import { exampleGroup } from './example-group'
import { completeGroups, type ResentGroup } from './resent-groups'

const { driver } = exampleGroup()
/**
 * Resends one group, with the default driver unless the fields bring another, against the former
 * groups, and returns it completed.
 */
const resend = (fields: object, ...former: object[]) =>
  completeGroups([{ driver, ...fields }], former.map(exampleGroup))[0]

/**
 * Each value differs from what a new group holds, so a match proves that it was carried over.
 */
const BY_HAND = {
  id: 'grp-40',
  chamberId: 'left',
  portShape: 'slot',
  slotPortWMm: 200,
  slotPortHMm: 40,
  portDiamCm: 9,
  portCount: 2,
  portLengthMm: 120,
  gainDb: -3,
  mute: true,
  facing: 45,
  portUnits: [{ exitWall: 'side' }],
  hornVerticalOffset: 12,
  basketIn: 15,
}

test('what the user has set by hand is kept from its namesake; the acoustic fields are not', () => {
  // The namesake comes second, so a match by position would fail.
  const former = [{ label: 'HF' }, { label: 'LF', polarity: 'inverted', delayMs: 2, ...BY_HAND }]
  // A gain sent as the text '3' isn't taken: the former -3 stays. A volume of 0 becomes 20, not
  // the former group's 60.
  expect(resend({ label: 'LF', gainDb: '3', volume: 0, crossoverLow: 0 }, ...former)).toMatchObject({
    ...BY_HAND,
    ...{ polarity: 'normal', delayMs: 0, volume: 20, boxType: 'sealed', crossoverLow: null },
  })
  // Values that are sent win over the former ones, even when they are 0, false or a default.
  const given = { facing: 'front', portShape: 'round', gainDb: 0, mute: false }
  expect(resend({ label: 'LF', ...given }, ...former)).toMatchObject(given)
})

// Former group a has a gain of -1 and b has -2. An id that is sent is reserved for its sender, so
// in the last row the second group can't take b. It gets the gain of -2 but an empty id, as does
// the third group in the row without ids.
test.each([
  ['their ids', ['b', 'a'], ['b -2', 'a -1']],
  ['no ids', ['', '', ''], ['a -1', 'b -2', ' -2']],
  ['one id, after a new one', ['', '', 'b'], ['a -1', ' -2', 'b -2']],
])('groups of one name that are resent with %s each keep their own', (_, sent, kept) => {
  const pair = [-1, -2].map((gainDb, i) => exampleGroup({ label: 'SUB', id: 'ab'[i], gainDb }))
  // Spreading an empty id adds nothing, so the key is absent from the resent group.
  const resent = sent.map(id => ({ label: 'SUB', driver, ...(id && { id }) }))
  expect(completeGroups(resent, pair).map(({ id, gainDb }) => `${id} ${gainDb}`)).toEqual(kept)
})

test('a horn and a chain that are left out are put aside, as if they had been unticked', () => {
  const [horn, internal] = [newHornConfig(), { segments: [newSegment('duct')] }]
  const without = resend({ label: 'LF' }, { label: 'LF', horn, internal })
  expect(without).toMatchObject({ horn: null, internal: null, hornAside: horn, internalAside: internal })
  // Resending once more changes nothing: what was put aside must survive a second round without
  // horn and chain.
  expect(resend({ label: 'LF' }, without)).toEqual(without)
  // Parts that are sent again take their place, and the copies put aside are cleared.
  const given = resend({ label: 'LF', horn, internal }, without)
  expect([given.hornAside, given.internalAside]).toEqual([undefined, undefined])
})

test("a chosen driver and another cone don't keep the former driver's basket", () => {
  const former = { label: 'LF', ...BY_HAND }
  expect(resend({ label: 'LF', driver: PRESETS.bc_12ps76 }, former).basketIn).toBeNull()
  expect(resend({ label: 'LF', driver: { ...driver, Sd: 855 } }, former).basketIn).toBeNull()
  // A new power rating alone leaves the cone as it was, so the basket stays.
  expect(resend({ label: 'LF', driver: { ...driver, Pe: 90 } }, former).basketIn).toBe(15)
})

// A high-pass left out or null keeps the namesake's 1900, while 0 removes it. The low-pass of
// 18,000 is dropped in every row because none sends one.
test.each([
  ['HF', undefined, 1900],
  ['HF', null, 1900],
  ['HF', 0, null],
  ['HF', 2100, 2100],
  ['Horn', undefined, null],
])('%s with a high-pass of %s has %s; a low-pass that is left out is none', (label, crossoverLow, low) => {
  const horn = { label: 'HF', crossoverLow: 1900, crossoverHigh: 18_000 }
  expect(resend({ label, crossoverLow }, horn)).toMatchObject({ crossoverLow: low, crossoverHigh: null })
})

test('a group without a label is new, and only an exact driver gets a name', () => {
  // The former group bears the very label that an unlabelled group is given, and still isn't
  // matched.
  expect(resend({}, { label: 'Group', ...BY_HAND })).toMatchObject({ id: '', label: 'Group', mute: false })
  const named = resend({ driver: PRESETS.bc_12ps76 })
  expect(named.driverModelName).toBe('bc_12ps76')
  // The stored driver holds just the group's driver fields, and Cms isn't one of them.
  expect(named.driver).not.toHaveProperty('Cms')
  expect(resend({ driver: { ...named.driver, Re: named.driver.Re + 0.01 } }).driverModelName).toBeNull()
})

test('unmoved units follow a new quantity, whether or not they are sent along', () => {
  const pair = exampleGroup({ label: 'LF', quantity: 2 })
  ensureGroupArrayUnits(pair)
  // The array sent along still has two units, so the third has to be added in both rounds.
  for (const array of [undefined, pair.array]) {
    const three = resend({ label: 'LF', quantity: 3, array }, pair)
    expect(three.array?.units).toHaveLength(3)
    expect(groupHasRealUnitPositions(three)).toBe(false)
  }
})

test('of two groups with one id the first keeps it, and no later id repeats a given one', () => {
  const groups = [{}, { id: 'grp-500' }, { id: 'grp-500' }]
  identifyGroups(groups)
  // All given ids are read before any is handed out: grp-500 moves the counter to 501, which the
  // first group gets. The repeated grp-500 then becomes 502, and the next free id is 503.
  expect([...groups.map(({ id }) => id), nextGroupId()]).toEqual(['grp-501', 'grp-500', 'grp-502', 'grp-503'])
})

// The message gives the position in the list, counted from 0, and the label if there is one; a
// null entry is reported in the same way.
test.each([
  [[], 'groups harus array dengan minimal 1 elemen'],
  [[{ driver }, { label: 'HF' }], 'groups[1] ("HF") tidak punya object "driver" (parameter T/S wajib: Fs,'],
  [[null], 'groups[0] ("tanpa label")'],
])('a list that cannot be taken says why', (groups, text) => {
  expect(() => completeGroups(groups as ResentGroup[], [])).toThrow(text)
})
