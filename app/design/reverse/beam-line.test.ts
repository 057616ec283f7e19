/*
 * Checks the line chosen for a width against the venue's own prediction: venueBeam hangs the same
 * cabinets in a project, samples the level around them and measures the beam, which must agree
 * with lineFor's within 1°.
 */
import { expect, test } from 'vitest'
import { toRadians } from '../../../core/geometry/angles'
import { defaultProject, newSpeaker } from '../../array/model/default-project'
import type { LoudspeakerModel } from '../../array/model/loudspeakers/loudspeaker-model'
import { elementsOf } from '../../array/model/prediction/elements'
import { predict } from '../../array/model/prediction/prediction'
import { DEFAULT_CABINET, lineFor } from './beam-line'

const SMALL = { ...DEFAULT_CABINET, elH: 0.35 }

/** Degrees within 6 dB of the loudest direction, as the venue predicts the hung line 1 km away. */
function venueBeam(cabinet: LoudspeakerModel, n: number, splay: number): number {
  const models = new Map([['own', cabinet]])
  const splays = Array<number>(n - 1).fill(splay)
  const line = newSpeaker(1, '', 'own', { x: 0, y: 0, z: 0, n, splays })
  const elements = elementsOf(line, { project: defaultProject('', models), models })
  const levels = Array.from({ length: 1800 }, (_, i) => {
    // Steps of 0.1° over 180°, centred on the middle cabinet's axis. Nine cabinets at 10° point
    // 40° down in the middle, so the scan runs from −130° to 49.9°.
    const angle = toRadians(i / 10 - 90 - ((n - 1) * splay) / 2)
    return predict([0, 1000 * Math.sin(angle), 1000 * Math.cos(angle)], [1000], true, elements)
  })
  const loudest = Math.max(...levels)
  // Ten samples make a degree, so the count divided by 10 is the width.
  return levels.filter(level => level >= loudest - 6).length / 10
}

test.each([
  [60, DEFAULT_CABINET, 1, 0],
  [180, DEFAULT_CABINET, 1, 0],
  [20, DEFAULT_CABINET, 2, 0],
  [10, DEFAULT_CABINET, 4, 0],
  [5, DEFAULT_CABINET, 8, 0],
  [33, SMALL, 2, 5],
  [90, SMALL, 9, 10],
])('a beam of %d° takes the line that the venue predicts nearest to it', (width, cabinet, N, splay) => {
  const line = lineFor(width, cabinet)
  expect([line.N, line.splay]).toEqual([N, splay])
  expect(Math.abs(venueBeam(cabinet, N, splay) - line.beam)).toBeLessThan(1)
})
