/*
 * Checks how speakers become radiating cabinets, which of them sound, and whose sound arrives
 * first. `only` expands a single speaker regardless of its own mute, while `sounding` goes through
 * `activeElements` with mutes and solo and names each cabinet as speaker.index. Expected places
 * and levels are worked out by hand from the small set-ups below. The tests share one catalogue,
 * so a model that is added to it stays for those that follow.
 */
import { expect, test } from 'vitest'
import type { ArraySpeaker, SubGroup } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import type { DspProfile } from '../dsp-profile'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import type { AcousticScene, Selection } from './acoustic-scene'
import { activeElements, earliestArrivalAt, elementsOf } from './elements'

const models = presetCatalogue()
// A fixed cabinet height of 0.3 m makes the places below computable.
models.set('tall', { ...models.get('la10')!, elH: 0.3 })

const sceneOf = (spk: ArraySpeaker[], profile?: Partial<DspProfile>): AcousticScene => ({
  project: { ...defaultProject('test', models), spk },
  models,
  dspProfile: () => profile,
})
const only = (speaker: ArraySpeaker, profile?: Partial<DspProfile>) =>
  elementsOf(speaker, sceneOf([speaker], profile))

const array = newSpeaker(1, 'Array', 'tall', { x: 0, y: 10, z: 0, n: 3, splays: [10, 10] })
/**
 * The lists may be shorter than `elementX`, which sets the number of cabinets: the first takes the
 * group's height of 0.4 m, the second its own 1.2 m. The group's tilt, delay and polarity reach no
 * cabinet.
 */
const group: SubGroup = {
  ...newSpeaker(2, 'Sub Array 1', 'kx18', { x: 0, y: 0.4, z: 1, tilt: 20, delay: 9, pol: true }),
  subgrid: { rows: 1, perRow: 3, spacingX: 1, spacingZ: 1 },
  elementX: [-1, 0, 1],
  elementY: [undefined, 1.2],
  elementZ: [1, 1, 1],
  elementDelayMs: [2],
  elementPol: [false, true],
  elementMute: [false, false, true],
  elementFacingBack: [false, true],
}

test('a flown array hinges at the front faces, and a muted cabinet leaves the others where they are', () => {
  const elements = only({ ...array, elementGainDb: [undefined, null, -3], elementMuted: [false, true] })
  // The muted cabinet's joint still bends the stack: 0 − 10 − 10 = −20°. Missing and null gains
  // count as 0 dB, and −3 dB turns 140 into 137.
  expect(elements.map(({ elementIndex, tilt, lvl }) => [elementIndex, tilt, lvl])).toEqual([
    [0, 0, 140],
    [2, -20, 137],
  ])
  // Adding 0 turns −0 into 0, which `toEqual` tells apart.
  const places = only(array).map(({ p }) => p.map(part => Number(part.toFixed(4)) + 0))
  // Half a cabinet below 10 m is 9.85. The next centre lies 0.15 m further down to the hinge at
  // 9.70, then 0.15 × cos 10° = 0.1477 below it, at 9.5523, and 0.15 × sin 10° = 0.026 back.
  expect(places).toEqual([
    [0, 9.85, 0],
    [0, 9.5523, -0.026],
    [0, 9.2636, -0.1034],
  ])
  // A joint without a splay counts as straight, so the third cabinet keeps the tilt of the second.
  expect(only({ ...array, splays: [10] }).map(({ tilt }) => tilt)).toEqual([0, -10, -10])
  expect(only({ ...array, n: undefined })).toEqual([])
})

test('the cabinets of a sub group have their own place, delay, polarity and direction', () => {
  const [front, back, ...others] = only(group, { delayMs: 5, gainDb: -2, polarityInverted: true })
  expect(others).toEqual([])
  // 2 ms of its own and 5 ms from the profile make 0.007 s. Only the profile inverts this cabinet;
  // the other is inverted twice, which cancels out.
  expect(front).toMatchObject({ p: [-1, 0.4, 1], delay: 0.007, pol: true, lvl: 134, groundReflection: true })
  expect(front.acousticP?.[2]).toBeCloseTo(1.38, 9)
  expect(back).toMatchObject({ p: [0, 1.2, 1], delay: 0.005, pol: false, tilt: 0 })
  // Turned by 180°, it radiates 0.38 m behind its centre, where the front one radiates 0.38 m
  // ahead.
  expect(back.acousticP?.[2]).toBeCloseTo(0.62, 9)
})

// Two inversions cancel and delays add up. Profile values of the wrong type count as 0, or as no
// filters.
test.each([
  ['both invert', true, { polarityInverted: true, delayMs: 5 }, { pol: false, delay: 0.007 }],
  ['one inverts', false, { polarityInverted: true }, { pol: true, delay: 0.002 }],
  ['nothing is stored', true, undefined, { pol: true, delay: 0.002, lvl: 135 }],
  [
    'no value is a number',
    true,
    JSON.parse('{ "gainDb": "x", "delayMs": null, "eq": 3 }'),
    { lvl: 135, eq: [] },
  ],
])('speaker and DSP profile meet when %s', (_, pol, profile, element) => {
  const [found] = only(newSpeaker(1, 'Titik', 'pt12', { x: 0, y: 1, z: 0, delay: 2, pol }), profile)
  expect(found).toMatchObject(element)
})

test('the speaker’s rear leak replaces the model’s, where it has one', () => {
  const leakOf = (model: string) =>
    only(newSpeaker(1, 'Sub', model, { x: 0, y: 1, z: 0, rearLeakAt100Hz: 0 }))[0].m.rearLeak
  models.set('plain', { ...models.get('pt12')!, rearLeak: undefined })
  // A leak of 0 dB is a value and not a gap, so it replaces the model's 6 dB, but in a copy: the
  // shared catalogue keeps its own.
  expect(leakOf('sub18')).toEqual({ at100Hz: 0 })
  expect(models.get('sub18')?.rearLeak).toEqual({ at100Hz: 6 })
  expect(leakOf('plain')).toBeUndefined()
})

const box = (id: number, settings: Partial<ArraySpeaker> = {}) =>
  newSpeaker(id, `S${id}`, 'pt12', { x: id, y: 1, z: 0, ...settings })
const nothing: Selection = {
  ganged: new Set(),
  selCabinet: null,
  multiSelGroupId: null,
  multiSelCabinets: new Set(),
  sel: null,
}
const sounding = (solo: Partial<Selection> | null) => {
  // Speakers 2, 3 and 4 are muted in three ways: by themselves, by zone 8 and by their profile.
  // `elementsOf` would lend speaker 5 a fallback model, so the catalogue check has to keep it out.
  const spk = [
    box(1),
    box(2, { mute: true }),
    box(3, { zoneId: 8 }),
    box(4),
    box(5, { model: '__proto__' }),
    array,
  ]
  // The fourth cabinet is there but muted, unlike index 4, which doesn't exist.
  spk[5] = { ...array, id: 6, n: 4, elementMuted: [false, false, false, true] }
  const scene = sceneOf(spk)
  scene.project.zones = [{ id: 8, name: 'Zona 1', color: '#000000', mute: true }]
  scene.dspProfile = id => ({ mute: id === 4 })
  scene.solo = solo && { ...nothing, ...solo }
  return activeElements(scene).map(({ speakerId, elementIndex }) => `${speakerId}.${elementIndex}`)
}

// A gang needs two speakers and plays in list order, without speaker 5, whose model is unknown.
// Picking the muted cabinet 3 gives silence; picking the absent cabinet 4 gives the whole array,
// still without its muted one.
test.each([
  ['mutes of speaker, zone and profile, and unknown models', null, ['1.0', '6.0', '6.1', '6.2']],
  ['solo without a speaker picked', { sel: { kind: 'mic', id: 2 } }, ['1.0', '6.0', '6.1', '6.2']],
  ['the selected speaker, muted or not', { sel: { kind: 'spk', id: 2 } }, ['2.0']],
  ['one ganged speaker is no gang', { ganged: new Set([4]), sel: { kind: 'spk', id: 3 } }, ['3.0']],
  ['a gang', { ganged: new Set([5, 4, 2]), sel: { kind: 'spk', id: 3 } }, ['2.0', '4.0']],
  ['the selected cabinet', { selCabinet: { id: 6, index: 1 } }, ['6.1']],
  ['a muted one', { selCabinet: { id: 6, index: 3 } }, []],
  ['one that the array no longer has', { selCabinet: { id: 6, index: 4 } }, ['6.0', '6.1', '6.2']],
  [
    'the multi-selected cabinets of its speaker',
    { selCabinet: { id: 6, index: 1 }, multiSelGroupId: 6, multiSelCabinets: new Set([0, 2]) },
    ['6.0', '6.2'],
  ],
  [
    'not those of another speaker',
    { selCabinet: { id: 6, index: 1 }, multiSelGroupId: 1, multiSelCabinets: new Set([0, 2]) },
    ['6.1'],
  ],
])('what sounds heeds %s', (_, solo, elements) => {
  expect(sounding(solo)).toEqual(elements)
})

test('the earliest arrival counts the delay, the first element on equal times', () => {
  const [left] = only(box(-3, { delay: 10 }))
  const [right, twin] = [only(box(3))[0], { ...only(box(3))[0], elementIndex: 7 }]
  // Both sides are 5 m away (3 across, 4 deep), but the left one comes 10 ms later. The twin ties
  // with the right one, and only a strictly earlier arrival replaces the first.
  expect(earliestArrivalAt([left, right, twin], [0, 1, 4])).toEqual({
    distanceM: 5,
    arrivalMs: (5 / 343) * 1000,
    elementIndex: 0,
  })
  expect(earliestArrivalAt([], [0, 0, 0])).toBeNull()
})
