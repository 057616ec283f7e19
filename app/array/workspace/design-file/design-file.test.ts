/*
 * Pins down how a design file is refused, completed and written, and how cabinet models travel in
 * it. The refusal tests hand whole file objects to validateQsd; the completion tests skip that
 * step and give completedDesign a bare project, so they can also hold values that the check would
 * refuse. Both build on one small valid design and change a few fields of it. The preset catalogue
 * is shared by the tests, so those that alter a model make a catalogue of their own.
 */
import { expect, test } from 'vitest'
import type { SubGroup } from '../../model/array-project'
import { defaultProject, newSpeaker } from '../../model/default-project'
import { type Catalogue, presetCatalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { polarFromPoints } from '../../model/loudspeakers/measured-polar'
import { regenerateSubgrid } from '../../model/subwoofers/subgrid-layout'
import { savedForm } from '../stored-project'
import { validateQsd } from './check'
import { completedDesign } from './completed-design'
import { fileText } from './file-text'
import type { CheckedDesign } from './file-values'
import { modelSnapshot, modelsFrom } from './model-definitions'

const models = presetCatalogue()
const speaker = { id: 1, name: 'Kiri', model: 'pt12', x: 0, y: 2, z: 0 }
/**
 * The least that passes the check: no walls, zones, areas or traces, and no stage, ear height or
 * rake.
 */
const small = {
  room: { w: 10, l: 20, h: 5 },
  aud: { w: 8, z0: 2, z1: 15 },
  spk: [speaker],
  mic: [{ id: 2, name: 'Depan', x: 0, y: 1.2, z: 8 }],
}
/**
 * Both merges are shallow: a given room replaces the whole room, and `more` comes last, so it can
 * replace even the format or the entire project.
 */
const file = (project: object = {}, more: object = {}) => ({
  format: 'quorsel-array-design',
  schemaVersion: 1,
  project: { ...small, ...project },
  ...more,
})
const withSpeakers = (...changes: object[]) =>
  file({ spk: changes.map(change => ({ ...speaker, ...change })) })
/**
 * The ids run from 0 without repeats, so a list that is too long fails for its length and not for
 * a duplicate id. Mics and walls borrow these records too, as only their number matters.
 */
const many = (count: number) => Array.from({ length: count }, (_, id) => ({ ...speaker, id }))

const FORMAT = 'Format file bukan desain Array 3D QUORSEL (.qsd).'
const STRUCTURE = 'Struktur desain tidak lengkap (ruang, area penonton, speaker, atau mikrofon tidak ada).'
const COUNT = 'Jumlah objek pada desain melebihi batas file yang aman.'
const ID = 'ID speaker tidak valid atau duplikat.'

// Several rows hold two faults, to fix which one is named first. With l 0 and h "x" the text names
// l, while the width "10" passes as a number. With 501 speakers and a width of -1 the size comes
// before the count, and null plus 500 speakers is 501 entries, refused before the null is looked
// at.
test.each<[message: string, design: unknown]>([
  [FORMAT, null],
  [FORMAT, [file()]],
  [FORMAT, file({}, { format: 'quorsel-project', schemaVersion: 2 })],
  ['Versi format 2 belum didukung.', file({ room: 0 }, { schemaVersion: 2 })],
  ['Versi format 1 belum didukung.', file({}, { schemaVersion: '1' })],
  ['Versi format tidak diketahui belum didukung.', file({}, { schemaVersion: undefined })],
  [STRUCTURE, file({}, { project: [] })],
  [STRUCTURE, file({ aud: null, room: {} })],
  [STRUCTURE, file({ mic: {} })],
  ['Dimensi ruang l tidak valid.', file({ room: { w: '10', l: 0, h: 'x' }, aud: {} })],
  ['Dimensi ruang h tidak valid.', file({ room: { w: 10, l: 20, h: [5] } })],
  ['Ukuran area penonton w tidak valid.', file({ aud: { w: -1, z0: 'x', z1: 15 }, spk: many(501) })],
  ['Ukuran area penonton z1 tidak valid.', file({ aud: { w: 8, z0: 2 } })],
  [COUNT, file({ spk: [null, ...many(500)] })],
  [COUNT, file({ mic: many(101) })],
  [COUNT, file({ walls: many(1001) })],
  [ID, file({ spk: [null] })],
  [ID, withSpeakers({ id: 'x', x: 'y' })],
  [ID, withSpeakers({ id: 3 }, { id: '3' })],
  ['Posisi atau model speaker Kiri tidak valid.', withSpeakers({ x: 'y' }, { id: 1 })],
  ['Posisi atau model speaker 7 tidak valid.', withSpeakers({ id: 7, name: '', model: undefined })],
  ['Data model “toString” tidak disertakan dalam file.', withSpeakers({ model: 'toString' })],
  [
    'Data model “mine” tidak disertakan dalam file.',
    file({ spk: [{ ...speaker, model: 'mine' }] }, { modelDefinitions: 5 }),
  ],
  ['Data model kabinet tidak valid.', file({}, { modelDefinitions: [] })],
])('"%s"', (message, design) => {
  // An Error object makes toThrow compare the whole message, where a plain string would accept a
  // part of it.
  expect(() => validateQsd(design, models)).toThrow(new Error(message))
})

// The cabinet rows show the counting: the pt12 counts as 1 in spite of its n of 50, and with the
// la10's 2000 that makes 2001. A sub group counts rows times perRow, 50 × 50 = 2500. The polygon
// without a name is called by its id, and its width is 900 - 0, the null corner being passed over.
test.each<[message: string, design: unknown]>([
  ['Dimensi ruang w (3200) melebihi batas 200', file({ room: { w: '3200', l: 4600, h: 1400 } })],
  ['Dimensi ruang stage (41)', file({ room: { ...small.room, stage: 41 } })],
  ['Ukuran area penonton z0 (-90000)', file({ aud: { ...small.aud, z0: -90_000 } })],
  ['Ukuran area “Balkon” z1 (3000)', file({ areas: [null, { name: 'Balkon', z1: 3000 }] })],
  ['“7” lebar (900)', file({ areas: [{ id: 7, shape: 'poly', points: [[0, 0], null, [900, 9]] }] })],
  ['Jumlah kabinet (2001)', withSpeakers({ n: 50 }, { id: 2, model: 'la10', n: '2000' })],
  ['Jumlah kabinet (2500)', withSpeakers({ subgrid: { rows: 50, perRow: 50 } })],
])('beyond the limits: %s', (message, design) => {
  expect(() => validateQsd(design, models)).toThrow(message)
})

test('a file at the limits passes, and so does one that brings its own models', () => {
  // Each number is the largest that passes; one more of any is refused above.
  validateQsd(file({ spk: many(500), mic: many(100), walls: many(1000) }), models)
  const spkAtLimit = [{ ...speaker, model: 'la10', n: 2000 }]
  validateQsd(file({ room: { w: 200, l: 300, h: 60, stage: 40 }, spk: spkAtLimit }), models)
  // JSON.parse makes `__proto__` an own key, as in a real file; an object literal would set the
  // prototype instead, and the model would count as not included.
  const definitions = JSON.parse('{"__proto__": {"spl": 120}, "gone": null}')
  const spk = [
    { ...speaker, model: '__proto__' },
    { ...speaker, id: 2, model: 'gone' },
  ]
  validateQsd(file({ spk }, { modelDefinitions: definitions }), models)
})

const complete = (project: object, catalogue: Catalogue = models) =>
  completedDesign({ ...small, ...project } as unknown as CheckedDesign['project'], catalogue)

test('a complete project comes back as it was saved', () => {
  const project = defaultProject('one', models)
  const tier = { name: 'Balkon', ear: 1.2, elev: 4, thickness: 0.6 }
  const group: SubGroup = {
    ...newSpeaker(10, 'Sub Array 1', 'kx18', { x: 0, y: 0.3, z: 0.5 }),
    subgrid: { rows: 2, perRow: 2, spacingX: 1.2, spacingZ: 1, _micAlignMs: 3 },
  }
  regenerateSubgrid(group, models)
  // JSON has neither undefined nor the negative infinity in the trace below, so the expected value
  // is built from the saved text and not from this project.
  Object.assign(project.spk[0], { _micAlignMs: 4, elementGainDb: [undefined, -3], zoneId: 12 })
  project.spk.push(group)
  project.walls.push({ id: 11, name: 'Pilar', x: 1, y: 2, z: 3, w: 4, h: 5, d: 0.3, ry: 45 })
  // A name that reads as a number must stay text.
  project.zones.push({ id: 12, name: '7', color: '#ff6b6b', mute: true })
  project.areas.push({ ...tier, id: 13, w: 10, z0: 20, z1: 30, rake: 5 })
  project.areas.push({
    ...tier,
    id: 14,
    shape: 'poly',
    points: [
      [0, 0],
      [4, 0],
      [4, 4],
    ],
  })
  project.traces.push({
    ...{ id: 15, label: 'Depan', micName: 'Depan', pt: [0, 1, 8], kind: 'predicted', savedAt: 1.7e12 },
    ...{
      curve: [Number.NEGATIVE_INFINITY, 90],
      freqs: [25, 26],
      color: '#4dabf7',
      visible: false,
      offset: -2,
    },
  })
  // The override under this key must survive the filter that rebuilds the map.
  project.polarOverrides = JSON.parse('{"__proto__": {"H": {"freqs": [1], "angles": [0], "grid": []}}}')
  const saved = JSON.parse(savedForm(project))
  expect(completedDesign(saved, models)).toEqual({ ...saved, aud: { ...saved.aud, floorThickness: 0.35 } })
})

test('numbers that are written as text become numbers, names stay text', () => {
  const { room, spk, zones, projectId } = complete({
    projectId: 77,
    room: { w: '10', l: '2e1', h: 5, stage: '' },
    spk: [{ ...speaker, id: '4', name: 12, x: ' -3 ', z: null, zoneId: '9', splays: ['1.5'] }],
    zones: [{ id: '9', name: '2' }],
  })
  // "2e1" is read as 20, while the empty stage is no number and gets the default 0.
  expect(room).toEqual({ w: 10, l: 20, h: 5, stage: 0 })
  expect(spk[0]).toMatchObject({
    id: 4,
    name: '12',
    x: -3,
    z: 0,
    zoneId: 9,
    splays: [1.5],
    gain: 0,
    pol: false,
  })
  expect(zones[0]).toMatchObject({ id: 9, name: '2', mute: false })
  expect(projectId).toBe('77')
})

test('what is no record, or has no shape, is dropped; every other record gets an id of its own', () => {
  const corners = [
    [0, 0],
    [1, 0],
    [1, 1],
  ]
  const project = complete({
    mic: [null, { name: 'A' }, { id: 5 }, { id: 5 }, 'x'],
    walls: 'none',
    areas: [
      { id: 1 },
      { shape: 'poly' },
      { shape: 'poly', points: corners },
      { shape: 'poly', points: [0, 1, 2] },
    ],
    traces: [{ label: 'empty' }, { curve: [null], freqs: [25], pt: [0, 1, 2] }],
    polarOverrides: { pt12: null, la10: {} },
    headroom: 'x',
  })
  // The largest id in the project is 5, so new ones start at 6. A has none and takes 6, the first
  // 5 keeps its id, and the second becomes 7. An id must be unique only within its own list.
  expect(project.mic.map(({ id, name }) => [id, name])).toEqual([
    [6, 'A'],
    [5, 'Mikrofon'],
    [7, 'Mikrofon'],
  ])
  // The bare area becomes a rectangle from the defaults and the polygon with three proper corners
  // stays; the other two go. A trace needs its three lists, but a null inside one is allowed.
  expect([project.walls, project.areas.length, project.traces.length]).toEqual([[], 2, 1])
  expect(project.polarOverrides).toEqual({ la10: {} })
  expect(project.headroom).toEqual({ targetSpl: 100, signal: 'pink' })
})

test('a sub group without cabinets gets them from its grid; others only what they lack', () => {
  const subgrid = { rows: '2', perRow: 2, spacingX: 1, spacingZ: 1 }
  const placed = { subgrid: {}, elementX: [7, 8], elementZ: [1, 2], elementDelayMs: [3, 'x'] }
  const { spk } = complete({
    spk: [
      { ...speaker, subgrid },
      { ...speaker, ...placed, id: 2 },
      { ...speaker, id: 3, subgrid: 1 },
      { ...speaker, id: 4, subgrid, elementX: [0, 1, 2, 3], elementZ: [5, {}, 5, 5] },
      { ...speaker, id: 5, model: 'la10', n: 1e12, splays: ['x', 3] },
    ],
  })
  // Two cabinets 1 m apart around x 0 stand at -0.5 and 0.5, and the second row lies 1 m further
  // down in z.
  expect(spk[0]).toMatchObject({
    elementX: [-0.5, 0.5, -0.5, 0.5],
    elementZ: [0, 0, -1, -1],
    elementPol: Array(4).fill(false),
  })
  // The given places stay and the heights come from the speaker's own y of 2. The unreadable delay
  // becomes null, not 0, because zeros are filled in only when the whole list is missing.
  expect(spk[1]).toMatchObject({
    elementX: [7, 8],
    elementY: [2, 2],
    elementDelayMs: [3, null],
    elementMute: [false, false],
  })
  expect(spk[2].subgrid).toBeUndefined()
  // One unreadable place is enough to lay out the whole group anew, so the valid fives are gone
  // too.
  expect(spk[3].elementZ).toEqual([0, 0, -1, -1])
  // The count is cut to the most that one array may have, and an unreadable splay becomes 0 where
  // other per-cabinet lists get null.
  expect(spk[4]).toMatchObject({ n: 1000, splays: [0, 3] })
})

const horn = {
  ...{ crossoverLow: 1200, coverageH: 90, coverageV: 40, fcH_mouth: 1143, fcV_mouth: 2287 },
  coverageCurve: [
    { freq: 2000, coverageH: 95, coverageV: 60 },
    { freq: 4000, coverageH: 90, coverageV: 40 },
  ],
  source: 'multiway-simulated-horn-geometry' as const,
}

test('a file is indented, unless that alone makes it too large to be opened', () => {
  expect(fileText({ levels: [0] })).toContain('\n  "levels"')
  // Indented by two spaces, each of the 100,000 zeros would stand behind some 300 spaces, about 30
  // million characters in place of some 200,000.
  let deep = Array(1e5).fill(0)
  for (let depth = 0; depth < 150; depth++) deep = [deep]
  // Compared outside expect, so that a failure prints a boolean and not two huge texts.
  expect(fileText(deep) === JSON.stringify(deep)).toBe(true)
})

test('a model travels with its measured tables and its horn, without its other records', () => {
  const own = presetCatalogue()
  const table = polarFromPoints([{ angleDeg: 30, freqHz: 1000, splDb: -3 }])
  Object.assign(own.get('sub18')!, { polarV: table, splCurve: [[30, 120]], hornDirectivity: horn })
  const snapshot = JSON.parse(JSON.stringify(modelSnapshot('sub18', own)))
  expect(snapshot).toMatchObject({ name: own.get('sub18')!.name, splCurve: [[30, 120]], polarH: null })
  expect(snapshot).not.toHaveProperty('rearLeak')
  // Fields that the snapshot leaves out come back from the receiving catalogue's model of the same
  // key.
  expect(modelsFrom({ sub18: snapshot }, models).get('sub18')).toEqual({
    ...models.get('sub18'),
    splCurve: [[30, 120]],
    hornDirectivity: horn,
    polarH: null,
    polarV: table,
  })
  expect(modelSnapshot('gone', own)).toBeNull()
})

test('definitions: any proper key is an ordinary one, and an incomplete model can still be heard and drawn', () => {
  const definitions = JSON.parse(
    '{"__proto__": {"spl": "120", "name": 5, "splCurve": [[30]], "hornDirectivity": {}}, "a b": {}, "": {}, "text": "x", "none": null}',
  )
  const made = modelsFrom(definitions, models)
  // The key with a space and the empty key are dropped, and so are the entries that are no
  // records.
  expect([...made.keys()]).toEqual(['__proto__'])
  expect(made.get('__proto__')).toMatchObject({ spl: 120, name: '5', kind: 'point', bwH: 90 })
  expect(made.get('__proto__')).toMatchObject({ splCurve: null, hornDirectivity: null })
  const measured = presetCatalogue()
  // A measured table is not inherited: a definition without one gets null, while a plain value
  // such as bwV still comes from the catalogue.
  measured.get('pt12')!.polarH = polarFromPoints([{ angleDeg: 0, splDb: 0 }])
  expect(modelsFrom({ pt12: { spl: 1 } }, measured).get('pt12')).toMatchObject({
    spl: 1,
    bwV: 40,
    polarH: null,
  })
})

test('a damaged horn or curve is dropped, so that the prediction stays a number', () => {
  const [low, high] = horn.coverageCurve
  // Each entry has one fault. Those in the curve are falling frequencies, a frequency of 0, a
  // missing angle, a null row and no list at all.
  const damaged = [
    { ...horn, fcV_mouth: 0 },
    { ...horn, coverageH: null },
    { ...horn, crossoverLow: 'x' },
    ...[[high, low], [{ ...low, freq: 0 }], [{ ...low, coverageV: undefined }], [null], null].map(
      coverageCurve => ({ ...horn, coverageCurve }),
    ),
  ]
  const modelWith = (definition: object) => modelsFrom({ pt12: definition }, models).get('pt12')!
  for (const hornDirectivity of damaged) expect(modelWith({ hornDirectivity }).hornDirectivity).toBeNull()
  // A crossover of 0 and an empty curve are valid, unlike a mouth value of 0.
  const intact = { ...horn, crossoverLow: 0, coverageCurve: [] }
  expect(modelWith({ hornDirectivity: intact }).hornDirectivity).toEqual(intact)
  // One point at 0 Hz discards the whole curve, the good point at 100 Hz included.
  expect(
    modelWith({
      splCurve: [
        [0, 90],
        [100, 95],
      ],
    }).splCurve,
  ).toBeNull()
})
