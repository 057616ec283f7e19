import { PROJECT_CABINET } from '../../array/model/loudspeakers/loudspeaker-catalogue'
import { CHAMBER_MODEL } from '../../chambers/chamber-state'
import { isMultiWayActive } from '../../design/form-values'
import { isSimulated, simulationFailure } from '../../design/simulation'
import { whyInvalid } from '../../designer/list/chamber-panels'
import { stored } from '../../multiway/results/stored-result'
import { page } from '../../shell/page'

// What the figures alone would hide from the model. Each is undefined while all is well.

/** The single driver's simulation ignores a divider that the chamber model refuses. */
export function chamberError(): string | undefined {
  if (!CHAMBER_MODEL || CHAMBER_MODEL.valid) return undefined
  return `${CHAMBER_MODEL.error}: ${whyInvalid(CHAMBER_MODEL)} Acoustic divider TIDAK membagi box — simulasi memakai seluruh volume.`
}

export function staleSingleDriver(): string | undefined {
  if (isMultiWayActive()) {
    return 'Mode Multi-Way aktif — angka ini milik single driver yang tersembunyi, BUKAN desain ini.'
  }
  if (isSimulated()) return undefined
  const failure = simulationFailure()
  return failure
    ? `Desain saat ini GAGAL disimulasikan (${failure}) — angka live ini milik desain sebelumnya.`
    : 'Desain saat ini belum selesai disimulasikan — angka live ini milik desain sebelumnya.'
}

export function staleMultiWay(): string | undefined {
  if (stored.status !== 'stale' && stored.status !== 'pending') return undefined
  return `Hasil Multi-Way live berstatus "${stored.status}" — angkanya bisa masih milik desain sebelum perubahan terakhir.`
}

/**
 * Speakers of the project's own model play at the level of the last result, whichever mode it is from, unless the venue
 * has kept another cabinet.
 */
export function staleInVenue(): string | undefined {
  const venue = page.Array3D?.getRawProject()
  if (!venue?.spk.some(({ model }) => model === PROJECT_CABINET) || venue.cabinet) return undefined
  const stale = isMultiWayActive() && stored.result ? staleMultiWay() : staleSingleDriver()
  return stale && `Kabinet desain ini (model "${PROJECT_CABINET}") ikut berbunyi di venue. ${stale}`
}

export const withCaveat = (text: string, caveat?: string) => (caveat ? `${text}\n\n⚠ ${caveat}` : text)
