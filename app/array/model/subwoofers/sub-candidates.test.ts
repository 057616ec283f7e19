/*
 * Compares the ranking of subwoofer patterns with what it promises: dots that spread from 1 to 5,
 * an order by their sum, and a project that is the same after the trials as before. A small venue
 * supplies the example project plus one group of cabinets, and each test takes a snapshot where it
 * needs to prove that nothing was written back. The comparison tries the patterns on copies,
 * whereas a direct call of the composer changes the cabinets it is given, so such a call has to
 * come after the snapshot has been compared.
 */
import { expect, test } from 'vitest'
import type { SubGroup } from '../array-project'
import { defaultProject, newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { subComposerCandidates } from './sub-candidates'
import { subComposerAuto } from './sub-composer'
import { regenerateSubgrid } from './subgrid-layout'
import { subgridUnits } from './subgrid-unit'

const models = presetCatalogue()

/** The example venue with a group of two rows and, where `back`, its rear row turned to the stage. */
function venue(back: boolean, rows = 2) {
  const project = defaultProject('test', models)
  const subgrid = { rows, perRow: 3, spacingX: 1.2, spacingZ: 0.76 }
  const group: SubGroup = { ...newSpeaker(20, 'G', 'kx18', { x: 0, y: 0.3, z: 0.5 }), subgrid }
  regenerateSubgrid(group, models)
  // Cabinets are numbered row by row with the front row first, so with three in a row the indices
  // 3 to 5 are the rear one.
  if (back) group.elementFacingBack = [0, 1, 2, 3, 4, 5].map(i => i > 2)
  // Uneven leftovers, four delays and one polarity for six cabinets, so that a trial that tidied
  // or rewrote the real group would show in the comparison with the snapshot.
  Object.assign(group, { elementDelayMs: [5, 6, 7, 5], elementPol: [true], groupDelayOffsetMs: 5 })
  project.spk.push(group)
  return { scene: { project, models }, subs: subgridUnits(group, models) }
}

test('five patterns are ranked by their dots, and the project stays as it was', () => {
  const { scene, subs } = venue(true)
  const before = structuredClone(scene.project)
  const candidates = subComposerCandidates(subs, scene, { tuneHz: 50 })
  expect(scene.project).toEqual(before)

  expect(candidates.map(({ key }) => key).sort()).toEqual([
    ...['arcdelay', 'cardioid', 'cardioidArc', 'endfire', 'maxout'],
  ])
  expect(candidates.map(({ best }) => best)).toEqual([true, false, false, false, false])
  const totals = candidates.map(({ overall }) => overall)
  expect(totals).toEqual(totals.toSorted((a, b) => b - a))
  for (const dots of ['panggungSepiDots', 'jangkauJauhDots'] as const) {
    // The lowest figure maps to 1 and the highest to 5, so both ends must occur as soon as the
    // patterns differ.
    const all = candidates.map(candidate => candidate[dots])
    expect([Math.min(...all), Math.max(...all)]).toEqual([1, 5])
  }
  const [cardioid, loudest] = ['cardioid', 'maxout'].map(goal => candidates.find(({ key }) => key === goal)!)
  // A cardioid is made to be quiet behind, and pays for it with level at the seats.
  expect(cardioid.panggungSepiDots).toBeGreaterThan(loudest.panggungSepiDots)
  expect(cardioid.jangkauJauhDots).toBeLessThan(loudest.jangkauJauhDots)
  expect(cardioid).toMatchObject({ label: 'Cardioid (cari delay)' })
  // This run writes into the real cabinets, so it stands last.
  expect(cardioid.settings).toEqual(subComposerAuto(subs, scene, { goal: 'cardioid', tuneHz: 50 }).subs)
})

test('a symmetrical pattern that leaves the sides quiet is less even than one that fills them', () => {
  const { scene, subs } = venue(true)
  const group = subs[0].group
  group.subgrid.perRow = 10
  regenerateSubgrid(group, models)
  group.elementFacingBack = Array.from({ length: 20 }, (_, i) => i > 9)
  // Evenness is measured with everything that sounds, so the other speakers have to go.
  scene.project.spk = [group]
  const candidates = subComposerCandidates(subgridUnits(group, models), scene)
  const evenness = (goal: string) => candidates.find(({ key }) => key === goal)?.rataDots
  expect(evenness('arcdelay')).toBe(5)
  expect(evenness('maxout')).toBeLessThan(3)
})

test('one row is compared in the patterns that it can form, and a refusal leaves no trace', () => {
  const { scene, subs } = venue(false, 1)
  const before = structuredClone(scene.project)
  expect(
    subComposerCandidates(subs, scene)
      .map(({ key }) => key)
      .sort(),
  ).toEqual(['arcdelay', 'maxout'])
  // The group was pushed last, so it alone remains; without a TOP speaker all five patterns
  // refuse, and the first refusal comes through.
  scene.project.spk = scene.project.spk.slice(-1)
  expect(() => subComposerCandidates(subs, scene, { anchor: 'top' })).toThrow('tidak ada speaker TOP')
  scene.project.spk = before.spk
  expect(() => subComposerCandidates(subs.slice(1, 2), scene)).toThrow(
    /^Butuh minimal 2 speaker sub untuk membandingkan pola susunan\.$/,
  )
  expect(scene.project).toEqual(before)
})

test('patterns that are all silent are all alike', () => {
  const { scene, subs } = venue(true)
  for (const speaker of scene.project.spk) speaker.mute = true
  subs[0].group.elementMute = Array(6).fill(true)
  const candidates = subComposerCandidates(subs, scene)
  // Levels of silence are minus infinity, and their difference is NaN, which fails the comparison
  // in dotsFor: each figure gets 3 dots, 3 + 3 + 3 = 9. The sort is stable, so the first goal
  // tried stays in front.
  expect(candidates.map(({ overall }) => overall)).toEqual([9, 9, 9, 9, 9])
  expect(candidates[0].key).toBe('arcdelay')
})
