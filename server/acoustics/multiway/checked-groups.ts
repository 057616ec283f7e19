import type * as v from 'valibot'
import { GroupPayload, type MultiwayRequest } from '../../../contract/multiway-request'
import { isRecord } from '../../../core/is-record'
import { inLanguage } from '../../language'
import { checked, Refusal } from '../../refusal'
import { demand, demandDriver, impossible } from '../plausible'

/** A request and its groups as they are behind the door, with every default filled in. */
export type Design = v.InferOutput<typeof MultiwayRequest>
export type Group = Design['groups'][number]

/** What a text calls a group; one without a label goes by its number. */
export const groupName = (label: unknown, index: number): string =>
  typeof label === 'string' && label ? `"${label}"` : `no. ${index + 1}`

/** Does some work on one group, and says in a refusal which group it is about. */
export function naming<Result>(name: string, work: () => Result): Result {
  try {
    return work()
  } catch (error) {
    throw error instanceof Refusal
      ? new Refusal(`${inLanguage({ id: 'Grup', en: 'Group' })} ${name}: ${error.message}`, error.status)
      : error
  }
}

/** As `checked`, but a malformed group is called by its label, which is all that the user knows it by. */
export function checkedWithGroups<Schema extends v.GenericSchema>(schema: Schema, request: unknown) {
  const groups: unknown[] = isRecord(request) && Array.isArray(request.groups) ? request.groups : []
  groups.forEach((group, i) => {
    if (isRecord(group)) naming(groupName(group.label, i), () => checked(GroupPayload, group))
  })
  return checked(schema, request)
}

export const quantityOf = (group: Group): number => Math.round(group.quantity || 1)

export function demandDelay(delayMs: number): void {
  demand('Delay', delayMs, { what: 'the delay of the signal', unit: 'ms', low: -1000, high: 1000 })
}

/** Throws unless the group can be computed. Volume, tuning, port and chain are asked for where the box needs them. */
export function demandGroup(group: Group): void {
  demand('Quantity', group.quantity || 1, { what: 'the number of equal drivers', low: 1, high: 64 })
  demandDriver(group.driver)
  // One driver alone is then judged at 1 W; here that would pass for the system's maximum, and fill a venue.
  demand('Pe', group.driver.Pe, { what: 'the rated power', unit: 'W', low: 0.001, high: 1_000_000 })
  demandFilters(group)
  demand('Gain', group.gainDb, { what: 'the trim of the level', unit: 'dB', low: -100, high: 60 })
  demandDelay(group.delayMs)
  demandPlaces(group)
  if (group.horn) demandHorn(group.horn)
}

function demandFilters({ crossoverLow, crossoverHigh, crossoverOrder }: Group): void {
  const corner = { unit: 'Hz', low: 1, high: 100_000 }
  if (crossoverLow) demand('Crossover Low', crossoverLow, { what: 'the high-pass corner', ...corner })
  if (crossoverHigh) demand('Crossover High', crossoverHigh, { what: 'the low-pass corner', ...corner })
  if (crossoverOrder !== 2 && crossoverOrder !== 4) {
    throw impossible({
      id: `Orde crossover ${crossoverOrder}: seharusnya 2 atau 4.`,
      en: `Crossover order is ${crossoverOrder}: it should be 2 or 4.`,
    })
  }
}

function demandPlaces(group: Group): void {
  const distance = { unit: 'mm', low: -100_000, high: 100_000 }
  for (const { acousticOffset, lateralOffset } of [group, ...(group.array?.units ?? [])]) {
    demand('Acoustic Offset', acousticOffset, { what: 'a place in depth', ...distance })
    demand('Lateral Offset', lateralOffset, { what: 'a place to the side', ...distance })
  }
  demand('Spacing', group.array?.spacingMm ?? 0, { what: 'the step from unit to unit', ...distance })
}

function demandHorn(horn: NonNullable<Group['horn']>): void {
  const size = { unit: 'mm', low: 1, high: 20_000 }
  demand('Mouth Width', horn.mouthWidth, { what: "the width of the horn's mouth", ...size })
  demand('Mouth Height', horn.mouthHeight, { what: "the height of the horn's mouth", ...size })
  const angle = { unit: inLanguage({ id: 'derajat', en: 'degrees' }), low: 1, high: 360 }
  demand('Coverage H', horn.coverageH, { what: "the horn's horizontal angle", ...angle })
  demand('Coverage V', horn.coverageV, { what: "the horn's vertical angle", ...angle })
}
