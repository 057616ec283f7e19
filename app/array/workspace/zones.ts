import type { ArraySpeaker, ArrayZone } from '../model/array-project'
import { commit, nextId, P, save } from './project-store'
import { select } from './select'

/** Stored traces take the first seven, in this order. */
export const ZONE_COLORS = [
  '#ff6b6b',
  '#4dabf7',
  '#51cf66',
  '#fcc419',
  '#be4bdb',
  '#20c997',
  '#ff922b',
  '#868e96',
]

/** A zone keeps no list of its speakers: they name their zone. */
export const speakersIn = (zone: ArrayZone): ArraySpeaker[] =>
  P.spk.filter(({ zoneId }) => zoneId === zone.id)

/** undefined for a speaker without a zone, or of a zone that was deleted. */
export const zoneOf = ({ zoneId }: ArraySpeaker): ArrayZone | undefined =>
  P.zones.find(({ id }) => id === zoneId)

export function addZone(): void {
  const count = P.zones.length
  const color = ZONE_COLORS[count % ZONE_COLORS.length]
  const zone = { id: nextId(), name: `Zona ${count + 1}`, color, mute: false }
  P.zones.push(zone)
  select('zone', zone.id)
  save()
}

/** The speakers' own mutes stay as they are. */
export function toggleZoneMute(zoneId: number): void {
  const zone = P.zones.find(({ id }) => id === zoneId)
  if (!zone) return
  zone.mute = !zone.mute
  commit()
}

/** null takes the speaker out of its zone. */
export function moveSpeakerToZone(speakerId: number, zoneId: number | null): void {
  const speaker = P.spk.find(({ id }) => id === speakerId)
  // A speaker that is dropped where it came from is no edit to undo.
  if (!speaker || (zoneOf(speaker)?.id ?? null) === zoneId) return
  if (zoneId === null) delete speaker.zoneId
  else speaker.zoneId = zoneId
  commit()
}
