import { type ArrayMic, type ArraySpeaker, isSubGroup } from '../model/array-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { type SubgridUnit, subgridUnits } from '../model/subwoofers/subgrid-unit'
import { P } from './project-store'

// Names may repeat: the first one in the list answers. What works on a record of its own takes the record.

/**
 * The speaker of that name, else the cabinet of a sub group: "Sub Array 1 #3". Throws a text for the user.
 *
 * @param id tells namesakes apart
 */
export function findSpeaker(name: string, id?: number): ArraySpeaker | SubgridUnit {
  return (
    P.spk.find(speaker => speaker.name === name && (id === undefined || speaker.id === id)) ??
    P.spk
      .filter(isSubGroup)
      .flatMap(group => subgridUnits(group, MODELS))
      .find(unit => unit.name === name) ??
    fail(`Speaker "${name}" tidak ditemukan. Speaker yang ada: ${names(P.spk)}`)
  )
}

export const findMic = (name: string): ArrayMic =>
  P.mic.find(mic => mic.name === name) ??
  fail(`Mikrofon "${name}" tidak ditemukan. Mikrofon yang ada: ${names(P.mic)}`)

const names = (records: readonly { name: string }[]) =>
  records.map(({ name }) => name).join(', ') || '(tidak ada)'

function fail(message: string): never {
  throw new Error(message)
}
