/*
 * Checks what `subDesigner` does to the project: what it refuses, how a group grows and is copied,
 * how delays are designed, how loose boxes are placed and what state it reports. The tests call it
 * by speaker names and then read the shared store `P`, the selection or `ELS`. They change those
 * globals, so the setup before each test puts back the example project with one group, and the
 * expected numbers rest on that start.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SubGroup } from '../../model/array-project'
import { ELS } from '../active-speakers'
import { addSpeaker } from '../array-interface/speakers'
import { exampleProject, P, replaceProject } from '../project-store'
import { selection } from '../selection'
import { subDesigner } from './members'

/**
 * In these tests this is the newest group: "Sub Array 1" after the setup, its copy after a
 * duplication.
 */
const last = () => P.spk.at(-1) as SubGroup

/** The example venue with "Sub Array 1", four cabinets in a row. */
beforeEach(() => {
  // No test advances the clock, so work put off with a timer doesn't run in the middle of the
  // checks.
  vi.useFakeTimers()
  // Must come before the group is added, which would otherwise be lost with the old project.
  replaceProject(exampleProject())
  subDesigner.addSubGroup(4)
})

/**
 * Ends with the full stop that `groupNamed` puts after its hint.
 */
const CABINET_HINT = ' — pilih nama grup, bukan nama kabinet satuan.'
const FLAT = /^Cardioid belum bisa dihitung: baris depan dan belakang belum cukup terpisah\./

// Each call is wrapped in a function, so that it throws inside `expect` and not while the table is
// built. A cabinet, a loose sub and a top speaker are all refused as groups; the unknown name
// fails earlier, in the search.
test.each<[string, () => unknown, string | RegExp]>([
  [
    'a row',
    () => subDesigner.addSubCardioidRow('Sub Array 1 #2'),
    `"Sub Array 1 #2" bukan grup sub (subgrid)${CABINET_HINT}`,
  ],
  [
    'a copy',
    () => subDesigner.duplicateSubGroup('Sub kiri'),
    `"Sub kiri" bukan grup sub (subgrid)${CABINET_HINT}`,
  ],
  [
    'a spacing',
    () => subDesigner.setSubgridSpacing('Sub kiri', {}),
    `"Sub kiri" bukan grup sub (subgrid)${CABINET_HINT}`,
  ],
  ['a shift', () => subDesigner.groupDelayShift('Array kiri', 1), '"Array kiri" bukan grup sub (subgrid).'],
  ['a design', () => subDesigner.runGroupAutoDelay('Array kiri'), '"Array kiri" bukan grup sub (subgrid).'],
  ['an unknown name', () => subDesigner.autoAlignGroupToTop('x'), /^Speaker "x" tidak ditemukan/],
  ['a flat cardioid', () => subDesigner.runGroupAutoDelay('Sub Array 1', 'cardioid'), FLAT],
  [
    'a flat end-fire',
    () => subDesigner.runGroupAutoDelay('Sub Array 1', 'endfire'),
    /^End-fire belum bisa dihitung: semua sub berdiri di satu baris\./,
  ],
  ['no distance', () => subDesigner.subComposerApplySpacing({ spacingM: 0 }), 'Isi jarak (m) dulu.'],
  [
    'a grid',
    () => subDesigner.subComposerApplySpacing({ spacingM: 1, names: ['Sub Array 1'] }),
    'Semua sub di sini tergabung dalam grup — atur jaraknya di "Susunan grid" pada panel grup itu sendiri.',
  ],
])('%s is refused with its text and changes nothing', (_, refused, message) => {
  const before = JSON.stringify(P)
  // A bare string would pass as a mere part of the message; an `Error` asks for the whole text.
  expect(refused).toThrow(typeof message === 'string' ? new Error(message) : message)
  expect(JSON.stringify(P)).toBe(before)
})

test('a group grows, spreads and gets a copy behind it', () => {
  expect(subDesigner.addSubCardioidRow('Sub Array 1', 0.8)).toEqual({
    name: 'Sub Array 1',
    rows: 2,
    totalElements: 8,
  })
  // -1 isn't above 0, so the depth stays at the 0.8 m that the new row brought, while 2 m is taken
  // for the width.
  expect(subDesigner.setSubgridSpacing('Sub Array 1', { spacingX: 2, spacingZ: -1 })).toMatchObject({
    ...{ spacingX: 2, spacingZ: 0.8, rows: 2, perRow: 4, totalElements: 8 },
  })
  P.zones.push({ id: 90, name: 'Zona', color: '#fff', mute: false })
  selection.sel = { kind: 'zone', id: 90 }
  // A distance of 0 counts as not given: the copy stands one row spacing, 0.8 m, behind. Polarity
  // is flipped because only an explicit `false` prevents it.
  expect(subDesigner.duplicateSubGroup('Sub Array 1', 0)).toMatchObject({
    name: 'Sub Array 2',
    spacingZ: 0.8,
  })
  expect([last().zoneId, last().elementPol?.every(Boolean), selection.sel.id]).toEqual([
    undefined,
    true,
    last().id,
  ])
})

test("a group's name stands for its cabinets, and is designed once", () => {
  // "#2" is already covered by its group, so four cabinets and one loose sub make five entries,
  // not six.
  const names = ['Sub Array 1', 'Sub Array 1 #2', 'Sub kiri']
  const { subs } = subDesigner.subComposerAuto({ goal: 'arcdelay', names })
  expect(subs.map(({ name }) => name)).toEqual([...[1, 2, 3, 4].map(n => `Sub Array 1 #${n}`), 'Sub kiri'])
  // With zeros alone the comparison below would prove nothing. It takes the fourth cabinet, index
  // 3, and turns ms into seconds.
  expect(last().elementDelayMs?.some(Boolean)).toBe(true)
  // What is shown beside the map hears the new delays at once.
  expect(ELS.findLast(({ speakerId }) => speakerId === last().id)?.delay).toBe(
    last().elementDelayMs![3]! / 1000,
  )
})

test('boxes that stand alone are put in line; groups keep their grid', () => {
  const places = () =>
    P.spk.filter(({ name }) => name.startsWith('Sub ') && name !== 'Sub Array 1').map(placeOf)
  // Rounds to millimetres, so that floating-point remainders don't fail the comparison.
  const placeOf = ({ x, z }: { x: number; z: number }) => [x, z].map(metres => Number(metres.toFixed(3)))
  const inDepth = (spacingM: number) => () => subDesigner.subComposerApplySpacing({ spacingM, axis: 'z' })
  // One on the left and one on the right make no pattern.
  expect(inDepth(1)).toThrow('minimal 2 sub lepas')
  for (const [name, x] of [
    ['Sub kiri 2', -5],
    ['Sub kanan 2', 5],
  ] as const) {
    addSpeaker({ model: 'sub18', name, x, y: 0.3, z: -0.6 })
  }
  expect(inDepth(3.1)).toThrow('paling jauh 3 m')
  // Each side's pair keeps its centre, x = (-4 - 5) / 2 = -4.5 and z = -0.6. A spacing of 3 puts
  // it at -0.6 ± 1.5, then 1 at -0.6 ± 0.5.
  for (const [spacingM, front, rear] of [
    [3, 0.9, -2.1],
    [1, -0.1, -1.1],
  ]) {
    expect(inDepth(spacingM)()).toEqual({ movedCount: 4, skippedGroupedCount: 4 })
    expect(places()).toEqual([
      [-4.5, rear],
      [4.5, rear],
      [-4.5, front],
      [4.5, front],
    ])
  }
  // Without an axis all four form one row across, centred on x = 0.
  subDesigner.subComposerApplySpacing({ spacingM: 2 })
  expect(places().sort(([a], [b]) => a - b)).toEqual([-3, -1, 1, 3].map(x => [x, -0.6]))
})

test('the assistant reads how every subwoofer stands', () => {
  subDesigner.runGroupAutoDelay('Sub Array 1', 'arcdelay')
  const { groups, ...others } = subDesigner.getSubDesignerState()
  expect(others).toEqual({
    standaloneSubs: [
      { name: 'Sub kiri', model: 'sub18', x: -4, z: -0.6, delay: 0, pol: false },
      { name: 'Sub kanan', model: 'sub18', x: 4, z: -0.6, delay: 0, pol: false },
    ],
    topArraysCount: 4,
    recommendedSubCount: 2,
  })
  expect(groups).toMatchObject([{ name: 'Sub Array 1', totalElements: 4, lastAutoDelayResult: null }])
})
