/*
 * Checks how a group of subwoofers is placed, duplicated, delayed, resized and aligned to the TOP
 * speakers, and how single boxes are told apart and lined up. Expected values are worked out by
 * hand for small venues built from a list of speakers, so a changed rule shows as a changed
 * number. The longer tests change one group or project step by step, and their later expectations
 * depend on the earlier steps. The model catalogue is shared by the whole file, and a model that
 * one test adds stays in it for those that follow.
 */
import { expect, test } from 'vitest'
import type { ArrayProject, ArraySpeaker, SubGroup } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { elementsOf } from '../prediction/elements'
import { predict } from '../prediction/prediction'
import { duplicateOf, newSubGroup } from './sub-group'
import { groupDelayOffset, groupDelayShift, resetGroupDelays, setGroupDelayOffset } from './sub-group-delay'
import { fitGridToCabinets, nearestGroupDistanceZ, subComposerArrange } from './sub-placement'
import {
  identifySubSpeakers,
  identifyTopSpeakers,
  nextSubArrayIndex,
  recommendSubCount,
  subSpeakerLabels,
} from './sub-speakers'
import { regenerateSubgrid } from './subgrid-layout'
import { autoAlignGroupToTop } from './top-alignment'

const models = presetCatalogue()
const venue = (...spk: ArraySpeaker[]): ArrayProject => ({ ...defaultProject('test', models), spk })
const box = (name: string, model = 'sub18', place = { x: 0, y: 0, z: 0 }) => newSpeaker(1, name, model, place)
const rounded = (values: readonly unknown[] = []) => values.map(value => Number(Number(value).toFixed(3)))

/**
 * Overwrites the delays after the group is built, so the noted common delay can disagree with the
 * cabinets on purpose. Left out, it is undefined.
 */
function groupWithDelays(elementDelayMs: number[], groupDelayOffsetMs?: number): SubGroup {
  const group = newSubGroup(5, elementDelayMs.length, venue(), models)
  return Object.assign(group, { elementDelayMs, groupDelayOffsetMs })
}

test('a new group stands under the TOP speakers, or before the stage without any', () => {
  const alone = newSubGroup(3, 4, venue(), models)
  expect(alone).toMatchObject({ id: 3, name: 'Sub Array 1', model: 'kx18', y: 0.3, z: 0.5 })
  expect([rounded(alone.elementX), alone.elementZ]).toEqual([
    [-1.8, -0.6, 0.6, 1.8],
    [0.5, 0.5, 0.5, 0.5],
  ])
  // The group takes the middle of both: x = (1 + 4) / 2 and z = (−1 − 2) / 2. A count that is no
  // number still gives one cabinet.
  const tops = [box('a', 'pt12', { x: 1, y: 5, z: -1 }), box('b', 'pt12', { x: 4, y: 5, z: -2 })]
  expect(newSubGroup(4, Number.NaN, venue(...tops), models)).toMatchObject({
    elementX: [2.5],
    elementZ: [-1.5],
  })
  // A delay tower stands among the seats, where no subwoofer belongs that could stand elsewhere.
  const towers = [box('c', 'pt12', { x: 9, y: 5, z: 20 }), box('d', 'pt12', { x: 3, y: 5, z: 20 })]
  // Averaged in, the two towers would pull the group to x 4.25 and z 9.25.
  expect(newSubGroup(4, 1, venue(...tops, ...towers), models)).toMatchObject({ x: 2.5, z: -1.5 })
  expect(newSubGroup(4, 1, venue(...towers), models)).toMatchObject({ x: 6, z: 20 })
  // The count is capped, so a mistyped number can't fill the project with cabinets.
  expect(newSubGroup(5, 1e9, venue(), models).elementX).toHaveLength(1000)
})

test('group numbers go on from the largest', () => {
  // Only the first two names count: case, a trailing letter or a second space rules a name out.
  // The numbers are compared as numbers, since as text "2" would come after "10".
  const names = ['Sub Array 2', 'Sub Array 10', 'sub array 40', 'Sub Array 41b', 'Sub Array  42']
  expect(nextSubArrayIndex(venue(...names.map(name => box(name))))).toBe(11)
})

test('a duplicate stands behind with the other polarity, and lives alone', () => {
  const group = groupWithDelays([1, 2], 1)
  group.elementPol = [false, true]
  const copy = duplicateOf(group, 9, 1.2, true, venue(group))
  expect(copy).toMatchObject({
    id: 9,
    name: 'Sub Array 2',
    elementPol: [true, false],
    elementDelayMs: [1, 2],
  })
  // 1.2 m behind 0.5 is −0.7, for the group and its cabinets alike. The negative distance further
  // down puts the copy in front, at 1.5.
  expect([copy.z, ...rounded(copy.elementZ)]).toEqual([-0.7, -0.7, -0.7])
  copy.subgrid.rows = 7
  expect(group.subgrid.rows).toBe(1)
  expect(duplicateOf(group, 9, -1, false, venue(group))).toMatchObject({ z: 1.5, elementPol: [false, true] })
})

test('a common delay replaces the one before and keeps the differences', () => {
  const group = groupWithDelays([0, 1.2, 2.4])
  // The targets run on the same group, each from the delays the last one left. From 5 to 3 ms
  // shifts all by −2; NaN changes nothing; −2 counts as 0 and shifts by −3.
  for (const [target, delays] of [
    [5, [5, 6.2, 7.4]],
    [3, [3, 4.2, 5.4]],
    [Number.NaN, [3, 4.2, 5.4]],
    [-2, [0, 1.2, 2.4]],
  ] as const) {
    setGroupDelayOffset(group, target)
    expect(rounded(group.elementDelayMs)).toEqual(delays)
  }
  const older = groupWithDelays([47, 49.2])
  setGroupDelayOffset(older, 0)
  expect([rounded(older.elementDelayMs), older.groupDelayOffsetMs]).toEqual([[0, 2.2], 0])
  const shifted = groupWithDelays([3, 5])
  // 3 − 10 would be −7 ms, so the common delay stops at 0 and the 2 ms between the cabinets
  // remain.
  groupDelayShift(shifted, -10)
  expect([shifted.elementDelayMs, shifted.groupDelayOffsetMs]).toEqual([[0, 2], 0])
})

test('a stale common delay never drives a cabinet below 0 ms', () => {
  const group = groupWithDelays([5, 6], 5)
  resetGroupDelays(group)
  expect([group.elementDelayMs, groupDelayOffset(group)]).toEqual([[0, 0], 0])
  // As older projects have it, and groups with a new row.
  const stored = groupWithDelays([0, 6], 5)
  // The shift is taken from the earliest cabinet, 2 − 0 = 2 ms. Taken from the noted 5 ms it would
  // be −3 and put the first cabinet below 0.
  setGroupDelayOffset(stored, 2)
  expect(stored.elementDelayMs).toEqual([2, 8])
})

test('a group is aligned to the mains, whatever else plays and however often', () => {
  const project = defaultProject('test', models)
  const [mains, , , , fill] = project.spk
  const group = newSubGroup(20, 4, project, models)
  // The spread copies the mains as they are now, so delaying or muting them later leaves these
  // three speakers alone.
  const tower = { ...mains, id: 21, name: 'Delay', z: 15, delay: 45, gain: 6 }
  // As loud as the mains, and nearer.
  const drumFill = { ...mains, id: 22, name: 'Drum fill', x: 1, z: -3, az: 180 }
  const sideFill = { ...mains, id: 23, name: 'Side fill', x: -6, z: -2, az: 90 }
  project.spk.push(tower, drumFill, sideFill, group)
  const scene = { project, models }
  // Applies the result as the group's common delay, replacing the one before. That is why a
  // repeated call has to find the same value and not add to it.
  const align = () => {
    const found = autoAlignGroupToTop(group, scene)
    setGroupDelayOffset(group, found.appliedMs)
    return [found.top, found.appliedMs.toFixed(1)]
  }
  const levelAt50Hz = () =>
    predict(
      [0, 1.2, 21.5],
      [50],
      true,
      [mains, project.spk[1], group].flatMap(s => elementsOf(s, scene)),
    )
  // Has to be measured before the first alignment, which already changes the group's delays.
  const before = levelAt50Hz()
  expect(align()).toEqual(['Array kiri', '10.0'])
  expect(levelAt50Hz()).toBeGreaterThan(before + 6)
  expect(align()).toEqual(['Array kiri', '10.0'])
  // Delayed by hand since, cabinet by cabinet.
  group.elementDelayMs = [40, 40, 40, 40]
  expect(align()).toEqual(['Array kiri', '10.0'])
  mains.delay = 5
  project.spk[1].delay = 5
  // The common delay is 10 ms here, so 15 ms shifts every cabinet by 5 and the first keeps its 3
  // ms lead over none: it stays 3 ms later than the others.
  group.elementDelayMs = [13, 10, 10, 10]
  expect(align()).toEqual(['Array kiri', '15.0'])
  expect(group.elementDelayMs.map(delay => Number(delay).toFixed(1))).toEqual([
    '18.0',
    '15.0',
    '15.0',
    '15.0',
  ])
  // A mute takes part in nothing, unless it silences every TOP speaker: then the subwoofers are tuned alone.
  mains.mute = true
  expect(align()).toEqual(['Array kanan', '15.0'])
  // Mutes the group as well, and leaves the fill as the one speaker that plays.
  for (const speaker of project.spk) speaker.mute = speaker !== fill
  expect(align()[0]).toBe('Front fill kiri')
  fill.mute = true
  expect(align()).toEqual(['Array kiri', '15.0'])
  group.elementMute = [true, true, true, true]
  expect(align()).toEqual(['Array kiri', '15.0'])

  // So far behind, the group would have to play before 0 ms; the delay stops there and the result
  // says so.
  expect(autoAlignGroupToTop(Object.assign(group, { elementZ: [-20, -20, -20, -20] }), scene)).toMatchObject({
    appliedMs: 0,
    clamped: true,
  })
  // At a delay tower it joins them for the seats beyond it.
  Object.assign(group, { elementZ: [30, 30, 30, 30] })
  Object.assign(tower, { x: 0, z: 30, gain: -6 })
  expect(autoAlignGroupToTop(group, scene).appliedMs).toBeCloseTo(98.9, 1)
  expect(() => autoAlignGroupToTop(group, { project: venue(group), models })).toThrow('Tidak ada speaker TOP')
})

test('subwoofers and TOP speakers are told apart by the band of their model', () => {
  // A model without an upper band edge counts as a TOP speaker, while a box whose model isn't in
  // the catalogue appears in neither list.
  models.set('open', { ...models.get('pt12')!, high: undefined })
  const group = groupWithDelays([0, 0])
  const project = venue(box('A'), box('B', 'open'), box('C', 'unknown'), group)
  expect(identifySubSpeakers(project, models).map(({ name }) => name)).toEqual([
    ...['A', 'Sub Array 1 #1', 'Sub Array 1 #2'],
  ])
  expect(identifyTopSpeakers(project, models).map(({ name }) => name)).toEqual(['B'])
  expect(subSpeakerLabels(project, models)).toEqual(['A', 'Sub Array 1 (2 elemen)'])
  // Two subwoofers for each four TOP speakers begun: 5 gives 4 and 13 gives 8. A missing or
  // negative count gives 0.
  expect([undefined, -1, 0, 1, 4, 5, 8, 9, 13].map(recommendSubCount)).toEqual([0, 0, 0, 2, 2, 4, 4, 6, 8])
})

test('single boxes are put in line, and a dragged group takes over its mean spacing', () => {
  const boxes = [4, 0, 2].map(x => box('', 'sub18', { x, y: 1, z: x }))
  // A spacing of 0 must leave the boxes alone: if they fell together, their order from left to
  // right would be lost for the next call.
  subComposerArrange(boxes, 0, 'x')
  subComposerArrange(boxes, 1, 'x')
  expect(boxes.map(({ x, z }) => [x, z])).toEqual([
    [3, 4],
    [1, 0],
    [2, 2],
  ])

  const group = groupWithDelays([0, 0, 0, 0])
  // The cabinets now span −1.8 to 2.4, so three gaps average 1.4 m and the middle moves to 0.6 / 4
  // = 0.15.
  group.elementX![3] = 2.4
  fitGridToCabinets(group)
  expect(group).toMatchObject({ x: 0.15, subgrid: { spacingX: 1.4, spacingZ: 1.2 } })
  Object.assign(group.subgrid, { rows: 2, perRow: 2 })
  // The rows lie at a mean z of 1.5 and 0, hence 1.5 m between them.
  group.elementZ = [1, 2, 0, 0]
  fitGridToCabinets(group)
  expect(group.subgrid.spacingZ).toBe(1.5)
})

test.each(['gradient', 'stack'] as const)(
  'a group (%s) that was moved cabinet by cabinet stays there when it grows',
  layout => {
    const group = newSubGroup(5, 4, venue(), models)
    Object.assign(group.subgrid, { layout, rows: 2 })
    regenerateSubgrid(group, models)
    const to = { x: group.elementX!.map(x => x + 5), z: group.elementZ!.map(z => z - 2) }
    Object.assign(group, { elementX: to.x, elementZ: to.z })
    // The grid has to take over the moved places before the row count changes, because the
    // cabinets are laid out anew from it.
    fitGridToCabinets(group)
    group.subgrid.rows = 3
    regenerateSubgrid(group, models)
    // The eight cabinets of the first two rows keep their places and order; the new row comes
    // after them.
    expect(rounded(group.elementX!.slice(0, 8))).toEqual(rounded(to.x))
    expect(rounded(group.elementZ!.slice(0, 8))).toEqual(rounded(to.z))
  },
)

test('the nearest other group is told with its direction', () => {
  // At z 0, the group behind is 1.5 m away and the one ahead 2 m. The sign tells the direction,
  // and neither the group itself nor a single box counts.
  const [group, behind, ahead] = [0, -1.5, 2].map(z => Object.assign(groupWithDelays([0]), { z }))
  expect(nearestGroupDistanceZ(group, venue(ahead, group, behind, box('A')))).toBe(-1.5)
  expect(nearestGroupDistanceZ(group, venue(group, box('A')))).toBeNull()
})
