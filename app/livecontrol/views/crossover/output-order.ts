// The controller's outputs stay wired to the drivers that they had, whatever becomes of the design's order.
import type { DriverGroup } from '../../../../contract/driver-group'
import { isEnglish } from '../../../shell/i18n/tr'
import { page } from '../../../shell/page'

export const FORMER_ORDER = {
  id: 'Kontroler masih memakai urutan grup yang lama. Dengan amplifier mati, sambungkan output-nya menurut urutan baru, lalu tekan Disconnect dan Connect untuk mengirim desain sekarang. Sebelum Connect, tweeter bisa berada di output woofer.',
  en: 'The controller keeps its former order of groups. With the amplifiers off, wire its outputs in the new order, then Disconnect and Connect to send it the present design. Until Connect a tweeter may hang at the woofer’s output.',
}

const groups = (): readonly DriverGroup[] => page.driverGroups ?? []

export const labelOf = (group: DriverGroup | undefined, place: number) => group?.label || `Group ${place + 1}`

/** Knows the group behind each output. It begins with the design of this moment. */
export function outputOrder() {
  // The groups that multi-way mode began with are nobody's design yet, and were sent nowhere.
  const owners: (DriverGroup | undefined)[] = page.areFirstGroups?.() ? [] : [...groups()]

  /**
   * Where the output's group stands in the design; -1 when it has gone. Its id tells, but in another project the same id
   * may be another driver's: there the labels tell. A group that is only renamed keeps its record.
   */
  function placeOf(output: number): number {
    const owner = owners[output]
    if (!owner) return -1
    const place = groups().findIndex(({ id }) => id === owner.id)
    // An added group may bear the name of the one that stood there.
    if (place >= 0 && groups()[place].label === owner.label) return place
    const present = groups().at(output)
    const isItself = present === owner || present?.label === owner.label
    if (isItself || (place >= 0 && place !== output)) return place
    const namesake = groups().findIndex(({ label }) => label === owner.label)
    const isKnown = owners.some(other => other?.label === present?.label)
    // Without a namesake it may bear a new label there, but not that of another output's group.
    return namesake < 0 && !isKnown ? place : namesake
  }

  const hasOtherOutput = (place: number) =>
    owners.some((_, output) => output !== place && placeOf(output) === place)

  /**
   * The design's group of that place, if it may have the output: not when it has another one, nor while this output's own
   * group stands elsewhere. A woofer's corners would destroy a tweeter.
   */
  function groupAt(output: number): DriverGroup | undefined {
    const place = placeOf(output)
    const isFree = place < 0 && !hasOtherOutput(output)
    return place === output || isFree ? groups().at(output) : undefined
  }

  /** Where the design's group of that place plays, or may; -1 when it has no output. */
  const outputOf = (place: number) =>
    groupAt(place) ? place : owners.findIndex((_, output) => placeOf(output) === place)

  /** Gives the output to the design's group of that place, if it may have it. */
  function claim(output: number): boolean {
    const group = groupAt(output)
    if (group) owners[output] = group
    return group !== undefined
  }

  /** As the design calls the output's group now. One that has left its place keeps its name. */
  function nameOf(output: number): string {
    const group = groupAt(output) ?? owners[output]
    return labelOf(group, output) + (group || groups().length ? '' : ' (no Simulation project loaded)')
  }

  /** How the design has gone away from the output's group; empty while they agree. */
  function driftOf(output: number): string {
    if (!owners[output] || groupAt(output)) return ''
    const place = placeOf(output)
    if (isEnglish()) return place < 0 ? 'no longer in the design' : `now group ${place + 1} of the design`
    return place < 0 ? 'tidak ada lagi di desain' : `sekarang grup ${place + 1} di desain`
  }

  return { claim, groupAt, outputOf, nameOf, driftOf }
}
