/*
 * Checks how the front and side entries are picked from a list of panel resonances, and which risk
 * and advice a frequency and a lining lead to.
 */
import { expect, test } from 'vitest'
import { frontAndSide, panelRow } from './panel-resonances'

test('front and side are found by name, where there is a back panel too', () => {
  const [front, back, side, top] = ['Front', 'Back', 'Side', 'Top/Bottom'].map(name => ({ name, freq: 100 }))
  expect(frontAndSide([front, back, side, top])).toEqual([front, side])
  // With the side listed first, picking by position would swap the two.
  expect(frontAndSide([side, { name: 'Front/Back', freq: 90 }])).toEqual([
    { name: 'Front/Back', freq: 90 },
    side,
  ])
  expect(frontAndSide([])).toEqual([undefined, undefined])
})

// 199/200 and 499/500 Hz sit on either side of the risk limits. An unknown lining counts with the
// foam's effect but isn't called foam.
test.each([
  [150, 'none', '🔴 HIGH', 'Bracing WAJIB + Bitumen pad (saat ini tanpa damping, 10%)'],
  [199, 'wool', '🔴 HIGH', 'Bracing WAJIB (damping Acoustic Wool sudah optimal)'],
  [200, 'foam', '🟡 MED', 'Sudah cukup (Acoustic Foam, 92%)'],
  [499, 'polyester', '🟡 MED', 'Tingkatkan damping — saat ini Polyester Fill (70%)'],
  [500, 'polyester', '🟢 LOW', 'Cukup (Polyester Fill)'],
  [900, 'none', '🟢 LOW', 'Tingkatkan damping — saat ini tanpa damping (10%)'],
  [900, 'unknown', '🟢 LOW', 'Cukup (damping saat ini)'],
])('a panel at %i Hz lined with %s', (freq, damping, risk, advice) => {
  expect(panelRow({ name: 'Side', freq }, damping, 'LF')).toMatchObject({ panel: '[LF] Side', risk, advice })
})
