/*
 * Runs the calls of the Array workspace against a real project and reads the results back from
 * `P`, `selection` and the returned summaries. Before each test the example project is loaded
 * afresh with one sub group added, so the expected counts and positions rest on that venue. The
 * tests cover refusals that must leave `P` untouched, the limits on cabinets and list lengths, the
 * warnings for options that do not apply, and the predicted levels and arrivals.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ArraySpeaker, SubGroup } from '../../model/array-project'
import { newSpeaker } from '../../model/default-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { regenerateSubgrid } from '../../model/subwoofers/subgrid-layout'
import { exampleProject, P, replaceProject } from '../project-store'
import { chooseCabinets, chooseObject, selection } from '../selection'
import { subDesigner } from '../sub-designer/members'
import { setElement, setElementDelay } from './cabinets'
import { addMic, deleteMic, setMic } from './microphones'
import { getAudioSimSources, predictAt, predictAtFreqs } from './predictions'
import { addSpeaker, deleteSpeaker, setSpeaker } from './speakers'
import { setAudience, setRoom } from './venue'

/**
 * Returns the live record in `P`, so a test can write to it directly and bypass the checks of
 * `setSpeaker`. A wrong name gives undefined in spite of the type.
 */
const speakerNamed = (name: string): ArraySpeaker => P.spk.find(speaker => speaker.name === name)!

beforeEach(() => {
  // Work that an edit puts off with a timer does not run by itself during a test.
  vi.useFakeTimers()
  const sub = newSpeaker(20, 'Grup', 'kx18', { x: 0, y: 0.4, z: 1, gain: -2 })
  // Three cabinets in one row, 1 m apart around x 0, so `regenerateSubgrid` puts them at x −1, 0
  // and 1. With them the venue holds 31 cabinets in seven speakers.
  const group: SubGroup = { ...sub, subgrid: { rows: 1, perRow: 3, spacingX: 1, spacingZ: 1 } }
  regenerateSubgrid(group, MODELS)
  const project = exampleProject()
  project.spk.push(group)
  replaceProject(project)
})

const names = 'Array kiri, Array kanan, Sub kiri, Sub kanan, Front fill kiri, Front fill kanan, Grup'
const models = [...MODELS.keys()].join(', ')

const UNITS = 'Panjang harus dalam meter, sudut dalam derajat.'

// Many rows pair a bad value with a good one, such as `x: 9`, so that a half-applied call would
// show. The counts follow from the 31 cabinets: without the 12 of "Array kiri" 19 remain, and 19 +
// 1982 = 2001; a new array of 1e9 comes on top of all 31. "constructor" and "__proto__" are names
// that a lookup in a plain object would find by inheritance.
test.each<[() => unknown, string]>([
  [() => setRoom({ h: 9, w: 3200 }), `Dimensi ruang w (3200) melebihi batas 200. ${UNITS}`],
  [() => setAudience({ w: 20, z0: -4000 }), `Ukuran area penonton z0 (-4000) melebihi batas 300. ${UNITS}`],
  [() => setRoom({ h: 9, w: 0 }), 'Dimensi ruang w (0) harus lebih dari 0.'],
  [() => setAudience({ w: -4 }), 'Ukuran area penonton w (-4) harus lebih dari 0.'],
  [
    () => setSpeaker({ name: 'Array kiri', x: 9, elementCount: 1982 }),
    'Jumlah kabinet (2001) melebihi batas 2000.',
  ],
  [
    () => addSpeaker({ model: 'la10', elementCount: 1e9 }),
    'Jumlah kabinet (1000000031) melebihi batas 2000.',
  ],
  [
    () => setSpeaker({ name: 'array kiri' }),
    `Speaker "array kiri" tidak ditemukan. Speaker yang ada: ${names}`,
  ],
  [() => setSpeaker({ name: 'Grup #4' }), `Speaker "Grup #4" tidak ditemukan. Speaker yang ada: ${names}`],
  [
    () => setSpeaker({ name: 'Sub kiri', x: 9, model: 'constructor' }),
    `Model "constructor" tidak dikenal. Model tersedia: ${models}`,
  ],
  [
    () => setSpeaker({ name: 'Sub kiri', x: 9, gainDb: 'keras' as unknown as number }),
    'Nilai "keras" untuk gainDb bukan angka.',
  ],
  [() => addSpeaker({ model: '__proto__' }), `Model "__proto__" tidak dikenal. Model tersedia: ${models}`],
  [
    () => setElement({ name: 'Sub kiri', elementIndex: 0 }),
    'Speaker "Sub kiri" bukan tipe array (model "sub18" adalah kind "point") — tidak punya elemen individual ' +
      'untuk dikontrol.',
  ],
  [
    () => setElement({ name: 'Array kiri', elementIndex: 12, gainDb: 1 }),
    'elementIndex 12 di luar jangkauan — speaker ini punya 12 elemen (index 0..11).',
  ],
  [
    () => setElementDelay({ name: 'Array kiri', elementIndex: 0, delayMs: 1 }),
    'Speaker "Array kiri" bukan subgrid group (sub composer) -- tidak punya elementDelayMs per-driver.',
  ],
  [
    () => setElementDelay({ name: 'Grup #1', elementIndex: 0, delayMs: 1 }),
    'Speaker "Grup #1" bukan subgrid group (sub composer) -- tidak punya elementDelayMs per-driver.',
  ],
  [
    () => setElementDelay({ name: 'Grup', elementIndex: -1, delayMs: 1 }),
    'elementIndex -1 di luar jangkauan -- grup ini punya 3 kabinet (index 0..2).',
  ],
  [() => deleteSpeaker('Grup #1'), 'Speaker "Grup #1" tidak ditemukan.'],
  [() => setMic({ name: 'x' }), 'Mikrofon "x" tidak ditemukan. Mikrofon yang ada: Depan, Tengah, Belakang'],
  [() => deleteMic({ name: 'x' }), 'Mikrofon "x" tidak ditemukan.'],
])('%s is refused and changes nothing', (refused, message) => {
  const before = JSON.stringify(P)
  // An Error object makes Vitest compare the whole message; a plain string would pass as a mere
  // part of it.
  expect(refused).toThrow(new Error(message))
  expect(JSON.stringify(P)).toBe(before)
})

// The venue below holds exactly 2000 cabinets. A point box adds 1, a new `la10` its usual 8, and a
// sub group of two adds 2. The cardioid row and the copy of "Grup" add 3 each. "Sub kiri" turned
// into an array gives up its 1 and gets its stored 5, so 2000 − 1 + 5 = 2004.
test.each<[() => unknown, number]>([
  [() => addSpeaker({ model: 'pt12' }), 2001],
  [() => addSpeaker({ model: 'la10' }), 2008],
  [() => setSpeaker({ name: 'Sub kiri', model: 'la10' }), 2004],
  [() => subDesigner.addSubGroup(2), 2002],
  [() => subDesigner.addSubCardioidRow('Grup', 5), 2003],
  [() => subDesigner.duplicateSubGroup('Grup'), 2003],
])('in a full venue %s is refused and changes nothing', (refused, cabinets) => {
  // A point box counts as one cabinet whatever its `n` is. The 5 count only once its model is an
  // array.
  speakerNamed('Sub kiri').n = 5
  // 1981 with the 19 cabinets of the other speakers makes 2000, which is still allowed.
  setSpeaker({ name: 'Array kiri', elementCount: 1981 })
  const before = JSON.stringify(P)
  expect(refused).toThrow(`Jumlah kabinet (${cabinets}) melebihi batas 2000.`)
  expect(JSON.stringify(P)).toBe(before)
})

test('without any speaker or microphone the failure says so', () => {
  Object.assign(P, { spk: [], mic: [] })
  expect(() => setSpeaker({ name: 'x' })).toThrow('Speaker yang ada: (tidak ada)')
  expect(() => setMic({ name: 'x' })).toThrow('Mikrofon yang ada: (tidak ada)')
})

// Missing splays repeat the last one, so [3, 4] grows to [3, 4, 4, 4]. With no splay at all, or
// after a last one of 0, the added ones are 2 degrees. There is always one splay fewer than
// cabinets, and a count of 0.4 rounds to 0 and is raised to 1.
test.each([
  [5, [3, 4], [3, 4, 4, 4]],
  [5, [], [2, 2, 2, 2]],
  [3, [5, 0], [5, 0]],
  [4, [5, 0], [5, 0, 2]],
  [1, [3, 4], []],
  [0.4, [3, 4], []],
])('%d cabinets over the splays %j have the splays %j', (elementCount, splays, expected) => {
  speakerNamed('Array kiri').splays = splays
  expect(setSpeaker({ name: 'Array kiri', elementCount }).speaker).toMatchObject({
    elementCount: Math.max(1, Math.round(elementCount)),
    splaysDeg: expected,
  })
})

test('splays are read as numbers within 0 and 10 degrees; a wrong count is told', () => {
  const set = (splaysDeg: unknown[]) =>
    setSpeaker({ name: 'Array kiri', elementCount: 4, splaysDeg: splaysDeg as number[] })
  // 12 is cut to 10, −1 is raised to 0, and text that is no number becomes 0. Three values suit
  // four cabinets, so there is no warning.
  const { speaker, warnings } = set([12, -1, 'x'])
  expect([speaker.splaysDeg, warnings]).toEqual([[10, 0, 0], []])
  expect(set([1]).warnings).toEqual([
    'splaysDeg dikirim 1 nilai, diharapkan 3 (elementCount-1 = 4-1) — tetap diterapkan apa adanya, elemen tanpa ' +
      'nilai memakai 0.',
  ])
})

// This box has no stored cabinet count, hence the 1. The null for `x` is dropped before anything
// is written, so −3 stays.
test('a point box that becomes an array has one cabinet; null leaves a value as it is', () => {
  const options = { name: 'Front fill kiri', model: 'la10', x: null as unknown as number, tiltDeg: 3 }
  const { speaker } = setSpeaker(options)
  expect(speaker).toMatchObject({ kind: 'array', elementCount: 1, splaysDeg: [], x: -3, tiltDeg: 3 })
})

test('of two speakers with one name the first is changed, and both are deleted', () => {
  // Entries 2 and 3 of `P.spk` now share a name.
  speakerNamed('Sub kanan').name = 'Sub kiri'
  setSpeaker({ name: 'Sub kiri', gainDb: -6 })
  expect(P.spk.slice(2, 4).map(({ gain }) => gain)).toEqual([-6, 0])
  // The second of the two is selected, so the selection must leave it although the name finds the
  // first one first. Seven speakers less two leave five.
  selection.sel = { kind: 'spk', id: P.spk[3].id }
  expect(deleteSpeaker('Sub kiri').remainingSpeakers).toHaveLength(5)
  expect(selection.sel).toEqual({ kind: 'aud', id: null })
})

test('a cabinet of a sub group moves alone; what it shares with its group stays', () => {
  // A copy, since `setSpeaker` changes the record in place.
  const before = structuredClone(speakerNamed('Grup'))
  const { speaker } = setSpeaker({ name: 'Grup #3', x: 4, delayMs: 2, polarityInverted: true, gainDb: 9 })
  expect(speaker).toMatchObject({ name: 'Grup #3', x: 4, delayMs: 2, polarityInverted: true, gainDb: -2 })
  // With the cabinets at −1, 0 and 4 the group's `x` becomes their mean, 1, and the spacing
  // becomes 5 m over two gaps, 2.5. The gain of 9 is ignored, as gain belongs to the group.
  expect(speakerNamed('Grup')).toEqual({
    ...before,
    // The grid's next layout resembles where the cabinets stand, like after a drag.
    x: 1,
    subgrid: { ...before.subgrid!, spacingX: 2.5 },
    elementX: [-1, 0, 4],
    elementDelayMs: [0, 0, 2],
    elementPol: [false, false, true],
  })
  // Height belongs to the group, so the whole call is refused, and the valid `x: 8` in it must not
  // be written either.
  expect(() => setSpeaker({ name: 'Grup #3', x: 8, y: 1 })).toThrow('Grup')
  expect(speakerNamed('Grup').elementX).toEqual([-1, 0, 4])
})

test('a sub group moves with its cabinets, and tells what it does not hear', () => {
  // The group goes from x 0 to 2 and from z 1 to 0, and each cabinet shifts by the same amount:
  // −1, 0, 1 become 1, 2, 3. Its tilt stays 0 whatever is asked.
  expect(setSpeaker({ name: 'Grup', x: 2, z: 0, tiltDeg: 5, azimuthDeg: 5 }).warnings).toEqual([])
  expect(speakerNamed('Grup')).toMatchObject({
    ...{ x: 2, y: 0.4, z: 0, tilt: 0, az: 5 },
    ...{ elementX: [1, 2, 3], elementY: [0.4, 0.4, 0.4], elementZ: [0, 0, 0] },
  })
  // A delay on the group itself changes no sound, so the warning points to the cabinets by name.
  expect(setSpeaker({ name: 'Grup', delayMs: 5 }).warnings[0]).toContain('"Grup #1"')
})

test.each([
  ['Grup', 3, 'elementCount, splaysDeg tidak diterapkan: hanya berlaku untuk line array.'],
  ['Sub kiri', 1, 'elementCount, splaysDeg tidak diterapkan: hanya berlaku untuk line array.'],
  ['Grup #2', 1, 'elementCount, splaysDeg tidak diterapkan: diatur pada grup "Grup", bukan per kabinet.'],
])('%s keeps its %d cabinets, and says so', (name, cabinets, warning) => {
  const before = structuredClone(P.spk)
  // Inapplicable options are no error: the call succeeds, changes no speaker and names them in one
  // warning.
  const { speaker, warnings } = setSpeaker({ name, elementCount: 8, splaysDeg: [1] })
  expect([speaker.elementCount, warnings]).toEqual([cabinets, [warning]])
  expect(P.spk).toEqual(before)
})

test('a microphone hears the speakers as they are, not as the last map did', () => {
  // With a name alone `setMic` serves to read the microphone's levels.
  const heard = () => setMic({ name: 'Depan' }).mic.levelAt1kHz_coherent_dB
  const loud = heard()
  // Written straight to the records with no commit, so no map could have been told. The same 6 dB
  // off every speaker must lower the sum by 6 dB.
  for (const speaker of P.spk) speaker.gain -= 6
  expect(heard()).toBeCloseTo(loud - 6, 6)
})

test('single cabinets are trimmed, muted and delayed', () => {
  // An index that is not whole is rounded, 7.4 to 7.
  expect(setElement({ name: 'Array kiri', elementIndex: 7.4, gainDb: -3 })).toMatchObject({
    elementIndex: 7,
    elementGainDb: -3,
    elementMuted: false,
  })
  expect(setElement({ name: 'Array kiri', elementIndex: 7, muted: true }).elementMuted).toBe(true)
  // A negative delay is raised to 0, as a cabinet cannot sound before its signal.
  expect(setElementDelay({ name: 'Grup', elementIndex: 1, delayMs: -4 }).delayMs).toBe(0)
  setElementDelay({ name: 'Grup', elementIndex: 1, delayMs: 4 })
  expect(speakerNamed('Grup').elementDelayMs).toEqual([0, 4, 0])
})

test('the delay of a sub group is what all its cabinets have in common', () => {
  // All three cabinets now wait 8.5 ms. Raising one to 12 leaves 8.5 as the part they share, which
  // is what the group reports, while "Grup #2" reports its own 12.
  subDesigner.setGroupDelayOffset('Grup', 8.5)
  const { speaker } = setElementDelay({ name: 'Grup', elementIndex: 1, delayMs: 12 })
  expect(speaker.delayMs).toBe(8.5)
  expect(setSpeaker({ name: 'Grup #2' }).speaker.delayMs).toBe(12)
})

test('a new array aims itself unless it gets splays, and joins the selected zone', () => {
  P.zones.push({ id: 50, name: 'Zona 1', color: '#fff', mute: false })
  selection.sel = { kind: 'zone', id: 50 }
  const aimed = addSpeaker({ model: 'la10' })
  // Eight cabinets have seven splays between them. The negative tilt below points the array down
  // towards the audience.
  expect(aimed).toMatchObject({ name: MODELS.get('la10')!.name, y: 9, elementCount: 8 })
  expect(aimed.splaysDeg).toHaveLength(7)
  expect(aimed.tiltDeg).toBeLessThan(0)
  expect(P.spk.at(-1)).toMatchObject({ zoneId: 50, id: selection.sel.id })
  const given = addSpeaker({ model: 'la10', name: 'B', elementCount: 3, splaysDeg: [20, 5], tiltDeg: -2 })
  expect(given).toMatchObject({ name: 'B', splaysDeg: [20, 5], tiltDeg: -2, elementCount: 3 })
  // Adding the first array moved the selection from the zone to that array, so the second one
  // joins no zone.
  expect(P.spk.at(-1)?.zoneId).toBeUndefined()
  const warnings = [expect.stringMatching(/^elementCount tidak diterapkan/)]
  expect(addSpeaker({ model: 'pt12', elementCount: 4 })).toMatchObject({ y: 2, elementCount: 1, warnings })
})

test('an aimed array stays aimed wherever it hangs and however it grows; one aimed by hand keeps its angles', () => {
  addSpeaker({ model: 'la10', name: 'A' })
  // Hangs a new array with the same options and returns the angles it was given, as the yardstick
  // for one that was moved or grown step by step.
  const afresh = (options: object) => {
    const { tiltDeg, splaysDeg } = addSpeaker({ model: 'la10', ...options })
    return { tiltDeg, splaysDeg }
  }
  expect(setSpeaker({ name: 'A', y: 14 }).speaker).toMatchObject(afresh({ y: 14 }))
  // The height of 14 m is left from the call before, so the fresh array needs it too.
  expect(setSpeaker({ name: 'A', z: 4, elementCount: 12 }).speaker).toMatchObject(
    afresh({ y: 14, z: 4, elementCount: 12 }),
  )
  // A tilt given by hand ends the automatic aim, so the next move leaves both tilt and splays
  // alone.
  const { splaysDeg } = setSpeaker({ name: 'A', y: 9, tiltDeg: -3 }).speaker
  expect(setSpeaker({ name: 'A', y: 12 }).speaker).toMatchObject({ tiltDeg: -3, splaysDeg })
})

test('the room takes the fields that are given, whatever their names', () => {
  // `JSON.parse` makes "__proto__" an ordinary field of the object, whereas a literal would set
  // the prototype. The text "9" is read as a number, and null leaves the width at 32.
  setRoom(JSON.parse('{"h": "9", "w": null, "__proto__": {"l": 1}}'))
  expect(P.room).toMatchObject({ w: 32, l: 46, h: 9, stage: 8 })
  expect(Object.getPrototypeOf(P.room)).toBe(Object.prototype)
  expect(({} as { l?: number }).l).toBeUndefined()
})

test('microphones are added, renamed and deleted; the plotted one always exists', () => {
  // 21.5 m is the middle of the audience's depth, and 1.85 m the ear height there.
  expect(addMic().mic).toMatchObject({ name: 'Mikrofon 4', x: 0, y: 1.85, z: 21.5 })
  expect(selection.selMic).toBe(P.mic[3].id)
  expect(setMic({ name: 'Mikrofon 4', newName: 'Balkon', y: 5 }).mic).toMatchObject({ name: 'Balkon', y: 5 })
  // The same microphone is now plotted and selected, so its deletion must move both: the plot to
  // the first microphone, the inspector to the audience.
  selection.sel = { kind: 'mic', id: P.mic[3].id }
  expect(deleteMic('Balkon')).toEqual({ deleted: 'Balkon', remainingMics: ['Depan', 'Tengah', 'Belakang'] })
  expect([selection.selMic, selection.sel.kind]).toEqual([P.mic[0].id, 'aud'])
})

test('microphones at the ears of the audience stay there, and none is left under the floor', () => {
  const heights = () => P.mic.map(({ y }) => y)
  expect(heights()).toEqual([1.2, 1.2, 1.2])
  setAudience({ rake: 10 })
  expect(heights()).toEqual([2.08, 4.55, 7.2])
  setMic({ name: 'Depan', y: 2.5 })
  setMic({ name: 'Tengah', x: 3, z: 2 })
  // The height of 9 m is set by hand and would normally stay. At a rake of 20 degrees the ears at
  // z 30 are at 11.03 m, so the floor, 1.2 m lower at 9.83 m, has risen above the microphone, and
  // it is lifted to the ears.
  setMic({ name: 'Belakang', y: 9, z: 30 })
  expect(heights()).toEqual([2.5, 1.2, 9])
  setAudience({ rake: 20 })
  expect(heights()).toEqual([2.5, 1.2, 11.03])
  setAudience({ rake: 0, ear: 1.7 })
  // "Belakang" has been at ear height since it was lifted, so it follows the ears down again.
  // "Depan" was never under the floor and keeps its 2.5 m.
  expect(heights()).toEqual([2.5, 1.7, 1.7])
})

test.each([
  ['spk', 500, () => addSpeaker({ model: 'pt12' }), 'speaker'],
  ['spk', 500, () => subDesigner.duplicateSubGroup('Grup'), 'speaker'],
  ['mic', 100, () => addMic(), 'mikrofon'],
] as const)('the list %s grows no longer than a design file may hold it', (list, most, add, name) => {
  // Fills the list to one short of its limit by repeating the third entry. For speakers that is
  // "Sub kiri", a single box, so 500 entries stay far below 2000 cabinets and only the length of
  // the list can refuse.
  Object.assign(P, { [list]: [...P[list], ...Array(most - 1 - P[list].length).fill(P[list][2])] })
  add()
  expect(add).toThrow(`Jumlah ${name} (${most + 1}) melebihi batas ${most}.`)
  expect(P[list]).toHaveLength(most)
})

test('the earliest sound at a microphone, and what Audio Sim plays there', () => {
  // The boxes stand 3.43 m and 6.86 m from "Depan". The near one is delayed by 15 ms and arrives
  // after 10 + 15 = 25 ms, the far one after 20 ms. The farther box is therefore heard first, and
  // the near one 5 ms later.
  P.spk = ['kiri', 'kanan'].map((name, i) =>
    newSpeaker(i + 1, name, 'pt12', {
      x: 0,
      y: 1.2,
      z: 8 - 3.43 * (i + 1),
      delay: i === 0 ? 15 : 0,
      gain: -i,
    }),
  )
  const [first, second] = getAudioSimSources()
  // 3.43 m take 10 ms.
  expect(first).toMatchObject({ speaker: 'kiri', delayMs: 5, polarityInverted: false })
  expect(second).toMatchObject({ speaker: 'kanan', delayMs: 0 })
  // The box gives 135 dB at 1 m, and its gain of −1 leaves 134 before the loss over distance.
  expect(second.dB).toBeCloseTo(134 - 20 * Math.log10(6.86), 6)
  expect(setMic({ name: 'Depan' }).mic.nearestArrival).toEqual({
    speaker: 'kanan',
    distanceM: 6.86,
    arrivalMs: 20,
    elementIndex: 0,
  })
  P.mic = []
  // Without a microphone there is no distance, so the level is the model's plus the gain, and the
  // arrival is the speaker's own delay.
  expect(getAudioSimSources()).toMatchObject([
    { dB: 135, distanceM: null, arrivalMs: 15, delayMs: 15 },
    { dB: 134, distanceM: null, arrivalMs: 0, delayMs: 0 },
  ])
  P.spk = []
  expect(getAudioSimSources()).toEqual([])
})

test('a level at a point: coherent unless told otherwise, minus infinity in silence', () => {
  expect(predictAt(0, 1.2, 20)).toBe(predictAt(0, 1.2, 20, 1000, true))
  expect(predictAt(3, 1.2, 20, '500', false)).not.toBe(predictAt(3, 1.2, 20, '500'))
  expect(predictAtFreqs(0, 1.2, 20, [])).toBe(predictAtFreqs(0, 1.2, 20, [1000]))
  for (const speaker of P.spk) speaker.mute = true
  expect(predictAt(0, 1.2, 20)).toBe(Number.NEGATIVE_INFINITY)
  // Solo plays the selected speaker even though every speaker was muted above.
  selection.sel = { kind: 'spk', id: 1 }
  selection.soloMode = true
  expect(predictAt(0, 1.2, 20)).toBeGreaterThan(80)
  chooseCabinets(1, [2, 3])
  const twoCabinets = predictAt(0, 1.2, 20)
  // Selecting something that is no speaker leaves the solo where it was, down to the two chosen
  // cabinets. Only another speaker takes it over.
  for (const kind of ['mic', 'aud'] as const) {
    chooseObject(kind, null)
    expect(predictAt(0, 1.2, 20)).toBe(twoCabinets)
  }
  chooseObject('spk', P.spk[1].id)
  expect(predictAt(0, 1.2, 20)).not.toBe(twoCabinets)
  // `selection` is module state that the tests share, so solo is switched off again.
  selection.soloMode = false
})
