/*
 * Checks the panel resonances and the volumes of a shell against hand-calculated plates and boxes.
 * The helpers start from the example design with bracing and damping switched off, so that a row
 * shows the effect of its own changes alone. Absolute frequencies are pinned for two plates; the
 * other cases compare one shell with another.
 */
import { describe, expect, test } from 'vitest'
import type { Shell } from '../../../contract/simulation'
import { exampleDesign } from '../example-design'
import { innerVolume, volumeWarning } from '../shell'
import { panelResonances } from './panel-resonance'

const shell = (changes: Partial<Shell> = {}) =>
  exampleDesign({ options: { bracing: 'none', damping: 'none', ...changes } }).options
/**
 * The front comes first in the list, whether or not it shares its entry with the back.
 */
const front = (changes: Partial<Shell>) => panelResonances(shell(changes))[0].freq

// a and b are one field in m: 350 × 600 mm outside less two 18 mm walls gives 0.314 × 0.564. The
// brace halves the height of the low panel, (300 − 36) / 2 = 132 mm.
test.each<[string, Partial<Shell>, number, number]>([
  ['a panel', {}, 0.314, 0.564],
  ['a low panel with an H-brace, which lies flat,', { W: 900, H: 300, bracing: 'single' }, 0.864, 0.132],
])('%s rings where a supported plate does', (_what, changes, a, b) => {
  // 18 mm MDF: f = π/2 (1/a² + 1/b²) √(E h² / 12 ρ (1 − ν²))
  const plate = Math.sqrt((3.5e9 * 0.018 ** 2) / (12 * 750 * (1 - 0.3 ** 2)))
  // h² stands for h³ / h, which holds only while the panel carries nothing but its own weight. The
  // first row comes to 246 Hz, the second to 1086 Hz.
  expect(front(changes)).toBe(Math.round((Math.PI / 2) * (1 / a ** 2 + 1 / b ** 2) * plate))
})

test.each<[string, Partial<Shell>, Partial<Shell>]>([
  ['birch is stiffer than MDF', { material: 'mdf' }, { material: 'birch' }],
  ['a thicker wall', { wallThick: 18 }, { wallThick: 25 }],
  ['an H-brace', { bracing: 'none' }, { bracing: 'single' }],
  ['two H-braces', { bracing: 'single' }, { bracing: 'double' }],
  ['a frame along the edges', { bracing: 'none' }, { bracing: 'perimeter' }],
  ['no mass layer', { massLoadingKgM2: 5 }, { massLoadingKgM2: 0 }],
  ['no bitumen', { damping: 'bitumen' }, { damping: 'none' }],
])('%s rings higher', (_what, lower, higher) => {
  expect(front(higher)).toBeGreaterThan(front(lower))
})

describe('box shapes', () => {
  const names = (changes: Partial<Shell>) => panelResonances(shell(changes)).map(panel => panel.name)

  test('front and back are one entry only when they are equal', () => {
    expect(names({})).toEqual(['Front/Back', 'Side', 'Top/Bottom'])
    // One shape for each way to differ: a lower back, a wider back, a narrower front.
    for (const shape of [{ tiltDeg: 8 }, { taperDeg: -8 }, { noseLengthMm: 150, noseWidthMm: 100 }]) {
      expect(names(shape)).toEqual(['Front', 'Back', 'Side', 'Top/Bottom'])
    }
  })

  test('a smaller back rings higher than the front, a larger one lower', () => {
    const [wedgeFront, wedgeBack] = panelResonances(shell({ tiltDeg: 20 }))
    expect(wedgeBack.freq).toBeGreaterThan(wedgeFront.freq)
    const [flaredFront, flaredBack] = panelResonances(shell({ taperDeg: -20 }))
    expect(flaredBack.freq).toBeLessThan(flaredFront.freq)
  })

  test.each<[number, Partial<Shell>]>([
    [314 * 564 * 364, {}],
    [314 * 535.89 * 364, { tiltDeg: 8 }],
    [285.89 * 564 * 364, { taperDeg: 8 }],
    [267.125 * 564 * 364, { noseLengthMm: 150, noseWidthMm: 100 }],
  ])('%d mm³ inside', (cubicMillimetres, changes) => {
    expect(innerVolume(shell(changes))).toBeCloseTo(cubicMillimetres / 1e6, 2)
  })
})

// For 60 L, 59.4 to 69 L passes. With 38 L in the port the needed volume is 278 L: without that
// share, 285 L would count as too large for 240 L, and a shell of 240 L would pass.
test('the shell is compared with the simulated volume', () => {
  expect(volumeWarning(64, 60)).toBe('')
  expect(volumeWarning(50, 60)).toContain('less than the 60.0 L')
  expect(volumeWarning(90, 60)).toContain('more than the 60.0 L')
  expect(volumeWarning(285, 240, 38)).toBe('')
  expect(volumeWarning(240, 240, 38)).toContain(
    'less than the 240.0 L of this design and the 38.0 L in its port',
  )
})
