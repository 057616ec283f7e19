import type { MultiwayMetrics } from '../../../contract/multiway-result'
import { LAST_SPEED } from '../../../core/limits'
import type { Pressure } from '../loudspeaker'
import { curveOf, FREQUENCIES, levelAt, levels, roundedHalfUp } from '../results/curves'
import { portFlow } from '../results/limits'
import type { Band } from './band'
import { highestLevel } from './highest-level'
import type { Passband } from './passband'
import { scaled, sum } from './pressure'

type Limit = MultiwayMetrics['combinedMinSPL_limitingFactor']
type MaximumLevel = Pick<
  MultiwayMetrics,
  keyof MultiwayMetrics & (`combinedM${'ax' | 'in'}SPL${string}` | `balanced${string}`)
>

const NOTE =
  'At 1 m in half space, one frequency at a time: each group gets its rated power through its filters, whatever its ' +
  `gain, and is held back where its cone would pass Xmax or the air in its port ${LAST_SPEED} m/s; then the groups ` +
  'are summed with their phases. The curve holds the narrow resonance of a port as an open pipe, the highest level ' +
  "doesn't. Heating of the voice coils, distortion, the amplifier's own limit and the gain of " +
  'a room are not included.'

/** The voltage that each limit allows before the filters, as a multiple of that of 1 W. */
function allowedDrives({ box, filters }: Band, i: number): Record<Limit, number> {
  const { driver, cabinet, response, ratedPower } = box
  const { magnitude } = filters[i]
  const airSpeed = cabinet.port ? portFlow(response, cabinet.port)[i] / cabinet.port.area : 0
  return {
    thermal: Math.sqrt(ratedPower),
    excursion: driver.excursion / (response.excursion[i] * magnitude),
    port: LAST_SPEED / (airSpeed * magnitude),
  }
}

function limitAt(band: Band, i: number): Limit {
  const { thermal, excursion, port } = allowedDrives(band, i)
  if (thermal <= Math.min(excursion, port)) return 'thermal'
  return excursion <= port ? 'excursion' : 'port'
}

/** How far the bands that begin lower can rise from the 1 W and the gains of the design to their rated power. */
const riseOfLower = ({ group }: Band, bands: readonly Band[]) =>
  Math.min(
    ...bands
      .filter(other => other.group.crossoverLow < group.crossoverLow)
      .map(({ box, gain }) => Math.sqrt(box.ratedPower) / gain),
  )

function atItsLimit(band: Band, highestRise = Number.POSITIVE_INFINITY) {
  const rises = curveOf(FREQUENCIES.length, i => {
    const { thermal, excursion, port } = allowedDrives(band, i)
    return Math.min(highestRise, Math.min(thermal, excursion, port) / band.gain)
  })
  return scaled(band.sound.front, rises)
}

/** As if only its rated power held it back. */
const atRatedPower = ({ box, gain, sound }: Band) =>
  scaled(
    sound.front,
    FREQUENCIES.map(() => Math.sqrt(box.ratedPower) / gain),
  )

/** The place in the passband where a curve is lowest, and the band that is loudest there. */
function weakestPoint(
  curve: readonly number[],
  bands: readonly Band[],
  pressures: readonly Pressure[],
  { first, last }: Passband,
): { i: number; band: Band } {
  const i = curve.indexOf(Math.min(...curve.slice(first, last + 1)), first)
  const shares = pressures.map(pressure => levelAt(pressure, i))
  return { i, band: bands[shares.indexOf(Math.max(...shares))] }
}

const pointsOf = (curve: readonly number[]) =>
  curve.map((level, i) => ({ freq: FREQUENCIES[i], spl: roundedHalfUp(level, 2) }))

/** What the bands reach together on the front axis, each at its limit, and what they reach in balance. */
export function maximumLevel(bands: readonly Band[], passband: Passband): MaximumLevel {
  const pressures = bands.map(band => atItsLimit(band))
  const balanced = bands.map(band => atItsLimit(band, riseOfLower(band, bands)))
  const curve = levels(sum(pressures))
  const highest = highestLevel(bands, pressures)
  const weakest = weakestPoint(curve, bands, pressures, passband)
  const powered = bands.map(atRatedPower)
  // Bands that cancel each other are louder where one of them is held back.
  const byPower = levels(sum(powered)).map((level, i) => Math.max(level, curve[i]))
  const weakestByPower = weakestPoint(byPower, bands, powered, passband)
  return {
    combinedMaxSPL_dB: roundedHalfUp(highest.level, 1),
    combinedMaxSPL_freqHz: highest.frequency,
    combinedMaxSPL_curve: pointsOf(curve),
    combinedMaxSPL_note: NOTE,
    balancedMaxSPL_dB: roundedHalfUp(highestLevel(bands, balanced).level, 1),
    balancedMaxSPL_curve: pointsOf(levels(sum(balanced))),
    combinedMinSPL_dB: roundedHalfUp(curve[weakest.i], 1),
    combinedMinSPL_freqHz: FREQUENCIES[weakest.i],
    combinedMinSPL_limitingGroup: weakest.band.group.label,
    combinedMinSPL_limitingFactor: limitAt(weakest.band, weakest.i),
    combinedMinSPL_byPower: {
      spl: roundedHalfUp(byPower[weakestByPower.i], 1),
      freq: FREQUENCIES[weakestByPower.i],
      group: weakestByPower.band.group.label,
    },
  }
}
