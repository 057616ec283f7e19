/*
 * Sets up venues from the default project, aligns them to one or several points, and checks when
 * each speaker arrives there or at its own seats. `alignDelays` changes the speakers in place and
 * notes each one's share on them, so a test reads results from the same records, and its order of
 * calls matters. Expected delays are path differences divided by the speed of sound, about 343
 * m/s, with a tolerance in ms. Speakers are picked by their position in the default list: arrays
 * first, then subs, then fills.
 */
import { expect, test } from 'vitest'
import { savedForm } from '../workspace/stored-project'
import { alignDelays } from './align-delays'
import { type ArraySpeaker, isSubGroup } from './array-project'
import { defaultProject, newSpeaker } from './default-project'
import { presetCatalogue } from './loudspeakers/loudspeaker-catalogue'
import { earliestArrivalAt, elementsOf } from './prediction/elements'
import { delayOf } from './speaker-delay'
import { subComposerAuto } from './subwoofers/sub-composer'
import { identifySubSpeakers } from './subwoofers/sub-speakers'
import type { Vector } from './vectors'

const models = presetCatalogue()
/**
 * Both points lie off the centre line, so speakers that mirror each other are at unequal distances
 * and need different delays.
 */
const FRONT: Vector = [2, 1.2, 8]
const BACK: Vector = [-5, 1.2, 37]

/** Two arrays, two subs, two fills and a group of two with a delay between them: subs in end-fire, unless told. */
function venue(model = 'sub18') {
  const project = defaultProject('test', models)
  // The front cabinet stands 1 m ahead of the rear one, and sound takes about 2.9 ms for that
  // metre. An alignment may add to both delays but must keep this difference.
  project.spk.push({
    ...project.spk[2],
    id: 99,
    model,
    subgrid: { rows: 2, perRow: 1, spacingX: 1, spacingZ: 1 },
    elementX: [0, 0],
    elementZ: [1, 0],
    elementDelayMs: [2.9, 0],
  })
  const scene = { project, models }
  const [array, , , , fill, , group] = project.spk
  return {
    project,
    array,
    fill,
    group,
    align: (point: Vector) => alignDelays(project.spk, scene, point),
    // Worked out anew at each call, so it follows changed delays. A speaker without any sounding
    // cabinet would make this throw.
    arrivals: (point: Vector) =>
      project.spk.map(speaker => earliestArrivalAt(elementsOf(speaker, scene), point)!.arrivalMs),
  }
}

const spread = (values: number[]) => Math.max(...values) - Math.min(...values)

test.each(['sub18', 'pt15'])(
  'all speakers arrive together, the last one without a delay, and a group of %s keeps its pattern',
  model => {
    const { project, group, align, arrivals } = venue(model)
    // Has to be read before the alignment: the last speaker gets no delay, so this time must still
    // hold afterwards.
    const latest = Math.max(...arrivals(FRONT))
    expect(align(FRONT)).toBe(true)
    // Delays are rounded to 0.01 ms, so two arrivals may differ by a rounding step; 0.02 leaves
    // room for that.
    expect(spread(arrivals(FRONT))).toBeLessThan(0.02)
    expect(Math.max(...arrivals(FRONT))).toBeCloseTo(latest, 1)
    // A sub group ignores its own `delay`, so its value would say nothing here.
    expect(Math.min(...project.spk.filter(speaker => !isSubGroup(speaker)).map(({ delay }) => delay))).toBe(0)
    const [first, second] = group.elementDelayMs as number[]
    expect(first - second).toBeCloseTo(2.9)
  },
)

test('another point replaces the earlier alignment, also after a reload, and leaves delays set by hand', () => {
  const [once, twice] = [venue(), venue()]
  // Typed before any alignment, so it is no part of a share and counts toward the fill's natural
  // arrival.
  for (const { fill } of [once, twice]) fill.delay = 1.5
  once.align(BACK)
  twice.align(FRONT)
  // The saved form keeps `_micAlignMs`. Without it the next alignment would take the former one's
  // delays for typed ones and add to them. Nine is more than the seven speakers in the list, so
  // all are replaced.
  twice.project.spk.splice(0, 9, ...JSON.parse(savedForm(twice.project)).spk)
  twice.align(BACK)
  const delays = ({ project }: typeof once) =>
    project.spk.flatMap(({ delay, elementDelayMs }) => (elementDelayMs as number[]) ?? [delay])
  for (const [i, delay] of delays(twice).entries()) expect(delay).toBeCloseTo(delays(once)[i], 1)
})

test('aligning again after delays were reset by hand aligns', () => {
  const { fill, group, align, arrivals } = venue()
  align(FRONT)
  // The noted share is now larger than the delay. It counts only as far as the delay reaches, here
  // 0 ms; otherwise the fill's natural arrival would come out too early.
  fill.delay = 0
  group.elementDelayMs = [2.9, 0]
  align(FRONT)
  expect(spread(arrivals(FRONT))).toBeLessThan(0.02)
})

test('a speaker whose cabinets are all muted takes no part', () => {
  const { project, array, align } = venue()
  array.elementMuted = Array(12).fill(true)
  align(FRONT)
  // The undefined share shows that nothing was noted for the array, not even 0 ms.
  expect([array.delay, array._micAlignMs]).toEqual([0, undefined])
  project.spk.length = 1
  expect(align(FRONT)).toBe(false)
})

test('a delay tower stays in time with the mains while the front is aligned', () => {
  const project = defaultProject('test', models)
  const [mains, , , , fill] = project.spk
  const tower: ArraySpeaker = { ...mains, id: 99, x: -8, z: 20, gain: -6 }
  const sub: ArraySpeaker = { ...project.spk[2], id: 98, x: -8, z: 20 }
  project.spk.push(tower, sub)
  const scene = { project, models }
  const at = (speaker: ArraySpeaker, point: Vector) =>
    earliestArrivalAt(elementsOf(speaker, scene), point)!.arrivalMs
  const lawn: Vector = [-8, 1.2, 37]
  // Tower and sub stand before this point, so they are aligned to it like the rest. The mains'
  // extra 19.5 m take about 57 ms.
  alignDelays(project.spk, scene, lawn)
  // From 9 m up the mains are 38.6 m away, the tower 19.1 m.
  expect(Math.abs(tower.delay - mains.delay - 57)).toBeLessThan(1)

  const fence: Vector = [-3, 1.2, 4]
  // The tower now stands beyond the point and faces away from it. It takes no part in the
  // alignment but shifts by as much as the TOP speaker that leads it.
  alignDelays(project.spk, scene, fence)
  expect(at(fill, fence)).toBeCloseTo(at(mains, fence), 1)
  for (const speaker of [tower, sub]) expect(at(speaker, lawn)).toBeCloseTo(at(mains, lawn), 1)
  // About 37 ms short of what the tower needs. That is more than the 15 ms that pass as in time,
  // so it is made to wait again.
  tower.delay = 30
  alignDelays(project.spk, scene, fence)
  expect(Math.abs(tower.delay - 67)).toBeLessThan(1)
  // On the stage every speaker plays away from the microphone.
  const drums: Vector = [0, 1.5, -5]
  // When no source reaches the point, all of them are aligned to it, the tower and its sub
  // included.
  alignDelays(project.spk, scene, drums)
  expect(spread(project.spk.map(speaker => at(speaker, drums)))).toBeLessThan(0.02)
})

// The distances lie on both sides of the tower at 21.5 m and exactly beside it, since a speaker
// counts as beyond the point only when its z is greater.
test.each([3, 8, 20, 21.5, 22, 37])(
  'a new delay tower and its subwoofer get their delay at a microphone %f m from the stage, and keep it',
  z => {
    const project = defaultProject('test', models)
    const [mains, , sub] = project.spk
    const place = { x: -12, z: 21.5 }
    const tower = newSpeaker(99, 'Tower', 'pt12', { ...place, y: 4 })
    project.spk.push(tower, { ...sub, ...place, id: 98 })
    const scene = { project, models }
    const delays = () => {
      // Nearer to one of the mains, so that the other has a delay too.
      alignDelays(project.spk, scene, [-0.5, 1.2, z])
      return project.spk.map(delayOf)
    }
    const first = delays()
    for (const speaker of project.spk.slice(-2)) {
      const [late, own] = [mains, speaker].map(
        each => earliestArrivalAt(elementsOf(each, scene), [-12, 1.2, 31])!.arrivalMs,
      )
      expect(Math.abs(late - own), speaker.name).toBeLessThan(15)
    }
    // A second run takes off the shares of the first before it gives new ones, so nothing adds up.
    expect(delays()).toEqual(first.map(ms => expect.closeTo(ms, 1)))
  },
)

test.each<[string, Partial<ArraySpeaker>, number | undefined, number]>([
  ['a delay tower with 10 ms of its own waits for the mains', { delay: 10 }, undefined, 67],
  ['one that was set back to 0 ms waits again', {}, 0, 67],
  ['one that was made later on purpose stays so', {}, 100, 100],
  ['what plays across the front rows keeps its typed delay', { z: 10, az: 110, delay: 25 }, undefined, 25],
])('%s', (_, placement, typed, expected) => {
  const project = defaultProject('test', models)
  const speaker = newSpeaker(99, 'Tower', 'pt12', { x: -12, y: 4, z: 21.5, ...placement })
  project.spk.push(speaker)
  const align = () => alignDelays(project.spk, { project, models }, [0, 1.2, 21])
  align()
  // Typing 0 leaves no share, so the tower is early by 67 ms and waits again. Typing 100 keeps the
  // share of 67 and counts as 33 ms typed: it is 33 ms late, but just by what was typed, so it
  // stays.
  if (typed !== undefined) speaker.delay = typed
  for (const _press of ['first', 'second']) {
    align()
    expect(Math.abs(speaker.delay - expected)).toBeLessThan(1)
  }
})

test.each([20, 35, 48, 72])(
  'at %d m, subwoofers and towers on both sides of a stage amid the audience play with the hang of their side',
  microphone => {
    const project = defaultProject('test', models)
    Object.assign(project.aud, { z0: 0, z1: 100, rake: 0 })
    const speaker = (model: string, y: number, z: number, az = 0) =>
      newSpeaker(z, `${model} ${z}`, model, { x: 0, y, z, az })
    const sub = speaker('sub18', 0.3, 40)
    const [ahead, back] = [
      [speaker('pt12', 5, 70), speaker('pt15', 5, 41)],
      [speaker('pt12', 5, 10, 180), speaker('pt15', 5, 39, 180)],
    ]
    project.spk = [sub, ...ahead, ...back]
    const scene = { project, models }
    alignDelays(project.spk, scene, [0, 1.2, microphone])
    // Each place lies 5 m past the tower of its side, at 70 + 5 and 10 − 5.
    for (const [side, z] of [[ahead, 75] as const, [back, 5] as const]) {
      const arrivals = [sub, ...side].map(
        each => earliestArrivalAt(elementsOf(each, scene), [0, 1.2, z])!.arrivalMs,
      )
      expect(spread(arrivals), `at ${z} m`).toBeLessThan(15)
    }
  },
)

test('a delay tower stays in time with the main beside it, trimmed or not, and follows when it is moved', () => {
  const project = defaultProject('test', models)
  Object.assign(project.aud, { w: 60, z1: 120 })
  const [main, other] = project.spk.slice(0, 2).map((array, i) => ({ ...array, x: 40 * i - 20, y: 12 }))
  const tower = newSpeaker(99, 'Tower', 'pt12', { x: -25, y: 4, z: 50 })
  project.spk = [main, other, tower]
  const align = () => alignDelays(project.spk, { project, models }, [0, 1.2, 8])
  align()
  const delay = tower.delay
  expect(delay).toBeGreaterThan(130)
  // Still within the 6 dB in which a quieter main sets the time, so the tower must not change its
  // reference.
  main.gain = -1
  align()
  expect(tower.delay).toBeCloseTo(delay, 1)
  tower.z = 80
  align()
  // The 30 m that the tower moved take about 87 ms.
  expect(tower.delay).toBeGreaterThan(delay + 70)
})

test('monitors on the stage arrive at the microphone with all others, and wait for none among them', () => {
  const project = defaultProject('test', models)
  const [drummer, singer] = [-6.5, -1].map(z =>
    newSpeaker(z, 'Monitor', 'pt12', { x: 0, y: 0.4, z, az: 180 }),
  )
  project.spk.push(drummer, singer)
  // Both monitors stand nearer the stage than the point, so they are aligned to it although they
  // face away. Standing before the front rows, they have no mains to wait for. The 5.5 m between
  // them take 16 ms.
  alignDelays(project.spk, { project, models }, [0, 1.2, 21])
  // The drummer's is the last to be heard, and the singer's stands 5.5 m nearer.
  expect([drummer.delay, singer.delay]).toEqual([0, expect.closeTo(16, 1)])
})

test('a tower waits for the mains right before the last rows too, however loud it is there', () => {
  const project = defaultProject('test', models)
  // The seats of a tower at 40 m are taken halfway to the last row: 40 + (46 − 40) / 2 = 43 m.
  Object.assign(project.aud, { w: 20, z1: 46, rake: 0 })
  const pair = (z: number) => [-6, 6].map(x => newSpeaker(z + x, `${z}`, 'pt15', { x, y: 3, z }))
  const towers = pair(40)
  towers[1].gain = -6
  project.spk = [...pair(0), ...towers]
  alignDelays(project.spk, { project, models }, [0, 1.2, 8])
  // The seats 3 m behind them are 43 m from the mains.
  for (const { delay } of towers) expect(Math.abs(delay - 115)).toBeLessThan(2)
})

test.each(['pt12', 'pt15'])(
  'over the middle of an arena %s hangs wait for none that plays elsewhere',
  model => {
    const project = defaultProject('test', models)
    const fills = project.spk.slice(4, 6)
    // The hangs face away from each other, the one at 18 m toward the stage and the one at 25 m
    // toward the back. The fills stand well before the second, but the first is louder on the
    // seats between, so they set no time for it.
    const [ahead, back] = [0, 180].map(az =>
      newSpeaker(90 + az, `Hang ${az}`, model, { x: 0, y: 9, z: az ? 18 : 25, az }),
    )
    project.spk = [ahead, back, ...fills]
    alignDelays(project.spk, { project, models }, [0, 1.2, 8])
    expect([ahead.delay, back.delay]).toEqual([0, 0])
  },
)

test('alignments in turn replace each other: the system gets no later', () => {
  for (const goal of ['maxout', 'arcdelay']) {
    const { project, align } = venue()
    const scene = { project, models }
    const delays = () => {
      subComposerAuto(identifySubSpeakers(project, models), scene, { goal, anchor: 'top' })
      align(BACK)
      return project.spk.map(delayOf)
    }
    const first = delays()
    // A turn in between, so that a delay growing with each turn would show up twice over in the
    // third.
    delays()
    for (const [i, delay] of delays().entries()) expect(delay, goal).toBeCloseTo(first[i], 1)
  }
})
