import { expect, test } from 'vitest'
import { PRESETS } from '../app/design/driver-presets'
import { driverParams } from '../app/design/simulation-request'
import { exampleDesign } from '../server/acoustics/example-design'
import { exampleSystem, HORN } from '../server/acoustics/multiway/example-groups'
import { simulateMultiway } from '../server/acoustics/multiway/simulate-multiway'
import { simulate } from '../server/acoustics/simulate'

/** dB SPL at 1 m of a piston in a large baffle: p = ρ ω² S x / (2π √2), with the peak stroke x in m. */
const pistonLevel = (area: number, stroke: number, frequency: number) =>
  20 *
  Math.log10((1.204 * (2 * Math.PI * frequency) ** 2 * area * stroke) / (2 * Math.PI * Math.SQRT2) / 20e-6)

test.each(Object.entries(PRESETS))(
  '%s moves as far as its level needs, and no further than it can',
  (_, preset) => {
    const values: Record<string, number> = preset
    const driver = driverParams(id => String(values[id]))
    const box = { type: 'sealed', volume: driver.Vas } as const
    const { frequencies, spl, excursion, metrics } = simulate(exampleDesign({ driver, box }))

    const atF3 = frequencies.findIndex(frequency => frequency >= metrics.f3)
    const [frequency, level] = [frequencies[atF3], spl[atF3]]
    expect(pistonLevel(driver.Sd, excursion[atF3] / 1000, frequency)).toBeCloseTo(level, 0)
    // Leaks and the rounding of both figures make up some tenths of a decibel.
    const atMaximum = level + metrics.maxSPL - metrics.maxSPL_1W
    expect(atMaximum).toBeLessThan(pistonLevel(driver.Sd, driver.Xmax, frequency) + 0.3)
  },
)

test("a port's air is as fast as the level at the tuning needs", () => {
  const { frequencies, spl, metrics } = simulate(exampleDesign({ driver: { Pe: 100 } }))
  const level = spl[frequencies.findIndex(frequency => frequency >= 42)] + 20
  const stroke = (metrics.portRecommendation?.velocity ?? 0) / (2 * Math.PI * 42)
  // The air is fastest a little below the tuning, and the cone has a small share in the level.
  expect(Math.abs(pistonLevel(Math.PI * 0.035 ** 2, stroke, 42) - level)).toBeLessThan(1)
})

test.each(Object.keys(PRESETS).filter(key => PRESETS[key].SPL1W > 105))(
  '%s on a horn gets its rated power from 1600 Hz',
  key => {
    const values: Record<string, number> = PRESETS[key]
    const { Cms: _, ...driver } = driverParams(id => String(values[id]))
    const group = { driver, box: { volume: 1 }, horn: HORN, crossoverLow: 1600 }
    const { frequencies, combinedSPL, metrics } = simulateMultiway(exampleSystem([group]))
    const raised = metrics.combinedMaxSPL_curve.map(({ spl }, i) => spl - combinedSPL[i])
    const least = Math.min(...raised.filter((_, i) => frequencies[i] >= 1600))
    expect(least).toBeCloseTo(10 * Math.log10(driver.Pe), 1)
  },
)
