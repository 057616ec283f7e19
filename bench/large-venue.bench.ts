/*
 * Times the coverage map of two large venues, first from nothing and then after each of a series
 * of edits. The `PlaneLevels` of a venue live through all its maps, so the later figures show what
 * an edit costs once a map has been made. The edits change the project in place and add up, so
 * their order is part of what is measured.
 */
import type { ArrayProject } from '../app/array/model/array-project'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { coveragePlanes, pointsOver, roomFor } from '../app/array/model/maps/coverage-planes'
import { PlaneLevels } from '../app/array/model/maps/plane-levels'
import { activeElements } from '../app/array/model/prediction/elements'
import { bandFreqs } from '../app/array/model/prediction/prediction'
import { festival } from './festival'

// Each figure is taken once: a whole map takes seconds, and the first edit of a speaker costs more than its next.

const freqs = bandFreqs('bb')

const print = (name: string, ms: number, beside: string) =>
  console.log(`${name.padEnd(64)} ${ms.toFixed(0)} ms  (${beside})`)

/** Edits are timed to the levels of their first picture, and held against a whole map of as many points. */
function measureVenue(title: string, project: ArrayProject): void {
  const planes = coveragePlanes(project)
  const grids = planes.map(plane => pointsOver(plane, 0.25))
  const maps = planes.map(
    (plane, i) => new PlaneLevels(grids[i], { freqs, coherent: true }, roomFor(plane, planes)),
  )
  const elementsNow = () => activeElements({ project, models: MODELS })
  // `first` is run to its end, and the last share it yields tells how much of the plane has
  // levels: 0.25 of a 400 × 400 grid counts as 40,000 points. A plane that yields nothing counts
  // as none.
  const map = () => {
    const start = performance.now()
    const elements = elementsNow()
    const shares = maps.map(levels => [...levels.first(elements)].at(-1) ?? 0)
    const points = grids.reduce((sum, { nx, nz }, i) => sum + Math.round(shares[i] * nx * nz), 0)
    return { ms: performance.now() - start, points }
  }

  const count = grids.reduce((sum, { nx, nz }) => sum + nx * nz, 0)
  const cabinets = elementsNow().length
  console.log(`${title} at 0.25 m, broadband: ${count} points, ${cabinets} cabinets`)
  const whole = map()
  // There are 1e6 ns in a millisecond: 2000 ms for 128 cabinets, 100,000 points and 10 frequencies
  // would be 15.6 ns each.
  const each = (whole.ms * 1e6) / (cabinets * whole.points * freqs.length)
  print(
    `map of ${whole.points} points from nothing`,
    whole.ms,
    `${each.toFixed(1)} ns per cabinet, point and frequency`,
  )

  // This relies on the order in `festival`, where the flown arrays come first and the fills last.
  const [flown] = project.spk
  const [fill, otherFill] = project.spk.slice(-2)
  for (const [name, speaker, edit] of [
    ["a fill's gain", fill, { gain: -3 }],
    ['the same again', fill, { gain: -4 }],
    ['another fill moved', otherFill, { x: 17 }],
    ['a flown array of 16 moved', flown, { y: 15 }],
    ['the same muted', flown, { mute: true }],
  ] as const) {
    Object.assign(speaker, edit)
    const { ms } = map()
    // An edit is held against the part of the whole map that its cabinets account for. For 16 of
    // 128 cabinets and a map of 4000 ms the share is 500 ms, so the limit is 1500 ms.
    const share = (whole.ms * (speaker.n ?? 1)) / cabinets
    print(`${name} (under 3 shares)`, ms, `${(ms / share).toFixed(1)} times its share of that`)
  }
}

measureVenue('A festival', festival())
// A second call is needed because the first project has been edited by now. Only the room and the
// audience are replaced, so the splay angles stay those found for the festival's own audience.
measureVenue('Its rig on the largest floor', {
  ...festival(),
  room: { w: 200, l: 300, h: 20, stage: 40 },
  aud: { w: 200, z0: 0, z1: 300, ear: 1.6, rake: 0 },
})
