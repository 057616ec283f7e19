import { magnitudeOfDb } from '../../../core/signal/decibels'
import type { CabinetDesign } from '../cabinet'
import type { DataSheet } from '../driver'
import { type Filtered, filtersAt } from '../linkwitz-riley'
import type { Pressure, Response } from '../loudspeaker'
import { impossible } from '../plausible'
import { FREQUENCIES } from '../results/curves'
import { calmingFactors } from '../results/resonances'
import { type SolvedCabinet, solvedCabinet } from '../solved-cabinet'
import { demandGroup, type Group, groupName, naming, quantityOf } from './checked-groups'
import { type Direction, inEachDirection, type Place, placesOf, travelTimes } from './directions'
import { loadsFrom } from './horn'
import { arriving, product, silence, sum } from './pressure'

/** What distant listeners on four sides hear, referred to 1 m. */
export type Sound = Record<Direction, Pressure>

/** A driver group, solved: 1 W into all its drivers together, then its gain, filters, polarity, places and delay. */
export interface Band {
  group: Group
  /** What texts call it. */
  name: string
  box: SolvedCabinet
  places: Place[]
  /** The gain trim as a factor. */
  gain: number
  /** Over `FREQUENCIES`, as are the two sounds. */
  filters: Filtered[]
  /** As well: what takes the narrow resonances out of the box's sound. */
  calming: number[]
  /** All but the group's delay, which can then be changed by turning phases alone. */
  undelayed: Sound
  sound: Sound
}

type Source = Pick<Band, 'group' | 'places' | 'gain'>

/** Throws a `Refusal` that names the first group which can't be computed. */
export function bandsOf(groups: readonly Group[], build: CabinetDesign['options']): Band[] {
  if (groups.every(group => group.mute)) {
    throw impossible({
      id: 'Semua grup di-mute: minimal satu harus berbunyi.',
      en: 'Every group is muted: at least one should play.',
    })
  }
  return groups.map((group, i) => {
    const name = groupName(group.label, i)
    const box = naming(name, () => solvedBox(group, build))
    const source = { group, places: placesOf(group), gain: magnitudeOfDb(group.gainDb) }
    const filters = filtersOver(group, FREQUENCIES)
    const undelayed = radiated(source, box.response, filters)
    const sound = delayed(undelayed, FREQUENCIES, group.delayMs)
    return { ...source, name, box, filters, calming: calmingFactors(box.spl), undelayed, sound }
  })
}

function solvedBox(group: Group, options: CabinetDesign['options']): SolvedCabinet {
  demandGroup(group)
  const { type, volume, tuningFreq, internal } = group.box
  return solvedCabinet(asOneDriver(group), {
    box: {
      type: type === 'ported' ? 'ported' : 'sealed',
      volume,
      tuningFreq,
      internal: internal ?? undefined,
    },
    port: group.port,
    options,
  })
}

/**
 * Equal drivers in one box move as one driver of their whole area, with the same resonance and Qs. Doubling them
 * doubles the efficiency; the wiring decides only what the amplifier sees.
 */
function asOneDriver(group: Group): DataSheet {
  const { driver } = group
  const count = quantityOf(group)
  const load = group.wiring === 'series' ? count : 1 / count
  return {
    ...driver,
    Vas: driver.Vas * count,
    Sd: driver.Sd * count,
    Pe: driver.Pe * count,
    Re: driver.Re * load,
    Le: driver.Le * load,
    SPL_1W: driver.SPL_1W + 10 * Math.log10(count),
    hornFrom: group.horn ? loadsFrom(group.horn) : undefined,
  }
}

const filtersOver = (group: Group, frequencies: Float64Array) =>
  [...frequencies].map(frequency => filtersAt(group, frequency))

function radiated({ group, places, gain }: Source, response: Response, filters: Filtered[]): Sound {
  const drive = group.polarity === 'inverted' ? -gain : gain
  const signal = silence(filters.length)
  filters.forEach(({ magnitude, phase }, i) => {
    signal.pressureRe[i] = drive * magnitude * Math.cos(phase)
    signal.pressureIm[i] = drive * magnitude * Math.sin(phase)
  })
  const pressure = product(response, signal)
  return inEachDirection(direction =>
    product(pressure, arriving(response.frequencies, travelTimes(places, direction))),
  )
}

export function delayed(sound: Sound, frequencies: Float64Array, delayMs: number): Sound {
  if (delayMs === 0) return sound
  const turn = arriving(frequencies, [delayMs / 1000])
  return inEachDirection(direction => product(sound[direction], turn))
}

/** The same band with another delay in place of its own. */
export const withDelay = (band: Band, delayMs: number): Band => ({
  ...band,
  group: { ...band.group, delayMs },
  sound: delayed(band.undelayed, FREQUENCIES, delayMs),
})

/** The band's sound without its delay at frequencies of one's choice: a corner lies between those of the curves. */
export const undelayedAt = (band: Band, frequencies: Float64Array): Sound =>
  radiated(band, band.box.loudspeaker.respond(frequencies), filtersOver(band.group, frequencies))

export const together = (sounds: readonly Sound[]): Sound =>
  inEachDirection(direction => sum(sounds.map(sound => sound[direction])))
