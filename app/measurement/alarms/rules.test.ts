/*
 * Tests which state a level earns under a set of rules, including the fallback to one dBFS
 * threshold, and how stored rules are cleaned up on reading.
 */
import { expect, test } from 'vitest'
import { cardStateFor, type NewRule, rulesIn } from './rules'

/**
 * Microphone 2 falls under both LAfast rules: at 98 the first merely warns, but the second's limit
 * of 90 is passed, so 'limit' wins.
 */
const rules: NewRule[] = [
  { metric: 'LAfast', micId: null, warnDb: 97, limitDb: 100 },
  { metric: 'LAfast', micId: 2, warnDb: 80, limitDb: 90 },
  { metric: 'Peak', micId: 2, warnDb: 100, limitDb: 110 },
  { metric: 'PeakHz', micId: null, warnDb: 1, limitDb: 2 },
]

test.each([
  ['LAfast', 1, true, 96.99, null],
  ['LAfast', 1, true, 97, 'warn'],
  ['LAfast', 1, true, 100, 'limit'],
  ['LAfast', 2, true, 98, 'limit'],
  ['LAfast', 1, false, 120, null],
  // Named by a rule, though for another microphone: no falling back.
  ['Peak', 1, true, 120, null],
  ['RMS', 1, true, 99.9, null],
  ['RMS', 1, true, 100, 'warn'],
  ['RMS', 1, false, -20, 'warn'],
  ['PeakHz', 1, true, 1000, null],
] as const)('%s of microphone %d, calibrated %s, at %d: %s', (metric, id, calibrated, db, state) => {
  // With an offset of 120, a calibrated RMS of 100 is -20 dBFS and just warns; 99.9 is -20.1 and
  // doesn't. Uncalibrated, -20 is compared as it stands.
  expect(cardStateFor(rules, -20, metric, { id, calibrated, calOffsetDb: 120 }, db)).toBe(state)
})

test('what is no rule is dropped, and a missing level is never reached', () => {
  // 'constructor' is a name that plain objects inherit, so a careless lookup would take it for a
  // metric.
  const stored = [
    null,
    5,
    { metric: 'constructor' },
    { metric: 'RMS', micId: '2', warnDb: null, limitDb: '100' },
  ]
  expect(rulesIn(stored)).toEqual([{ metric: 'RMS', micId: 2, warnDb: Number.NaN, limitDb: 100 }])
})
