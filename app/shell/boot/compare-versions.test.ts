/*
 * Checks the sign of compareVersions for longer, shorter and unreadable version texts.
 */
import { expect, test } from 'vitest'
import { compareVersions } from './compare-versions'

// In "V2.1.0" the first part is no number and counts as 0, hence −1.
test.each([
  ['2.0.10', '2.0.3', 1],
  ['2.0.3', '2.0.10', -1],
  ['2.0.3.0', '2.0.3', 0],
  ['2.1', '2.0.9', 1],
  ['V2.1.0', '2.0.3', -1],
])('%s against %s gives %i', (a, b, order) => expect(compareVersions(a, b)).toBe(order))
