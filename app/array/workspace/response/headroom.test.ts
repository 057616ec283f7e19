/*
 * Checks that headroom falls by the gains in play, with the store's first speakers altered and the
 * global that supplies processing gains stubbed.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { P } from '../project-store'
import { speakerHeadroomRows } from './headroom'

afterEach(() => vi.unstubAllGlobals())

test("a speaker's headroom counts every gain that the map plays, those of its loudest cabinet included", () => {
  const [left, right, sub] = P.spk
  left.gain = 0.3
  right.elementGainDb = [-3, 4]
  sub.gain = -2
  const processing = { gainDb: -0.1 }
  vi.stubGlobal('QuorselSystemSync', {
    getOutputForSpeaker: (id: number) =>
      id === left.id ? { processing } : id === sub.id ? { processing: { gainDb: 7 } } : null,
  })
  const headroom = Object.fromEntries(speakerHeadroomRows().map(({ name, headroomDb }) => [name, headroomDb]))
  // The sub has -2 + 7 = 5 dB, the left 0.3 - 0.1 = 0.2. Name keys keep insertion order, so this
  // checks the sorting too.
  expect(Object.entries(headroom).slice(0, 4)).toEqual([
    [sub.name, -5],
    [right.name, -4],
    [left.name, -0.2],
    ['Sub kanan', 0],
  ])
})
