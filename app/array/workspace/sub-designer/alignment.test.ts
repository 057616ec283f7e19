/*
 * Runs the commands that design and align subwoofers on small venues and measures what a listener
 * gets: arrival times in milliseconds and levels in the 63 Hz band. The helpers build speakers and
 * put them with a room into the shared project P. A case opens a venue first, runs commands that
 * change the speakers in P, and then measures. Most limits are tolerances between two
 * measurements, so the delays themselves may differ as long as the sound doesn't. The last test
 * chains random commands to find states that the hand-written cases don't reach.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { alignDelays } from '../../model/align-delays'
import { type ArraySpeaker, isSubGroup, type SubGroup } from '../../model/array-project'
import { newSpeaker } from '../../model/default-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import { noteAlignment, patternOf, speakerOf } from '../../model/subwoofers/sub-alignment'
import { elementsOfSubs, identifySubSpeakers } from '../../model/subwoofers/sub-speakers'
import { regenerateSubgrid } from '../../model/subwoofers/subgrid-layout'
import { joinTop } from '../../model/subwoofers/top-alignment'
import type { Vector } from '../../model/vectors'
import { acousticScene, audibleSpeakers } from '../active-speakers'
import { exampleProject, P, replaceProject } from '../project-store'
import { designBasis, presentDesign } from './composer'
import { alignToTop } from './groups'
import { subDesigner } from './members'

// Whatever aligns, designs or lays out subwoofers leaves what the others have set as it sounds.

beforeEach(() => {
  // A timer that a command starts stays pending, so nothing that was put off runs in the middle of
  // a case.
  vi.useFakeTimers()
})

type Place = [x: number, z: number]

const box = ([x, z]: Place, id: number) => newSpeaker(id, `Box ${id}`, 'sub18', { x, y: 0.3, z })
/**
 * Ids count from 30, clear of the TOP speakers from 1 and the groups from 20.
 */
const boxes = (...places: Place[]) => places.map((place, i) => box(place, 30 + i))
const top = (id: number, [x, z]: Place, settings: Partial<ArraySpeaker> = {}) =>
  newSpeaker(id, `Top ${id}`, 'pt15', { x, y: 2.5, z, ...settings })

/**
 * Cabinets and rows are both 1.2 m apart. The name, such as Group 20, is what later cases pass to
 * the designer's commands.
 */
function group(id: number, [x, z]: Place, perRow: number, rows = 1): SubGroup {
  const subgrid = { rows, perRow, spacingX: 1.2, spacingZ: 1.2 }
  const made: SubGroup = { ...newSpeaker(id, `Group ${id}`, 'kx18', { x, y: 0.3, z }), subgrid }
  regenerateSubgrid(made, MODELS)
  return made
}

/** A room of that size with these speakers; its audience ends 1 m before the walls, and rises by `rake` degrees. */
function open(width: number, length: number, spk: ArraySpeaker[], rake = 0): void {
  const project = exampleProject()
  Object.assign(project.room, { w: width, l: length })
  // A room of 32 × 46 m gets an audience 30 m wide from z = 2 to z = 45, so its middle is at z =
  // 23.5.
  Object.assign(project.aud, { w: width - 2, z0: 2, z1: length - 1, rake })
  replaceProject({ ...project, spk })
}

/**
 * The ear of a listener `x` metres aside, at `share` of the audience's depth: 0 is its front edge,
 * 1 its back. The rake raises it. In a room 46 m long seat(7, 0.8) lies at z = 2 + 0.8 × 43 =
 * 36.4.
 */
function seat(x: number, share = 0.5): Vector {
  const { ear, rake, z0, z1 } = P.aud
  const depth = share * (z1 - z0)
  return [x, ear + depth * Math.tan((rake / 180) * Math.PI), z0 + depth]
}
/**
 * The speakers and the scene are fetched at each call, so a mute or a move made just before it
 * counts.
 */
const alignTo = (point: Vector) => alignDelays(audibleSpeakers(), acousticScene(), point)
/**
 * The first sound from any element of these speakers, in milliseconds. A late speaker hides behind
 * an early one in the same list, so cases that care about each speaker pass them one by one.
 */
const arrival = (speakers: readonly ArraySpeaker[], point: Vector) =>
  earliestArrivalAt(
    speakers.flatMap(speaker => elementsOf(speaker, acousticScene())),
    point,
  )!.arrivalMs

/** What the subwoofers before the audience bring to its middle and to the stage, dB. */
function levels(): { audience: number; stage: number } {
  // Subwoofers beyond the front edge of the audience, at a tower or the back wall, are left out.
  const subs = identifySubSpeakers(P, MODELS).filter(({ z }) => z <= P.aud.z0)
  const elements = elementsOfSubs(subs, acousticScene()).flat()
  const at = (point: Vector) => predict(point, bandFreqs('63'), true, elements)
  return { audience: at(seat(0)), stage: at([0, 1.5, -4]) }
}

const ROW: Place[] = [-3, -1, 1, 3].map(x => [x, 1])
const LINE: Place[] = [-5, -3, -1, 1, 3, 5].map(x => [x, 1])

// The speakers come from functions because commands write delays into them: each case needs its
// own. A rear row at z = -0.2 stands 1.2 m behind the front row at z = 1.
describe.each<[string, string, () => ArraySpeaker[]]>([
  ['one group', 'cardioid', () => [group(20, [0, 1], 4, 2)]],
  ['two groups', 'cardioid', () => [group(20, [0, 1], 8), group(21, [0, -0.2], 8)]],
  ['a rear row with half the cabinets', 'cardioid', () => [group(20, [0, 1], 8), group(21, [0, -0.2], 4)]],
  [
    'a group with a box behind each of its ends',
    'cardioid',
    () => [group(20, [0, 1], 4), ...boxes([-2, -0.2], [2, -0.2])],
  ],
  ['loose boxes', 'cardioid', () => boxes(...ROW, ...ROW.map(([x]): Place => [x, -0.2]))],
  ['an arc of loose boxes', 'arcdelay', () => boxes(...LINE)],
  [
    'an arc over three groups side by side',
    'arcdelay',
    () => [-4.8, 0, 4.8].map((x, i) => group(20 + i, [x, 1], 4)),
  ],
])('a pattern of %s', (_, goal, subs) => {
  test('sounds as it was designed, whatever it is aligned to', () => {
    open(32, 46, [top(1, [-8, 0]), top(2, [8, 0]), ...subs()])
    subDesigner.subComposerAuto({ goal })
    // The reference for the whole case: later levels are compared with this first design, not with
    // the step before, so small shifts can't add up unnoticed.
    const own = levels()
    // The subwoofers are opened after the TOP speakers, so the last speaker belongs to the
    // pattern.
    const last = P.spk.at(-1)!
    // A muted part moves along, or it would be out of step once it plays.
    const commands = {
      'the TOP speakers': () => joinTop(patternOf(last, acousticScene()), acousticScene()),
      'the middle': () => alignTo(seat(0)),
      'a seat 7 m aside': () => alignTo(seat(7)),
      'the same while a part is muted': () => {
        // Muted only while the alignment runs. The levels are measured with the part playing
        // again, so they change if it was left behind.
        last.mute = true
        alignTo(seat(-7, 0.8))
        last.mute = false
      },
      'the stage': () => alignTo([1, 1.5, -4]),
      'the middle, with notes that an older version left as its subwoofers were designed anew': () => {
        // These notes of 5, 8, 11 ms and so on differ from speaker to speaker. An alignment that
        // took them at their word would pull the pattern apart.
        for (const [i, speaker] of patternOf(last, acousticScene()).entries())
          noteAlignment(speaker, 5 + 3 * i)
        alignTo(seat(0))
      },
      'another design of its TOP speakers': () => subDesigner.subComposerAuto({ goal, anchor: 'top' }),
      'the design itself': () => subDesigner.subComposerAuto({ goal }),
    }
    // The commands run in this order on one project, so each starts from the delays that the
    // former ones left.
    for (const [name, align] of Object.entries(commands)) {
      align()
      const { audience, stage } = levels()
      expect(Math.abs(audience - own.audience), `${name}: audience`).toBeLessThan(1)
      expect(Math.abs(stage - own.stage), `${name}: stage`).toBeLessThan(1)
    }
  })
})

test.each(['firstSub', 'top'])(
  'a design against %s holds while what it made is delayed as a whole',
  anchor => {
    const rear = group(21, [0, -0.2], 4)
    open(32, 46, [top(1, [-8, 0]), top(2, [8, 0]), group(20, [0, 1], 4), rear, ...boxes([-6, 1], [6, 1])])
    subDesigner.subComposerAuto({ goal: 'endfire', anchor })
    // Worked out from the present state at each call, so that it can be compared before and after
    // a change.
    const basis = () => designBasis(identifySubSpeakers(P, MODELS), anchor)
    const designed = basis()
    alignTo(seat(7))
    // The row behind is 1.2 m farther away, and its note says so.
    const [behind, before] = [rear, P.spk[2] as SubGroup].map(group => alignToTop(group).distSub)
    // One digit of precision accepts a difference of less than 0.05 m.
    expect(behind - before).toBeCloseTo(1.2, 1)
    alignTo(seat(0, 0.8))
    expect(basis()).toBe(designed)
    // A delay typed for one group shifts it against the others, unlike an alignment, which moves
    // them together. The design no longer holds then.
    subDesigner.setGroupDelayOffset('Group 21', 9)
    expect(basis()).not.toBe(designed)
  },
)

test('a design names the TOP speaker that is ahead of it until that one has its delay', () => {
  const subs = boxes([-3, -0.6], [3, -0.6])
  open(12, 18, [top(1, [-4, 1]), top(2, [4, 1]), ...subs])
  const result = subDesigner.subComposerAuto({ anchor: 'top' })
  // The same result is presented before and after the alignment, so the answer has to follow the
  // present delays of the speakers.
  const earlyTop = () => presentDesign(result, subs).earlyTop
  // The middle of the audience is at z = 9.5. In plan it is about 9.4 m from a TOP speaker and
  // 10.5 m from a subwoofer, which puts the TOP a little over 3 ms ahead; the heights take a
  // little off that.
  expect(result.earlyTop).toEqual({ name: 'Top 1', byMs: expect.closeTo(3.2, 1) })
  expect(earlyTop()).toEqual(result.earlyTop)
  // They are late already, and nothing plays before its signal comes.
  expect(subs.map(({ delay }) => delay)).toEqual([0, 0])
  alignTo(seat(0))
  expect(earlyTop()).toBeNull()
})

test('a design that runs again leaves the subwoofers in time with the TOP speakers', () => {
  open(32, 46, [top(1, [-8, 0]), top(2, [8, 0]), group(20, [0, 1], 4, 2)])
  const [first, , subs] = P.spk
  // How far the group is behind the first TOP speaker at the middle seat, in milliseconds.
  // Whatever it was before the designs, they have to keep it.
  const late = () => arrival([subs], seat(0)) - arrival([first], seat(0))
  for (const align of [
    () => subDesigner.setGroupDelayOffset('Group 20', 12),
    () => alignToTop(subs as SubGroup),
  ]) {
    align()
    const before = late()
    // The designs run on top of each other, and the first goal returns at the end, so a small
    // error in each run would add up.
    for (const goal of ['maxout', 'cardioid', 'endfire', 'arcdelay', 'cardioidArc', 'maxout']) {
      subDesigner.runGroupAutoDelay('Group 20', goal)
    }
    // Three digits of precision accept less than 0.0005 ms.
    expect(late()).toBeCloseTo(before, 3)
  }
})

describe('after an alignment at a microphone aside', () => {
  const desk: Vector = [3, 1.2, 10]
  function openHall(...subs: ArraySpeaker[]) {
    open(12, 20, [top(1, [-4, 0]), top(2, [4, 0]), ...subs])
    // open replaces the project, so the microphone is added after it, at the very point that the
    // alignment uses.
    P.mic = [{ id: 50, name: 'Desk', x: desk[0], y: desk[1], z: desk[2] }]
    alignTo(desk)
  }

  test.each([false, true])('a row stays in time there through any designs; TOP speakers muted: %s', mute => {
    openHall(...boxes([-1.8, 0.5], [-0.6, 0.5], [0.6, 0.5], [1.8, 0.5]))
    // Muted after the alignment: the designs must keep time with TOP speakers that don't sound.
    for (const top of P.spk.slice(0, 2)) top.mute = mute
    for (const goal of ['arcdelay', 'maxout', 'maxout']) {
      subDesigner.subComposerAuto({ goal })
      const late = arrival(P.spk.slice(2), desk) - arrival(P.spk.slice(0, 1), desk)
      expect(Math.abs(late), goal).toBeLessThan(1)
    }
  })

  test.each<[string, () => ArraySpeaker[]]>([
    ['groups', () => [group(20, [-3.5, 0.5], 2), group(21, [3.5, 0.5], 2)]],
    ['boxes', () => boxes([-4.6, 0.5], [-3.4, 0.5], [3.4, 0.5], [4.6, 0.5])],
  ])('%s on the left and on the right become symmetrical with the next design, and stay so', (_, subs) => {
    openHall(...subs())
    const delays = () => identifySubSpeakers(P, MODELS).map(({ delay }) => delay)
    // The desk is nearer to the right side, so the alignment there leaves left and right with
    // different delays. The smallest of them is what all are expected to end at.
    const first = Math.min(...delays())
    for (const goal of ['maxout', 'maxout']) {
      subDesigner.subComposerAuto({ goal })
      // Two groups of two cabinets and four loose boxes both count as four subwoofers here, so one
      // expectation serves both. The second round checks that the delays stay.
      expect(delays()).toEqual([first, first, first, first].map(ms => expect.closeTo(ms, 1)))
    }
  })
})

test('boxes that were moved alike on the left and on the right end in time with the TOP speakers', () => {
  open(20, 30, [top(1, [-6, 0]), top(2, [6, 0]), ...boxes([-6, 0.5], [-4.8, 0.5], [4.8, 0.5], [6, 0.5])])
  const [x, y, z] = seat(0)
  P.mic = [{ id: 50, name: 'Middle', x, y, z }]
  alignTo(seat(0))
  const [first, , outerLeft, , , outerRight] = P.spk
  // In plan this brings a box from about 16.2 m to 14.3 m from the middle seat, so it would be
  // more than 5 ms early with its old delay.
  for (const box of [outerLeft, outerRight]) box.z += 2
  subDesigner.subComposerAuto()
  expect(Math.abs(arrival(P.spk.slice(2), seat(0)) - arrival([first], seat(0)))).toBeLessThan(1)
})

test.each([
  ['before the others', 9, 0, 0],
  ['before the others under steep seats', 14, 0, 30],
  ['into one line with them', 3.5, -1.2, 0],
])('subwoofers that were moved %s join those that still arrive with the TOP speakers', (_, x, z, rake) => {
  // In plan a box 14 m aside is about 2.5 m farther from the middle seat than these, or 7 ms. As a
  // delay can't go below 0, the 9 ms here give such a box time to arrive with them.
  const tops = [top(1, [-8, 0], { delay: 9 }), top(2, [8, 0], { delay: 9 })]
  open(32, 46, [...tops, group(20, [0, 0.5], 4), ...boxes([-x, z], [x, z])], rake)
  subDesigner.subComposerAuto({ anchor: 'top' })
  const [first, , ...subs] = P.spk
  // The first of `subs` is the group, which stays where it is and still arrives with the TOP
  // speakers. The boxes have to find their time from it.
  for (const box of subs.slice(1)) box.z += 2
  subDesigner.subComposerAuto()
  for (const sub of subs) {
    // Checked one by one, since the earliest arrival of them all would hide a late box.
    expect(Math.abs(arrival([sub], seat(0)) - arrival([first], seat(0)))).toBeLessThan(1)
  }
})

describe.each([
  [9, 14, 0],
  [11, 13, 0],
  [20, 40, 0],
  [20, 40, 15],
])('in a room of %i × %i m whose seats rise by %i°', (width, length, rake) => {
  const side = width / 2 - 0.5
  const tower: Place = [1, length / 2]
  const places: Record<string, Place[]> = {
    'in front': [[0, 0.5]],
    'in all corners': [-side, side].flatMap((x): Place[] => [
      [x, 0.5],
      [x, length - 0.5],
    ]),
    'half way along a side wall': [[side, length / 2]],
    'at the back wall': [[0, length - 0.5]],
    'in one rear corner, with others in front': [
      [-2, 0.5],
      [2, 0.5],
      [side, length - 0.5],
    ],
    ...(length > 20 && { 'at a tower': [[0, 0.5], tower] }),
  }
  test.each(Object.entries(places))('subwoofers %s arrive with the TOP speakers', (name, stands) => {
    const isTower = name === 'at a tower'
    // The time that sound takes from z = 0 to the tower at 343 m/s: 20 m give 58.3 ms.
    const towerDelay = (tower[1] / 343) * 1000
    const tops = [top(1, [-side, 0]), top(2, [side, 0])]
    if (isTower) tops.push(top(3, [0, tower[1]], { delay: towerDelay, gain: -3 }))
    const align = {
      maxout: () => subDesigner.subComposerAuto({ goal: 'maxout', anchor: 'top' }),
      arc: () => subDesigner.subComposerAuto({ goal: 'arcdelay', anchor: 'top' }),
      // The last one comes when the others are aligned already.
      'one that was never aligned': () => {
        // The last subwoofer is taken out while the others are aligned, then put back without a
        // delay. If it is the only one, there are no others to join and it is designed against the
        // TOP speakers.
        const added = P.spk.pop()!
        if (stands.length > 1) subDesigner.subComposerAuto({ anchor: 'top' })
        P.spk.push(added)
        subDesigner.subComposerAuto({ anchor: stands.length > 1 ? 'firstSub' : 'top' })
      },
    }
    for (const [command, run] of Object.entries(align)) {
      // `tops` is built once for all commands, so each run gets copies. Otherwise a delay set by
      // one command would still be there for the next.
      open(
        width,
        length,
        [...tops, ...boxes(...stands)].map(speaker => ({ ...speaker })),
        rake,
      )
      run()
      for (const sub of P.spk.slice(tops.length)) {
        // The front subwoofer of the tower case stands at z = 0.5, the other one at half the
        // room's length.
        const isAtTower = isTower && sub.z > 2
        const { z0, z1 } = P.aud
        // A tower is judged half way between itself and the end of the audience. In a room 40 m
        // long that is z = (20 + 39) / 2 = 29.5.
        const listener = isAtTower ? seat(sub.x, ((sub.z + z1) / 2 - z0) / (z1 - z0)) : seat(0)
        const late = arrival([sub], listener) - arrival(P.spk.slice(0, 1), listener)
        expect(Math.abs(late), `${command}: ${sub.x}, ${sub.z}`).toBeLessThan(2)
      }
    }
  })
})

const line = (xs: number[], z: number) => xs.map((x): Place => [x, z])
const alongWall = (z: number): Place[] => [
  [-9.5, z],
  [-9.5, z + 1.2],
]

test.each([
  ['two subwoofers along a side wall, before the middle of the audience,', alongWall(12)],
  ['two subwoofers along a side wall, beyond the middle of the audience,', alongWall(18.5)],
  ['subwoofers on the left, in the middle and on the right of the stage', line([-9, 0, 9], 0.5)],
])('%s reach it in step', (_, subs) => {
  open(20, 30, [top(1, [-6, 0]), top(2, [6, 0]), ...boxes(...subs)])
  // The second design starts from the delays of the first.
  for (const anchor of ['firstSub', 'top']) {
    subDesigner.subComposerAuto({ anchor })
    const arrivals = P.spk.slice(2).map(sub => arrival([sub], seat(0)))
    expect(Math.max(...arrivals) - Math.min(...arrivals), anchor).toBeLessThan(1.5)
  }
})

test.each<[string, Place[], Place[]]>([
  ['beside the TOP speakers of an audience that begins before them', line([-4, 4], 2.5), line([-5, 5], 2.5)],
  [
    'under front fills at the first seats',
    line([-6, -2, 2, 6], 2.1),
    line([-7, -5, -3, -1, 1, 3, 5, 7], 2.1),
  ],
  ['in a row that reaches farther than its tower', line([0], 32), [[0, 1], ...line([-6, -3, 0, 3, 6], 32)]],
  ['at two towers and nowhere else', line([-13, 13], 30), line([-14, 14], 30)],
])('subwoofers %s stay together', (_, tops, subs) => {
  open(40, 60, [...line([-8, 8], 0), ...tops].map((place, i) => top(1 + i, place)).concat(boxes(...subs)))
  for (const anchor of ['firstSub', 'top']) {
    subDesigner.subComposerAuto({ anchor })
    // Leaves out the box at z = 1 in the tower case, which isn't part of the row.
    const inLine = P.spk.slice(-subs.length).filter(({ z }) => z === P.spk.at(-1)!.z)
    // This seat is at z = 53.3, beyond the towers at 30 and 32.
    const arrivals = inLine.map(sub => arrival([sub], seat(0, 0.9)))
    expect(Math.max(...arrivals) - Math.min(...arrivals), anchor).toBeLessThan(2.5)
  }
})

/**
 * Opening a venue builds its speakers anew, so nothing is carried from one seed to the next. The
 * bar has no groups, and its third box stands at the far end, behind the audience.
 */
const VENUES: Record<string, () => void> = {
  festival: () =>
    open(60, 100, [
      ...[top(1, [-10, 0]), top(2, [10, 0]), top(3, [0, 55], { gain: -6 })],
      ...[group(20, [0, 1.5], 8), group(21, [0, 0.3], 4), box([0, 55], 30)],
    ]),
  bar: () => open(9, 14, [top(1, [-3, 0.5]), top(2, [3, 0.5]), ...boxes([-3, 0.5], [-1.8, 0.5], [4, 13])]),
  church: () =>
    open(20, 40, [top(1, [-6, 0]), top(2, [6, 0]), group(20, [-5, 0.5], 2, 2), group(21, [5, 0.5], 2, 2)]),
}

/** Numbers from 0 to 1 that are the same each time. */
function randomFrom(seed: number): () => number {
  let state = seed
  return () => {
    // The product stays below 2^53, so it is exact. The seed must not be 0, or the state would
    // stay there.
    state = (state * 48271) % 2147483647
    return state / 2147483647
  }
}

type Command = [name: string, run: () => void]

/** A random command of each kind. What it names is chosen now; `run` may be repeated. */
function commandsFrom(random: () => number) {
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]
  const groups = () => P.spk.filter(isSubGroup)
  const goal = () => pick(['maxout', 'cardioid', 'arcdelay', 'cardioidArc', 'endfire'])
  const anchor = () => pick(['firstSub', 'top'])
  const design = (): Command => {
    const options = { goal: goal(), anchor: anchor() }
    return [`${options.goal} ${options.anchor}`, () => subDesigner.subComposerAuto(options)]
  }
  const toMic = (): Command => {
    const [x, share] = pick([
      [0, 0.5],
      [3, 0.5],
      [0, 0.8],
    ])
    return [`microphone ${x} ${share}`, () => alignTo(seat(x, share))]
  }
  const toTop = (): Command => [
    'all groups to the TOP',
    () => {
      for (const each of groups()) alignToTop(each)
    },
  ]
  const ofGroup = (): Command => {
    const each = pick(groups())
    const [theGoal, theAnchor] = [goal(), anchor()]
    return pick<Command>([
      ['design of a group', () => subDesigner.runGroupAutoDelay(each.name, theGoal, theAnchor)],
      ['group to the TOP', () => alignToTop(each)],
      ['typed delay', () => subDesigner.setGroupDelayOffset(each.name, 6)],
      ['row', () => subDesigner.addSubCardioidRow(each.name)],
      ['spacing', () => subDesigner.setSubgridSpacing(each.name, { spacingX: 1.4 })],
      ['comparison', () => subDesigner.subComposerCandidates()],
    ])
  }
  // Asked once, so the venue must be open before the commands are made. Without groups the kinds
  // that need one are never drawn.
  const hasGroups = groups().length > 0
  return {
    design,
    align: () => (hasGroups && random() < 0.3 ? toTop() : toMic()),
    // Commands for one group are listed twice, which gives them two draws in five.
    any: () => pick(hasGroups ? [design, toMic, toTop, ofGroup, ofGroup] : [design, toMic])(),
  }
}

/** Returns false when the command was refused: it has changed nothing then. */
function succeeds([, run]: Command): boolean {
  try {
    run()
    return true
  } catch {
    return false
  }
}

/** As if nobody had ever aligned or designed these subwoofers. The TOP speakers stay as they are. */
function forgetSubDelays(): void {
  // A group is found once for each of its cabinets; the Set reduces that to one speaker.
  for (const speaker of new Set(identifySubSpeakers(P, MODELS).map(speakerOf))) {
    Object.assign(speaker, { delay: 0, pol: false })
    noteAlignment(speaker, undefined)
    // A group also holds delays and polarities of its single cabinets, which would outlast the
    // reset of its own.
    if (isSubGroup(speaker)) Object.assign(speaker, { elementDelayMs: [], elementPol: [] })
  }
}

const lateness = () =>
  arrival(
    P.spk.filter(({ z, model }) => z <= P.aud.z0 && model !== 'pt15'),
    seat(0),
  ) - arrival(P.spk.slice(0, 1), seat(0))

test.each(Object.keys(VENUES))(
  'in a %s any chain of commands ends as its last design and alignment do alone',
  name => {
    for (let seed = 1; seed <= 40; seed++) {
      VENUES[name]()
      const random = randomFrom(seed * 7919)
      const { any, design, align } = commandsFrom(random)
      // One to five commands.
      const before = Array.from({ length: 1 + Math.floor(random() * 5) }, any)
      const last = random() < 0.5 ? [design(), align()] : [align(), design()]
      for (const command of before) succeeds(command)
      // Both commands run before the results are looked at, so a refused first one doesn't stop
      // the second. A seed with a refusal proves nothing and is passed over.
      if (!last.map(succeeds).every(Boolean)) continue
      const [chained, chainedLate] = [levels(), lateness()]

      // Only delays, polarities and notes are forgotten. Rows and spacings that the chain changed
      // stay, so both measurements are of the same layout.
      forgetSubDelays()
      for (const command of last) succeeds(command)
      const [alone, aloneLate] = [levels(), lateness()]
      const chain = `seed ${seed}: ${[...before, ...last].map(([command]) => command).join(', ')}`
      // One-sided on purpose of the comparison: a chain may end louder in the audience or quieter
      // on the stage, but not worse by 1 dB or more.
      expect(chained.audience, chain).toBeGreaterThan(alone.audience - 1)
      expect(chained.stage, chain).toBeLessThan(alone.stage + 1)
      expect(Math.abs(chainedLate), chain).toBeLessThan(Math.abs(aloneLate) + 2)
    }
  },
)
