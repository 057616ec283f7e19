/*
 * Runs the subwoofer delay design on small rigs and measures the outcome with the same prediction
 * that the program uses. Helpers build groups, single boxes and TOP speakers, and a venue turns
 * them into a project with its list of subwoofers. The design writes delays and polarity into
 * those cabinets, so levels and arrivals are read from the same objects afterwards, and two
 * designs can be compared only on two separate rigs. The fixed listening points follow from an
 * audience between 3 m and 40 m: its middle is (3 + 40) / 2 = 21.5 m, with ears at 1.2 m.
 */
import { describe, expect, test } from 'vitest'
import { mean } from '../../../../core/numbers'
import type { ArraySpeaker, SubGroup, Subgrid } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { earliestArrivalAt, elementsOf } from '../prediction/elements'
import { predict } from '../prediction/prediction'
import type { Vector } from '../vectors'
import { subComposerAuto } from './sub-composer'
import { computeArcDelay90 } from './sub-delay-laws'
import { cardioidFreqs, listeningPoints } from './sub-listening'
import { subCenterReferenceIndices } from './sub-search'
import { SubSound } from './sub-sound'
import { acousticDepth, elementsOfSubs, identifySubSpeakers } from './sub-speakers'
import { regenerateSubgrid } from './subgrid-layout'

const models = presetCatalogue()

/** Kx18 cabinets, 1.2 m apart. `back` says which rows face the stage. */
function group(rows: number, perRow: number, back: boolean[] = [], grid: Partial<Subgrid> = {}): SubGroup {
  // The grid argument is spread last, so a test can override the spacing or add a layout.
  const subgrid = { rows, perRow, spacingX: 1.2, spacingZ: 1.2, ...grid }
  const sub: SubGroup = { ...newSpeaker(1, 'G', 'kx18', { x: 0, y: 0.3, z: 0.5 }), subgrid }
  // The layout has to come first, because it fills elementX, whose length gives the number of
  // cabinets. Rows that `back` doesn't mention read undefined and so face the audience.
  regenerateSubgrid(sub, models)
  sub.elementFacingBack = sub.elementX!.map((_, i) => Boolean(back[Math.floor(i / perRow)]))
  return sub
}

/** One row on the left and one on the right, 20 m apart. */
const sides = (perRow: number, spacingX: number) =>
  [-10, 10].map((x, i) => {
    // The cabinets were laid out around x = 0, so moving the anchor alone would leave them there;
    // the layout has to run again.
    const row = Object.assign(group(1, perRow, [], { spacingX }), { id: i + 1, x })
    regenerateSubgrid(row, models)
    return row
  })

const sub = (x: number, z: number) => newSpeaker(1, `${x}/${z}`, 'sub18', { x, y: 0.3, z })
const top = (z: number) => newSpeaker(9, 'Top', 'pt12', { x: 0, y: 0.3, z })

/** The example venue with other speakers, on a flat floor. */
function venue(...spk: ArraySpeaker[]) {
  // The speakers keep their identity in the new project, so a test may go on changing a TOP
  // speaker that it passed in. Without rake, one ear height holds for all depths.
  const project = { ...defaultProject('test', models), spk }
  project.aud.rake = 0
  return { project, models, subs: identifySubSpeakers(project, models) }
}

/** What `subs` alone bring to a point, dB, over the frequencies of a cardioid. */
function levelAt(point: Vector, { project, subs }: ReturnType<typeof venue>, tuneHz: number | null = null) {
  // Each subwoofer has its own list of elements; flattened, they sum as one source, without the
  // TOP speakers. A tuning frequency narrows the band to a little around it.
  const elements = elementsOfSubs(subs, { project, models }).flat()
  return predict(point, cardioidFreqs([32, 110], tuneHz), true, elements)
}

/** The gradient as textbooks have it: the rear row inverted, and later by the way between the faces that radiate. */
function setTextbook({ subs }: ReturnType<typeof venue>, arc: readonly number[]) {
  // Depths are those of the radiating faces, not of the cabinet centres. A turned rear row 1.2 m
  // behind, with cabinets 0.76 m deep, has its faces 1.96 m back and gets 1.96 / 343 × 1000 = 5.71
  // ms. The 0.1 m tolerance keeps small unevenness in the front row from inverting a cabinet.
  const depths = subs.map(acousticDepth)
  const front = Math.max(...depths)
  for (const [i, sub] of subs.entries()) {
    sub.delay = ((front - depths[i]) / 343) * 1000 + arc[i]
    sub.pol = depths[i] < front - 0.1
  }
}

describe.each([
  ['cardioid', true],
  ['cardioid', false],
  ['cardioidArc', true],
  ['cardioidArc', false],
])('%s, rear row turned to the stage: %s', (goal, isTurned) => {
  test.each([2, 3, 4, 5, 6, 7, 8])(
    'two rows of %i reject what comes from behind and keep the seats',
    perRow => {
      for (const spacingZ of [0.6, 0.9, 1.2, 1.6, 2]) {
        for (const anchor of ['firstSub', 'top']) {
          // A function rather than a value, because the design and the textbook setting each write
          // into their own cabinets.
          const rig = () => venue(group(2, perRow, [false, isTurned], { spacingZ }), top(0))
          const [designed, textbook] = [rig(), rig()]
          // The arc is worked out for both goals and zeroed for the plain cardioid, so that there
          // is one share for each subwoofer either way.
          setTextbook(
            textbook,
            computeArcDelay90(textbook.subs, 90).map(delay => (goal === 'cardioidArc' ? delay : 0)),
          )
          const result = subComposerAuto(designed.subs, designed, { goal, anchor })

          const name = `${spacingZ} m, ${anchor}`
          const [seats, known] = [designed, textbook].map(rig =>
            [-10, 0, 10].map(x => levelAt([x, 1.2, 21.5], rig)),
          )
          // The mirror image of the middle seat: as far behind the average depth of the cabinets
          // as the seat is in front of it. With an average of -0.1 m that is -21.7 m.
          const behind = levelAt([0, 1.2, 2 * mean(designed.subs.map(({ z }) => z)) - 21.5], designed)
          expect(seats[1] - behind, name).toBeGreaterThan(10)
          // The rig is symmetrical about x = 0, so a difference between left and right would mean
          // that the design favours one side.
          expect(seats[0], name).toBeCloseTo(seats[2], 3)
          // The design may give up a little level for its rejection, but less than 4 dB against
          // the textbook at each of the three seats.
          for (const [i, level] of seats.entries()) expect(level, name).toBeGreaterThan(known[i] - 4)
          // The figures in the result must be those that the prediction gives for the finished
          // rig, not estimates left over from the search.
          expect(result.frontDbAfter, name).toBeCloseTo(seats[1], 6)
          expect(result.rearDbAfter, name).toBeCloseTo(behind, 6)
        }
      }
    },
  )
})

test.each([4, 5, 6])('a cardioid of %i rows is nearly as loud as they can be, at every frequency', rows => {
  for (const perRow of [1, 4]) {
    const [cardioid, loudest] = ['cardioid', 'maxout'].map(goal => {
      const rig = venue(group(rows, perRow))
      subComposerAuto(rig.subs, rig, { goal })
      return rig
    })
    const seat: Vector = [0, 1.2, 21.5]
    // Checked one frequency at a time, since a level over the whole band could hide a deep notch
    // at one of them.
    for (const hz of [40, 63, 100]) {
      expect(levelAt(seat, cardioid, hz), `${perRow}, ${hz} Hz`).toBeGreaterThan(
        levelAt(seat, loudest, hz) - 5,
      )
    }
    const behind = levelAt([0, 1.2, 2 * mean(cardioid.subs.map(({ z }) => z)) - 21.5], cardioid)
    // Nearness to the loudest pattern proves nothing by itself: the rear must be quiet as well, or
    // an ordinary pattern would pass.
    expect(levelAt(seat, cardioid) - behind).toBeGreaterThan(15)
  }
})

test('subwoofers at a delay tower play to the seats beyond it, in time with those at the stage', () => {
  // At 24 m this TOP speaker has 21 m of seats before it and 16 m beyond, which makes it a delay
  // tower. Its 72 ms roughly match the 70 ms that sound needs for 24 m.
  const delayed = () => Object.assign(top(24), { delay: 72 })
  for (const goal of ['maxout', 'cardioid', 'cardioidArc', 'arcdelay', 'endfire']) {
    for (const anchor of ['firstSub', 'top']) {
      const { subs, ...scene } = venue(group(2, 4, [false, true]), sub(0, 24), top(0), delayed())
      subComposerAuto(subs, scene, { goal, anchor })
      // The first eight are the group at the stage, the ninth is the box at the tower. The latter
      // is a single object, hence the wrapping and flattening. Both are heard at 32 m, the middle
      // of the seats beyond the tower: (24 + 40) / 2.
      const [stage, tower] = [subs.slice(0, 8), subs[8]].map(subs =>
        earliestArrivalAt(elementsOfSubs([subs].flat(), scene).flat(), [0, 1.2, 32]),
      )
      expect(Math.abs(tower!.arrivalMs - stage!.arrivalMs), `${goal} ${anchor}`).toBeLessThan(3)
    }
  }
  // Its rows may stand farther apart than those at the stage.
  const deeper = venue(sub(0, 0), sub(0, -0.6), sub(0, 24), sub(0, 22), delayed())
  expect(subComposerAuto(deeper.subs, deeper, { goal: 'cardioid' }).hitSearchLimit).toBe(false)
  const [, , front, rear] = deeper.subs
  // The rear box is 2 m behind the front one, and 2 / 343 × 1000 = 5.831 ms. A spacing taken from
  // the stage pair would give only 0.6 m of travel.
  expect([rear.pol, rear.delay - front.delay]).toEqual([true, expect.closeTo(5.831, 3)])
  // The middle of the whole audience lies among these cabinets.
  const amidst = venue(Object.assign(group(2, 6), { z: 21.5 }))
  // The new depth reaches the cabinets only through a new layout.
  regenerateSubgrid(amidst.project.spk[0] as SubGroup, models)
  const before = levelAt([0, 1.2, 35], amidst)
  subComposerAuto(amidst.subs, amidst, { goal: 'maxout' })
  // Measured at 35 m, in front of all cabinets, since a gain at 21.5 m would say little: some of
  // them play away from that point.
  expect(levelAt([0, 1.2, 35], amidst)).toBeGreaterThan(before)
})

test('subwoofers all along the side walls reach the middle together', () => {
  // Steps of 2.9 m stay under the 3 m that join neighbours, so each wall is one long pattern from
  // 0 to 37.7 m, while the two walls, 8 m apart, are separate ones.
  const places = Array.from({ length: 14 }, (_, i) => 2.9 * i)
  const { subs, ...scene } = venue(...[-4, 4].flatMap(x => places.map(z => sub(x, z))))
  subComposerAuto(subs, scene, { goal: 'maxout' })
  // One arrival for each box. Sound takes about 11.7 ms for the 4 m from the wall, which is why
  // the limit below is 12 ms and not close to zero.
  const arrivals = elementsOfSubs(subs, scene).map(
    elements => earliestArrivalAt(elements, [0, 1.2, 21.5])!.arrivalMs,
  )
  // Those beside it are 4 m away whatever the delay of their row.
  expect(Math.max(...arrivals) - Math.min(...arrivals)).toBeLessThan(12)
})

test('a design that is better already stays, and a second run changes nothing', () => {
  for (const goal of ['maxout', 'cardioid', 'cardioidArc', 'arcdelay', 'endfire']) {
    for (const anchor of ['firstSub', 'top']) {
      const { subs, ...scene } = venue(group(2, 4, [false, true]), top(-5))
      expect(subComposerAuto(subs, scene, { goal, anchor }).hasChanged).toBe(true)
      // Six decimals are enough to catch a drift from run to run without tripping over rounding in
      // the last digits.
      const delays = subs.map(({ delay }) => delay.toFixed(6))
      expect(subComposerAuto(subs, scene, { goal, anchor }).hasChanged, `${goal} ${anchor}`).toBe(false)
      expect(subs.map(({ delay }) => delay.toFixed(6))).toEqual(delays)
    }
  }
  // From any start the most level toward the audience is no less than before, and close to what is possible.
  for (const seed of [1, 2, 3, 5, 7]) {
    const { subs, ...scene } = venue(group(2, 4))
    // Scattered but repeatable starts: seed 1 gives delays of 0, 1, 2, 3, 0, 1, 2, 3 ms and
    // inverts nothing, seed 2 inverts every second cabinet, and seed 7 only the second one.
    for (const [i, sub] of subs.entries()) Object.assign(sub, { delay: (i * seed) % 4, pol: i % seed === 1 })
    const { frontDbBefore, frontDbAfter } = subComposerAuto(subs, scene, { goal: 'maxout' })
    expect(frontDbAfter).toBeGreaterThanOrEqual(frontDbBefore)
    // With no decimals, closeness means within 0.5 dB, so different starts may end in slightly
    // different designs.
    expect(frontDbAfter).toBeCloseTo(133.4, 0)
  }
})

test('matched to a TOP speaker, the subwoofers arrive with it whatever their pattern', () => {
  const listener: Vector = [0, 1.2, 21.5]
  for (const goal of ['maxout', 'cardioid', 'cardioidArc', 'arcdelay', 'endfire']) {
    // The other TOP speaker is a decoy: from 14 m it is heard after about 22 ms, long before the
    // mains with 22.5 m of travel and 12 ms of delay, but it is 9 dB down. The subwoofers must
    // follow the mains.
    const mains = Object.assign(top(-1), { delay: 12 })
    const { subs, ...scene } = venue(group(2, 4, [false, true]), mains, Object.assign(top(14), { gain: -9 }))
    const arrivals = () =>
      [elementsOf(mains, scene), elementsOfSubs(subs, scene).flat()].map(
        elements => earliestArrivalAt(elements, listener)!.arrivalMs,
      )
    const { earlyTop, subs: settings } = subComposerAuto(subs, scene, { goal, anchor: 'top' })
    const [ofTop, ofSubs] = arrivals()
    expect(ofSubs, goal).toBeCloseTo(ofTop, 6)
    expect(earlyTop).toBeNull()
    // Both lists are sorted, since the result need not name the cabinets in the order of the
    // project.
    expect(settings.map(({ delayMs }) => delayMs).sort()).toEqual(subs.map(({ delay }) => delay).sort())

    // Undelayed and 5 m downstage, the mains now arrive before subwoofers that have no delay at
    // all. A negative delay is impossible, so the earliest cabinet stays at 0 ms and the remainder
    // is reported as the delay that the TOP speaker lacks.
    Object.assign(mains, { delay: 0, z: 5 })
    const late = subComposerAuto(subs, scene, { goal, anchor: 'top' })
    const [sooner, later] = arrivals()
    expect(late.earlyTop, goal).toEqual({ name: 'Top', byMs: expect.closeTo(later - sooner, 6) })
    expect(Math.min(...subs.map(({ delay }) => delay))).toBe(0)
  }
})

test('the loudest pattern on the left and on the right plays with the TOP speaker', () => {
  const { subs, ...scene } = venue(...sides(5, 1.5), top(0))
  subComposerAuto(subs, scene, { goal: 'maxout', anchor: 'top' })
  // The delays may differ within a row, but an inverted cabinet would work against the TOP
  // speaker, so polarity has to stay normal throughout.
  expect(subs.map(({ pol }) => pol)).toEqual(Array(10).fill(false))
  expect(new Set(subs.map(({ delay }) => delay)).size).toBeGreaterThan(1)
})

test('a hung subwoofer and one on the floor arrive together, and with the TOP speaker, whatever was inverted before', () => {
  const { subs, ...scene } = venue(Object.assign(sub(0, 0), { y: 8 }), sub(0, 0), top(0))
  // Shortens the audience to 3 to 18 m, so its middle is 10.5 m. There the hung box has about 2 m
  // more to travel, 5.7 ms, which is the delay that the standing one starts with below: the pair
  // begins in time, and only the polarity varies.
  scene.project.aud.z1 = 18
  for (const anchor of ['firstSub', 'top']) {
    for (const inverted of [[], [0], [0, 1]]) {
      // Arriving together they are louder than the search makes them, but against the TOP speaker.
      for (const [i, sub] of subs.entries()) Object.assign(sub, { delay: 5.7 * i, pol: inverted.includes(i) })
      subComposerAuto(subs, scene, { goal: 'maxout', anchor })
      const name = `${anchor}, ${inverted.length} inverted`
      const [hung, standing] = elementsOfSubs(subs, scene).map(
        elements => earliestArrivalAt(elements, [0, 1.2, 10.5])!.arrivalMs,
      )
      // One decimal means within 0.05 ms.
      expect(hung, name).toBeCloseTo(standing, 1)
      expect(
        subs.map(({ pol }) => pol),
        name,
      ).toEqual([false, false])
    }
  }
})

test('by themselves the left and the right keep equal delays where the middle would win what the sides lose', () => {
  const { subs, ...scene } = venue(...sides(5, 1.5))
  subComposerAuto(subs, scene, { goal: 'maxout' })
  // The same two rows get differing delays when a TOP speaker is the anchor; without one, a single
  // value must remain for all ten.
  expect(new Set(subs.map(({ delay }) => delay)).size).toBe(1)
})

test('a search hears what the prediction says, however it turns the phases', () => {
  const rig = venue(group(2, 3, [false, true]), sub(3, 1))
  const { subs } = rig
  const points = listeningPoints(subs, rig)
  const sound = new SubSound(subs, rig, points, cardioidFreqs([32, 110], null))
  // Seven cabinets in an irregular state, with delays 0, 2, 4, 1, 3, 0, 2 ms and the first, fourth
  // and seventh inverted, so that an error in phase or sign can't cancel out by symmetry.
  const states = subs.map((_, i) => ({ delay: (7 * i) % 5, pol: i % 3 === 0 }))
  for (const [targets, delay, pol] of [
    [[0, 2], 3.3, true],
    [[5], 0, false],
  ] as const) {
    // A trial takes a delay and returns two sets of levels, first with normal and then with
    // inverted polarity of the targets.
    const levels = sound.trying(states, targets)(delay)[pol ? 1 : 0]
    // Puts the tried state into the real cabinets, targets and bystanders alike, so that the
    // ordinary prediction can be asked for the same thing.
    for (const [i, sub] of subs.entries()) {
      Object.assign(sub, (targets as readonly number[]).includes(i) ? { delay, pol } : states[i])
    }
    const at = (places: readonly Vector[]) => places.map(place => levelAt(place, rig))
    // Averages power, not decibels: 90 dB and 80 dB give 87.4 dB, where a plain mean would say 85.
    const energyMean = (levels: number[]) => 10 * Math.log10(mean(levels.map(level => 10 ** (level / 10))))
    const [behind, stage] = [at(points.behind), at(points.stage)]
    expect(levels.seats.map(level => level.toFixed(6))).toEqual(
      at(points.seats).map(level => level.toFixed(6)),
    )
    expect(levels.front).toBe(levels.seats[0])
    expect(levels.rear).toBeCloseTo(behind[0], 6)
    expect(levels.behind).toBeCloseTo(energyMean(behind), 6)
    // The stage has two figures: the loudest of its points and the energy mean across them.
    // Swapping them would go unnoticed only if all points were equally loud.
    expect(levels.stage).toBeCloseTo(Math.max(...stage), 6)
    expect(levels.acrossStage).toBeCloseTo(energyMean(stage), 6)
  }
})

// Expected values are positions in the list. An even row has two central cabinets, and a lone pair
// keeps just one, or nothing would be left to vary. In the case of two rows, 4 is the middle of
// the rear row: cabinets turned to the stage are passed over unless all of them are.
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

// The first case by hand: a 90° arc through the outer boxes at 1.8 m has a radius of 1.8 / sin 45°
// = 2.546 m. It falls back 0.746 m at 1.8 m and 0.072 m at 0.6 m, and the difference of 0.674 m
// takes 1.965 ms. The two separate sides get the same numbers because each row bends around its
// own middle.
test.each([
  ['arcdelay', [sub(-1.8, 0), sub(-0.6, 0), sub(0.6, 0), sub(1.8, 0)], [1.965, 0, 0, 1.965]],
  ['arcdelay', [sub(-1, 0), sub(1, 0)], [0, 0]],
  ['arcdelay', [sub(3, 0), sub(3, 1)], [0, 0]],
  ['arcdelay', sides(4, 1.2), [1.965, 0, 0, 1.965, 1.965, 0, 0, 1.965]],
  ['endfire', [sub(0, 6), sub(0, 5)], [2.915, 0]],
  // The rear cabinet faces back: its front stands a whole depth of 0.76 m further behind.
  ['endfire', [group(2, 1, [false, true], { spacingZ: 0.76 })], [4.431, 0]],
])('%s gives its delays and normal polarity', (goal, spk, delays) => {
  const { subs, ...scene } = venue(...spk)
  // A fixed law replaces what was set before, so neither the 9 ms nor the inversion may survive.
  for (const sub of subs) Object.assign(sub, { delay: 9, pol: true })
  expect(subComposerAuto(subs, scene, { goal })).toMatchObject({ searchLimitMs: null, hitSearchLimit: false })
  expect(subs.map(({ delay }) => Number(delay.toFixed(3)))).toEqual(delays)
  expect(subs.some(({ pol }) => pol)).toBe(false)
})

test('a refusal says why and changes nothing', () => {
  const flat = 'Cardioid belum bisa dihitung: baris depan dan belakang belum cukup terpisah.'
  const unturned = 'Cardioid belum bisa dihitung: belum ada kabinet yang menghadap ke belakang.'
  // A text given to toThrow needs to be only a part of the message, so some cases state just its
  // beginning. The last case is a matter of tolerance: 5 mm of depth still counts as one row.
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
    // Faces 2.76 m apart are half a wave apart at 62 Hz: what cancels behind cancels in front too.
    [
      [group(2, 2, [false, true], { spacingZ: 2 })],
      { goal: 'cardioid', tuneHz: 62 },
      'Cardioid tidak tercapai',
    ],
    // Too far apart for one pattern: the next alignment would let them cancel in the audience.
    [[sub(-6, 0), sub(6, 0), sub(-1, 1), sub(1, 1)], { goal: 'cardioid' }, 'Cardioid tidak tercapai'],
    [[group(1, 4)], { goal: 'endfire' }, 'End-fire belum bisa dihitung: semua sub berdiri di satu baris.'],
    [[sub(0, 1), sub(1, 1.005)], { goal: 'endfire' }, 'End-fire belum bisa dihitung'],
  ] as const) {
    const { subs, ...scene } = venue(...spk)
    // With a delay other than 0, a refusal that had already reset the cabinets would show up in
    // the comparison.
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
  // A tuning outside the shared passband is a warning and no refusal; the design is still made.
  expect(run([group(2, 2)], { goal: 'cardioid', tuneHz: 20 }).spacingWarning).toBe(
    'Tuning 20 Hz di luar passband bersama sub terpilih (32-110 Hz) — hasil tetap dihitung, tapi cek crossover/model sub.',
  )
  // An unknown goal falls back to maxout, which ignores the tuning.
  expect(run([group(2, 2)], { goal: 'x', tuneHz: 20 })).toMatchObject({ goal: 'maxout', tunedAtHz: null })
  expect(run([sub(0, 0), top(10)], { anchor: 'top' })).toMatchObject({ searchLimitMs: 35, topRef: ['Top'] })
  // The limit grows with the distance that has to be bridged: 35 ms for a TOP speaker at 10 m, 60
  // ms at 30 m.
  expect(run([sub(0, 0), top(30)], { anchor: 'top' }).searchLimitMs).toBe(60)
  const mistyped = { spacingX: 99999, spacingZ: 99999 }
  // However absurd the spacing, the search stops at 1000 ms and says that it ran into its limit.
  expect(run([group(2, 12, [], mistyped)], { goal: 'maxout' })).toMatchObject({
    searchLimitMs: 1000,
    hitSearchLimit: true,
  })
  // A quarter wave fits the spacing at 343 / (4 × 0.5) = 171.5 Hz, above the passband that ends at
  // 110 Hz. With the 1.2 m of the next case it is 71 Hz, inside the passband, hence the warning.
  expect(run([group(2, 1, [], { spacingZ: 0.5 })], { goal: 'endfire' }).spacingWarning).toBeNull()
  expect(run([group(2, 1)], { goal: 'endfire' }).spacingWarning).toBe(
    'Jarak antar kabinet (1.20 m) hanya valid untuk rejection belakang sampai sekitar 71 Hz (¼ panjang gelombang) — ' +
      'di atas itu, sampai batas passband sub (110 Hz), rejection bisa BERBALIK jadi penguatan di beberapa frekuensi. ' +
      'Perkecil jarak antar box, atau batasi crossover sub di bawah 71 Hz.',
  )
})

test('silent cabinets end at 0 ms, and what the group remembered of its delays is forgotten', () => {
  const muted = group(2, 3, [false, true])
  Object.assign(muted, {
    elementMute: Array(6).fill(true),
    elementDelayMs: Array(6).fill(7),
    groupDelayOffsetMs: 7,
  })
  muted.subgrid._lastAutoDelayError = 'run again'
  const { subs, ...scene } = venue(muted)
  const result = subComposerAuto(subs, scene, { goal: 'cardioid' })
  // Silence is minus infinity in dB and must come through as such instead of turning into NaN.
  expect(result.frontDbAfter).toBe(Number.NEGATIVE_INFINITY)
  expect(result.subs.map(({ name }) => name).sort()).toEqual(['G #1', 'G #2', 'G #3', 'G #4', 'G #5', 'G #6'])
  // Nothing audible means nothing to compare, so the design must settle on zeros rather than keep
  // the old 7 ms.
  expect([muted.elementDelayMs, muted.elementPol]).toEqual([Array(6).fill(0), Array(6).fill(false)])
  expect(muted).not.toHaveProperty('groupDelayOffsetMs')
  expect(muted.subgrid).not.toHaveProperty('_lastAutoDelayError')
})

test('what a DSP profile does to a row already is taken off', () => {
  // The depths are written by hand, as no new layout follows; the id tells this row apart for the
  // profile below.
  const rear = Object.assign(group(1, 4), { id: 2, z: -0.7, elementZ: [-0.7, -0.7, -0.7, -0.7] })
  for (const goal of ['maxout', 'cardioid', 'endfire']) {
    const [plain, processed] = [0, 1].map(processing => {
      // A fresh copy for each pass, because the design of the first would otherwise be the start
      // of the second.
      const { subs, ...scene } = venue(group(1, 4), structuredClone(rear))
      const dspProfile = (id: number) =>
        processing && id === 2 ? { polarityInverted: true, delayMs: 2.5 } : null
      return subComposerAuto(subs, { ...scene, dspProfile }, { goal })
    })
    expect(processed.frontDbAfter, goal).toBeCloseTo(plain.frontDbAfter, 3)
    expect(processed.rearDbAfter, goal).toBeCloseTo(plain.rearDbAfter, 3)
    // What the profile adds must not lead to a negative delay. In an end-fire the front row, 1.2 m
    // ahead, plays 3.5 ms after the rear one; with 2.5 ms already in the rear row, the front one
    // takes 6.0 ms and the rear one stays at 0.
    expect(Math.min(...processed.subs.map(({ delayMs }) => delayMs)), goal).toBe(0)
  }
})
