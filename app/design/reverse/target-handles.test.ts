/*
 * Checks how far handles can be dragged, where a project puts them at the start, and how the Fb
 * handle changes between a closed box's resonance and a vented box's tuning. The tests share the
 * module's one `HANDLES` array, so its values are put back before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { HANDLES, handleOf, moveHandle, showResonance, showTuning, startFrom } from './target-handles'

const atStart = structuredClone(HANDLES)
// The remembered Fb place is private to the module and isn't reset here; `startFrom` or
// `showTuning` clears it.
beforeEach(() => {
  for (const [i, handle] of HANDLES.entries()) Object.assign(handle, atStart[i])
})

test.each([
  ['f3', 900, 5, 500, -3],
  ['f3', 4, -90, 20, -3],
  ['fb', 900, 5.26, 500, 5.3],
  ['spl', 300, -4.44, 1000, -4.4],
  ['hf', 100, -90, 500, -40],
  ['hf', 90_000, 90, 20_000, 12],
] as const)('the %s handle dragged to %d Hz and %d dB comes to %d Hz and %d dB', (role, f, level, fx, db) => {
  moveHandle(handleOf(role), f, level)
  expect(handleOf(role)).toMatchObject({ fx, db })
})

// A closed box gets 0.9 × 60 = 54 Hz. The 500 Hz limit holds for dragging only, so 600 stays.
test.each([
  ['a vented project', { vented: true, f3: 600, fb: 42 }, [600, 42]],
  ['a closed one, whose tuning slider means nothing', { vented: false, f3: 60, fb: 42 }, [60, 54]],
  ['a vented one that was never simulated', { vented: true, f3: 0, fb: 42 }, [50, 42]],
  ['a closed one that was never simulated', { vented: false, f3: 0, fb: 42 }, [50, 45]],
])('the target starts from %s', (_, baseline, expected) => {
  startFrom(baseline)
  expect([handleOf('f3').fx, handleOf('fb').fx]).toEqual(expected)
})

test('after a look at closed boxes the Fb handle stands where it was; another project asks for nothing of it', () => {
  const fb = handleOf('fb')
  // The second call must not remember 74 Hz as the user's choice.
  for (const resonance of [74.4, 81]) showResonance(resonance)
  expect(fb).toMatchObject({ fx: 81, db: -3 })
  showTuning()
  expect(fb).toMatchObject({ fx: 45, db: -1 })

  Object.assign(handleOf('hf'), { fx: 900, db: -12 })
  showResonance(81)
  startFrom({ vented: true, f3: 40, fb: 35 })
  showTuning()
  expect(HANDLES.map(({ fx, db }) => [fx, db])).toEqual([
    [40, -3],
    [35, -1],
    [1000, 0],
    [8000, -3],
  ])
})
