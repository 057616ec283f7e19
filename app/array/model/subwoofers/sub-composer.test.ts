import { expect, test } from 'vitest'
import type { ArraySpeaker, SubGroup, Subgrid } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { elementsOf } from '../prediction/elements'
import { predict } from '../prediction/prediction'
import { subComposerAuto } from './sub-composer'
import { cardioidFreqs, listeningPoints } from './sub-listening'
import { subCenterReferenceIndices } from './sub-search'
import { facesBack, identifySubSpeakers } from './sub-speakers'
import { regenerateSubgrid } from './subgrid-layout'

const models = presetCatalogue()

/** Kx18 cabinets, 1.2 m apart. `back` says which rows face the stage. */
function group(rows: number, perRow: number, back: boolean[] = [], grid: Partial<Subgrid> = {}): SubGroup {
  const subgrid = { rows, perRow, spacingX: 1.2, spacingZ: 1.2, ...grid }
  const sub: SubGroup = { ...newSpeaker(1, 'G', 'kx18', { x: 0, y: 0.3, z: 0.5 }), subgrid }
  regenerateSubgrid(sub, models)
  sub.elementFacingBack = sub.elementX!.map((_, i) => Boolean(back[Math.floor(i / perRow)]))
  return sub
}

const sub = (x: number, z: number) => newSpeaker(1, `${x}/${z}`, 'sub18', { x, y: 0.3, z })
const top = (z: number) => newSpeaker(9, 'Top', 'pt12', { x: 0, y: 0.3, z })

/** The example venue with other speakers. */
function venue(...spk: ArraySpeaker[]) {
  const project = { ...defaultProject('test', models), spk }
  return { project, models, subs: identifySubSpeakers(project, models) }
}

interface Rules {
  references: number[]
  /** As the search takes them: a back cabinet after the front one of its column. */
  order: number[]
  /** Back cabinets and the front ones that they follow. */
  partners?: Record<number, number>
  limitMs: number
  arc?: number[]
}

/** The search for a cardioid with every candidate set on its cabinet and predicted anew. */
function plainSearch({ project, subs }: ReturnType<typeof venue>, rules: Rules) {
  const { references, order, partners = {}, limitMs, arc = subs.map(() => 0) } = rules
  const [front, ...behind] = listeningPoints(subs, project)
  const freqs = cardioidFreqs([32, 110], null)
  const levels = (overlay: number[]) => {
    for (const [i, sub] of subs.entries()) sub.delay += overlay[i]
    const elements = project.spk
      .filter(({ model }) => model !== 'pt12')
      .flatMap(speaker => elementsOf(speaker, { project, models }))
    for (const [i, sub] of subs.entries()) sub.delay -= overlay[i]
    const at = (point: typeof front) => predict(point, freqs, true, elements)
    return { front: at(front), behind: Math.max(...behind.map(at)) }
  }
  const before = levels(subs.map(() => 0)).front
  const score = () => {
    const { front, behind } = levels(arc)
    return front < before - 12 ? -1e6 - (before - 12 - front) : -behind - 0.01 * Math.max(0, before - front)
  }
  const set = (i: number, delay: number, pol: boolean) => Object.assign(subs[i], { delay, pol })
  const states = () => subs.map(({ delay, pol }) => ({ delay, pol }))
  const seeds = [states(), subs.map(sub => ({ delay: facesBack(sub) ? 760 / 343 : 0, pol: facesBack(sub) }))]

  const runs = seeds.map(seed => {
    for (const [i, { delay, pol }] of seed.entries()) set(i, delay, pol)
    for (const i of references) set(i, 0, false)
    const near = { alone: { delay: 0, pol: false }, pair: { delay: 0, pol: false } }
    for (let pass = 0, before = ''; pass < 3 && before !== JSON.stringify(states()); pass++) {
      before = JSON.stringify(states())
      for (const i of order) {
        const start = subs[partners[i]]?.delay ?? 0
        const neighbour = i in partners ? near.pair : near.alone
        let best = { value: Number.NEGATIVE_INFINITY, delay: 0, pol: false }
        for (const pol of [false, true]) {
          for (let delay = 0; delay <= limitMs; delay += 0.5) {
            set(i, start + delay, pol)
            const unlike = 0.4 * Math.abs(delay - neighbour.delay) + (pol === neighbour.pol ? 0 : 0.01)
            const value = score() - unlike
            if (value > best.value) best = { value, delay, pol }
          }
        }
        set(i, start + best.delay, best.pol)
        Object.assign(neighbour, { delay: best.delay, pol: best.pol })
      }
    }
    return { score: score(), states: states() }
  })
  return runs[1].score > runs[0].score ? runs[1].states : runs[0].states
}

const turnedRow = () => group(2, 3, [false, true], { spacingZ: 0.76 })
const pairs = { references: [1], order: [0, 3, 2, 5, 4], partners: { 3: 0, 4: 1, 5: 2 }, limitMs: 5 }

const inArc = { ...pairs, arc: [1.449, 0, 1.449, 1.449, 0, 1.449] }

test.each<[string, () => ArraySpeaker[], { goal: string; anchor?: string }, Rules]>([
  ['a row that faces back', () => [turnedRow()], { goal: 'cardioid' }, pairs],
  ['the same in an arc', () => [turnedRow()], { goal: 'cardioidArc' }, inArc],
  [
    'rows that all face the audience',
    () => [group(2, 2)],
    { goal: 'cardioid' },
    { references: [0, 1], order: [2, 3], limitMs: 4 },
  ],
  [
    'single boxes against a TOP speaker',
    () => [sub(-1, 0), sub(1, 0), sub(0, -1), top(3)],
    { goal: 'cardioid', anchor: 'top' },
    { references: [], order: [0, 1, 2], limitMs: 20 },
  ],
])('the search of %s finds what predicting every candidate finds', (_, build, options, rules) => {
  const [plain, quick] = [venue(...build()), venue(...build())]
  const expected = plainSearch(plain, rules)
  expect(subComposerAuto(quick.subs, quick, options).searchLimitMs).toBe(rules.limitMs)
  const { arc } = rules
  expect(quick.subs.map(({ delay, pol }) => [delay, pol])).toEqual(
    expected.map(({ delay, pol }, i) => [arc ? expect.closeTo(delay + arc[i], 3) : delay, pol]),
  )
})

test.each([
  ['four in a line', [sub(-1.8, 0), sub(-0.6, 0), sub(0.6, 0), sub(1.8, 0)], [1, 2]],
  ['five in a line', [sub(2, 0), sub(1, 0), sub(0, 0), sub(-1, 0), sub(-2, 0)], [2]],
  ['two side by side: one is left to search', [sub(-1, 0), sub(1, 0)], [0]],
  ['one behind the other: the front one', [sub(0, 0), sub(0, 2), sub(0, 1)], [1]],
  ['two rows, the front one turned to the stage', [group(2, 3, [true, false])], [4]],
  ['all turned to the stage', [group(1, 3, [true])], [1]],
])('the reference of %s', (_, spk, expected) => {
  expect(subCenterReferenceIndices(venue(...spk).subs)).toEqual(expected)
})

test.each([
  ['arcdelay', [sub(-1.8, 0), sub(-0.6, 0), sub(0.6, 0), sub(1.8, 0)], [1.965, 0, 0, 1.965]],
  ['arcdelay', [sub(-1, 0), sub(1, 0)], [0, 0]],
  ['arcdelay', [sub(3, 0), sub(3, 1)], [0, 0]],
  ['endfire', [sub(0, 6), sub(0, 5)], [2.915, 0]],
  ['endfire', [sub(0, 1), sub(1, 1.005)], [0, 0]],
  // The rear cabinet faces back: its front stands a whole depth of 0.76 m further behind.
  ['endfire', [group(2, 1, [false, true], { spacingZ: 0.76 })], [4.431, 0]],
])('%s gives its delays and normal polarity', (goal, spk, delays) => {
  const { subs, ...scene } = venue(...spk)
  for (const sub of subs) Object.assign(sub, { delay: 9, pol: true })
  expect(subComposerAuto(subs, scene, { goal })).toMatchObject({ searchLimitMs: null, hitSearchLimit: false })
  expect(subs.map(({ delay }) => Number(delay.toFixed(3)))).toEqual(delays)
  expect(subs.some(({ pol }) => pol)).toBe(false)
})

test('a refusal says why and changes nothing', () => {
  const flat = 'Cardioid belum bisa dihitung: baris depan dan belakang belum cukup terpisah.'
  const unturned = 'Cardioid belum bisa dihitung: belum ada kabinet yang menghadap ke belakang.'
  for (const [spk, options, message] of [
    [
      [sub(0, 0)],
      {},
      'Butuh minimal 2 speaker sub (passband ≤150Hz) untuk Sub Designer sub-ke-sub — ketemu 1.',
    ],
    [[], { anchor: 'top' }, 'Butuh minimal 1 speaker sub (passband ≤150Hz) untuk anchor ke top — ketemu 0.'],
    [[sub(0, 0)], { anchor: 'top' }, 'Anchor "top" dipilih tapi tidak ada speaker TOP'],
    [[group(1, 3)], { goal: 'cardioid' }, flat],
    [[group(3, 1, [], { layout: 'stack' })], { goal: 'cardioidArc' }, unturned],
  ] as const) {
    const { subs, ...scene } = venue(...spk)
    for (const sub of subs) sub.delay = 3
    const before = structuredClone(scene.project)
    expect(() => subComposerAuto(subs, scene, options)).toThrow(message)
    expect(scene.project).toEqual(before)
  }
})

test('the result tells what was searched, and warns', () => {
  const run = (spk: ArraySpeaker[], options: object) => {
    const { subs, ...scene } = venue(...spk)
    return subComposerAuto(subs, scene, options)
  }
  expect(run([group(2, 2)], { goal: 'cardioid', tuneHz: 50 })).toMatchObject({
    optimizationRangeHz: [49.5, 50.5],
    tunedAtHz: 50,
    spacingWarning: null,
    topRef: null,
  })
  expect(run([group(2, 2)], { goal: 'cardioid', tuneHz: 20 }).spacingWarning).toBe(
    'Tuning 20 Hz di luar passband bersama sub terpilih (32-110 Hz) — hasil tetap dihitung, tapi cek crossover/model sub.',
  )
  expect(run([group(2, 2)], { goal: 'x', tuneHz: 20 })).toMatchObject({ goal: 'maxout', tunedAtHz: null })
  expect(run([sub(0, 0), top(10)], { anchor: 'top' })).toMatchObject({ searchLimitMs: 35, topRef: ['Top'] })
  expect(run([sub(0, 0), top(30)], { anchor: 'top' }).searchLimitMs).toBe(60)
  const mistyped = { spacingX: 99999, spacingZ: 99999 }
  for (const goal of ['maxout', 'cardioid', 'cardioidArc']) {
    expect(run([group(2, 12, [], mistyped)], { goal }).searchLimitMs).toBe(1000)
  }
  expect(run([group(2, 1, [], { spacingZ: 0.5 })], { goal: 'endfire' }).spacingWarning).toBeNull()
  expect(run([group(2, 1)], { goal: 'endfire' }).spacingWarning).toBe(
    'Jarak antar kabinet (1.20 m) hanya valid untuk rejection belakang sampai sekitar 71 Hz (¼ panjang gelombang) — ' +
      'di atas itu, sampai batas passband sub (110 Hz), rejection bisa BERBALIK jadi penguatan di beberapa frekuensi. ' +
      'Perkecil jarak antar box, atau batasi crossover sub di bawah 71 Hz.',
  )
})

test('silent cabinets end at 0 ms, and a stale common delay is forgotten', () => {
  const muted = turnedRow()
  Object.assign(muted, {
    elementMute: Array(6).fill(true),
    elementDelayMs: Array(6).fill(7),
    groupDelayOffsetMs: 7,
  })
  const { subs, ...scene } = venue(muted)
  const result = subComposerAuto(subs, scene, { goal: 'cardioid' })
  expect(result.frontDbAfter).toBe(Number.NEGATIVE_INFINITY)
  expect(result.subs.map(({ name }) => name).sort()).toEqual(['G #1', 'G #2', 'G #3', 'G #4', 'G #5', 'G #6'])
  expect([muted.elementDelayMs, muted.elementPol]).toEqual([Array(6).fill(0), Array(6).fill(false)])
  expect(muted).not.toHaveProperty('groupDelayOffsetMs')
})
