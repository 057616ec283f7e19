/*
 * Holds `PreparedPrediction` against `predict`, which computes the same levels without keeping
 * anything. Seeded scenes are edited in place and played again through one prediction, so that an
 * error in the kept sum or fields shows as a difference from the plain formula. Other tests
 * measure the cost of an edit: their mesh occlusion check blocks nothing and counts the paths that
 * are computed, which divided by the number of points gives cabinets. The catalogue is shared, so
 * a model edited in one test stays edited for the next.
 */
import { describe, expect, test } from 'vitest'
import type { EqFilter } from '../../../../core/signal/filter-response'
import type { ArraySpeaker, ArrayWall, SubGroup } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { parseCsvPolar } from '../loudspeakers/polar-csv'
import type { AcousticScene } from './acoustic-scene'
import { activeElements } from './elements'
import { bandFreqs, predict } from './prediction'
import { PreparedPrediction } from './prepared-prediction'

const models = presetCatalogue()
const pt15 = models.get('pt15')!
// Measured tables on both axes and a rear leak. The vertical table has a single frequency column,
// so the other frequencies have to be served from that one.
models.set('measured', {
  ...pt15,
  rearLeak: { at100Hz: 5 },
  polarH: parseCsvPolar('angle,100,1000,8000\n0,0,0,1\n45,-1,-5,-9\n90,-2,-12,-20\n180,-3,-20,-35'),
  polarV: parseCsvPolar('angle,500\n0,0\n30,-6\n60,-18'),
})
// A beam whose two coverages change with frequency, and a response curve that ends at 2 kHz
// although the tested bands go higher.
models.set('horn', {
  ...pt15,
  splCurve: [
    [100, 110],
    [2000, 131],
  ],
  hornDirectivity: {
    crossoverLow: 900,
    coverageH: 90,
    coverageV: 60,
    fcH_mouth: 1500,
    fcV_mouth: 3000,
    coverageCurve: [
      { freq: 1000, coverageH: 130, coverageV: 100 },
      { freq: 6000, coverageH: 70, coverageV: 40 },
    ],
    source: 'multiway-simulated-horn-geometry',
  },
})

/** Repeatable "random" numbers from `low` to `high`. */
function dice(seed: number) {
  let state = seed * 2654435761
  return (low: number, high: number) => {
    // `>>> 0` makes the state unsigned, so that state / 2^32 lies from 0 up to but not including
    // 1. A state of 2^31 gives 0 for the range −10 to 10.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return low + ((high - low) * state) / 2 ** 32
  }
}

function randomScene(seed: number): AcousticScene {
  // Each throw moves the same state on, so a throw added or reordered below changes the values
  // that come after it.
  const throwDice = dice(seed)
  const project = defaultProject('test', models)
  const keys = ['measured', 'horn', 'ff5', 'la8', 'sub18']
  // The lists of splays and gains are shorter than the five cabinets asked for, so cabinets
  // without an entry of their own occur too.
  const spk: ArraySpeaker[] = keys.map((model, i) =>
    newSpeaker(i + 10, model, model, {
      x: throwDice(-10, 10),
      y: throwDice(0, 9),
      z: throwDice(-5, 20),
      az: throwDice(-180, 180),
      tilt: throwDice(-90, 90),
      gain: throwDice(-20, 6),
      delay: throwDice(0, 300),
      pol: throwDice(0, 1) > 0.5,
      n: 5,
      splays: [throwDice(0, 10), 3],
      elementGainDb: [0, throwDice(-6, 0)],
    }),
  )
  const group: SubGroup = {
    ...newSpeaker(20, 'Sub Array 1', 'kx18', {
      x: 0,
      y: 0.4,
      z: 1,
      az: throwDice(-30, 30),
      rearLeakAt100Hz: 9,
    }),
    subgrid: { rows: 1, perRow: 3, spacingX: 1, spacingZ: 1 },
    elementX: [-1, 0, 1],
    elementZ: [1, 1, 0],
    elementDelayMs: [0, throwDice(0, 20)],
    elementPol: [false, true],
    elementFacingBack: [false, false, true],
  }
  const walls: ArrayWall[] = [1, 2].map(id => ({
    id,
    name: `Dinding ${id}`,
    ...{ x: throwDice(-8, 8), y: 3, z: throwDice(3, 30), w: 9, h: 6, d: 0.3, ry: throwDice(-90, 90) },
  }))
  const filter = (type: EqFilter['type'], freq: number): EqFilter[] => [
    { type, freq, gainDb: throwDice(-9, 9), q: 1, bypass: false },
  ]
  const [eq, crossover] = [filter('peaking', 800), filter('highpass', 300)]
  // The tests address speakers by their place in this list: 0 to 2 come from the default project,
  // 3 to 7 follow `keys`, and 8 is the subwoofer group.
  return {
    project: { ...project, spk: [...project.spk.slice(0, 3), ...spk, group], walls },
    models,
    // Each call returns a fresh copy of the EQ, so an unchanged EQ can't be recognised by its
    // reference. Speaker 12 gets 12 ms, normal polarity and the highpass; speaker 13 gets 13 ms,
    // inverted polarity and the peaking filter.
    dspProfile: id => ({
      delayMs: id,
      gainDb: -1,
      polarityInverted: id % 2 > 0,
      eq: structuredClone(id % 3 ? eq : crossover),
    }),
  }
}

function randomPoints(seed: number, count: number) {
  // The offset keeps the points from repeating the throws that placed the speakers of the same
  // seed.
  const throwDice = dice(seed + 1000)
  const along = (low: number, high: number) =>
    Float64Array.from({ length: count }, () => throwDice(low, high))
  return { x: along(-15, 15), y: along(0, 8), z: along(-8, 40) }
}

// A room is written as fields × 24 points × 17 frequencies × bytes: 16 for the two parts of a
// complex pressure, 8 for a power. An undefined room takes the default of 64 MiB.
test.each([
  [1, '1000', true, 'Z', undefined],
  [2, 'bb', true, 'A', undefined],
  [3, 'bb', false, 'C', undefined],
  [4, 'subbb', true, 'Z', undefined],
  // Room for the speakers, but not for each cabinet; then for the sum and one of them; then for a part of the sum.
  [5, 'subbb', true, 'Z', 20 * 24 * 17 * 16],
  [6, 'subbb', false, 'Z', 20 * 24 * 17 * 8],
  [7, 'subbb', true, 'Z', 2 * 24 * 17 * 16],
  [8, 'subbb', true, 'Z', 10 * 17 * 16],
] as const)(
  'scene %i gives the levels of the plain formula over %s, coherent: %s',
  (seed, band, coherent, weighting, room) => {
    const scene = randomScene(seed)
    const { spk, walls } = scene.project
    const points = randomPoints(seed, 24)
    const freqs = bandFreqs(band)
    const obstacles = {
      walls,
      // Depends on both the index and the point, so a cabinet checked under a wrong index, or for
      // a wrong point, gets a direct path that is 18 dB off.
      meshOcclusionCheck: (_: unknown, [x]: readonly number[], i: number) => i === 2 && x > 0,
    }
    const prediction = new PreparedPrediction({ points, freqs, coherent, weighting, obstacles, room })
    const levels = new Float64Array(24)

    const worstError = () => {
      const elements = activeElements(scene)
      prediction.play(elements)
      // Two chunks that meet at point 7 also test that `from` and `to` leave no gap and write to
      // the right places.
      prediction.levels(levels, 0, 7)
      prediction.levels(levels, 7)
      const errors = Array.from(levels, (level, i) => {
        const pt = [points.x[i], points.y[i], points.z[i]] as const
        return Math.abs(level - predict(pt, freqs, coherent, elements, obstacles, weighting))
      })
      // A NaN among the errors makes the maximum NaN, which fails the comparison too.
      return Math.max(...errors)
    }
    expect(worstError()).toBeLessThan(1e-9)
    // Every kind of edit, one upon the other, meets what was kept of the state before.
    const edits = [
      () => Object.assign(spk[0], { gain: 3, delay: 7, pol: true }),
      () => Object.assign(spk[1], { x: 2, az: 30, splays: [5] }),
      () => Object.assign(spk[2], { mute: true }),
      () => Object.assign(spk[3], { model: 'pt12' }),
      () => Object.assign(spk[8], { elementDelayMs: [3, 1, 4], elementX: [-1, 0.5, 1], elementMute: [true] }),
      () => Object.assign(spk[8].subgrid!, { groundReflection: false }),
      () => Object.assign(spk[2], { mute: false }),
      () =>
        models.set('la10', Object.assign(models.get('la10')!, { polarH: models.get('measured')?.polarH })),
      () => Object.assign(models.get('la10')!, { polarH: null }),
    ]
    // The edits build on each other and their order matters: the seventh sounds what the third
    // muted, and the last takes back the table that the one before it put into the model in place.
    for (const edit of edits) {
      edit()
      expect(worstError(), String(edit)).toBeLessThan(1e-9)
    }
  },
)

test('only cabinets that moved are heard anew', () => {
  const scene = randomScene(7)
  const { spk } = scene.project
  const points = randomPoints(7, 10)
  let paths = 0
  const meshOcclusionCheck = () => {
    paths++
    return false
  }
  const setup = { points, freqs: [100, 1000], coherent: true, obstacles: { meshOcclusionCheck } }
  const prediction = new PreparedPrediction(setup)
  const pathsAfter = (edit: () => unknown) => {
    edit()
    // Reset after the edit and before `play`, so that the count covers just the work this edit
    // causes.
    paths = 0
    prediction.play(activeElements(scene))
    prediction.levels(new Float64Array(10))
    return paths / 10
  }
  expect(pathsAfter(() => {})).toBe(activeElements(scene).length)
  // Gain, delay and polarity turn or scale a field that is already kept, so no path is computed
  // again.
  expect(
    pathsAfter(() => Object.assign(spk[0], { gain: -6, delay: 20, pol: true, elementGainDb: [1] })),
  ).toBe(0)
  expect(pathsAfter(() => Object.assign(spk[8], { elementDelayMs: [9, 9], elementPol: [true] }))).toBe(0)
  expect(pathsAfter(() => Object.assign(spk[0], { mute: true }))).toBe(0)
  // The field of a muted speaker stays kept, so its return costs no path either.
  expect(pathsAfter(() => Object.assign(spk[0], { mute: false }))).toBe(0)
  expect(pathsAfter(() => Object.assign(spk[8], { elementX: [-1, 0, 2] }))).toBe(1)
  // The later cabinets all move up in the list, but their keys are made of speaker id and element
  // index, so they are still recognised.
  expect(pathsAfter(() => spk.shift())).toBe(0)
  // After the shift this is the former second speaker, with its twelve cabinets.
  expect(pathsAfter(() => Object.assign(spk[0], { x: 1 }))).toBe(12)
})

describe.each([true, false])('with room for the sum and half a field, coherent: %s', coherent => {
  const COUNT = 12
  const points = randomPoints(11, COUNT)
  const freqs = bandFreqs('8000')

  function venue() {
    const scene = randomScene(11)
    const counted = { paths: 0 }
    const meshOcclusionCheck = () => ++counted.paths < 0
    // With five frequencies the coherent case gets 1.7 · 12 · 5 · 16 + 12 · 8 = 1728 bytes, while
    // one whole field takes 960: the sum fits, a complete field beside it doesn't.
    const room = 1.7 * COUNT * freqs.length * (coherent ? 16 : 8) + COUNT * 8
    const obstacles = { meshOcclusionCheck }
    const prediction = new PreparedPrediction({ points, freqs, coherent, obstacles, room, bySpeaker: true })
    const levels = new Float64Array(COUNT)
    // A `to` below `COUNT` leaves the later points as they were, like a map that is given up when
    // the next edit arrives. A `to` of 0 plays without computing any level.
    const map = (to = COUNT) => {
      counted.paths = 0
      prediction.play(activeElements(scene))
      for (let from = 0; from < to; from += 3) prediction.levels(levels, from, Math.min(to, from + 3))
      return counted.paths / COUNT
    }
    const expectPlainLevels = () => {
      map()
      for (const [i, level] of levels.entries()) {
        const pt = [points.x[i], points.y[i], points.z[i]] as const
        expect(level).toBeCloseTo(predict(pt, freqs, coherent, activeElements(scene)), 6)
      }
    }
    map()
    return { spk: scene.project.spk, map, expectPlainLevels }
  }

  test('an edit costs its own speaker, twice at most, although every EQ comes as a copy', () => {
    const { spk, map } = venue()
    const cabinetsAfter = (speaker: ArraySpeaker, edit: Partial<ArraySpeaker>) => {
      Object.assign(speaker, edit)
      return map()
    }
    expect(cabinetsAfter(spk[5], { gain: 2 })).toBe(1)
    expect(cabinetsAfter(spk[5], { gain: 3 })).toBeLessThan(1)
    // A move takes the twelve cabinets out at the old place and adds them at the new one. The next
    // move is cheaper, because part of the field is kept by then.
    expect(cabinetsAfter(spk[1], { x: 5 })).toBe(2 * 12)
    expect(cabinetsAfter(spk[1], { x: 6 })).toBeLessThan(2 * 12)
    expect(cabinetsAfter(spk[0], { mute: true })).toBe(12)
  })

  test('a hundred edits, some of them given up half-way, leave the levels of the plain formula', () => {
    const { spk, map, expectPlainLevels } = venue()
    const throwDice = dice(5)
    for (let i = 0; i < 100; i++) {
      const edits = [{ x: throwDice(-9, 9) }, { gain: throwDice(-40, 12) }, { delay: i }, { mute: i % 3 > 0 }]
      Object.assign(spk[Math.floor(throwDice(0, spk.length))], edits[i % 4])
      // Throws of 13 to 23 wrap round to 0 to 10, so 1 throw in 24 completes the map and points
      // can fall several edits behind.
      map(Math.floor(throwDice(0, 2 * COUNT)) % (COUNT + 1))
    }
    expectPlainLevels()
    // Of the subwoofers that are left at last, far less is heard at 8 kHz than the others' rounding errors.
    for (const speaker of spk)
      Object.assign(speaker, { mute: false, gain: /18/.test(speaker.model) ? -120 : 0 })
    // The loudest go first, so the quiet subwoofers remain in a sum that has lost nearly all its
    // energy. After the last one `predict` gives −Infinity, and the kept sum has to give exactly
    // that.
    for (const speaker of spk.toSorted((a, b) => b.gain - a.gain)) {
      speaker.mute = true
      expectPlainLevels()
    }
  })
})

test('speakers that share an id both sound', () => {
  const scene = randomScene(9)
  // Both cabinets ask for the same key; `play` appends a "+" to the second. The listener is
  // equally far from both, so a lost one would be plain to see in the level.
  scene.project.spk = [0, 1].map(x => newSpeaker(3, 'Titik', 'pt12', { x, y: 1, z: 0 }))
  const elements = activeElements(scene)
  const points = { x: Float64Array.of(0.5), y: Float64Array.of(1), z: Float64Array.of(9) }
  const prediction = new PreparedPrediction({ points, freqs: [500], coherent: true })
  const level = new Float64Array(1)
  prediction.play(elements)
  prediction.levels(level)
  expect(level[0]).toBeCloseTo(predict([0.5, 1, 9], [500], true, elements), 9)
})

test('the spectrum at a point is the power at each frequency', () => {
  const scene = randomScene(8)
  const points = randomPoints(8, 3)
  const freqs = [63, 630, 6300]
  const elements = activeElements(scene)
  const prediction = new PreparedPrediction({ points, freqs, coherent: true, weighting: 'A' })
  prediction.play(elements)
  const pt = [points.x[2], points.y[2], points.z[2]] as const
  // `spectrum` needs `play` but no call of `levels`. It leaves out the A weighting of the setup,
  // so `predict` is called here with its default weighting.
  for (const [i, power] of prediction.spectrum(2).entries()) {
    expect(10 * Math.log10(power)).toBeCloseTo(predict(pt, [freqs[i]], true, elements), 9)
  }
})
