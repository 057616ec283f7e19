/*
 * Changes the room and the main audience floor of the live project. Both setters work on a merged
 * candidate: it is checked first and only then replaces the part in P and is committed, so a
 * refused edit throws and leaves the project as it was. The caller gets a copy.
 */
import { given } from '../../../../core/given'
import type { AudiencePlane, Room } from '../../model/array-project'
import { followEars } from '../../model/microphone-height'
import { demandSizes } from '../../model/venue-limits'
import { commit, P } from '../project-store'
import { givenNumbers } from './given-numbers'

/** A design file with such a size would be refused. */
function demandExtent<Side extends string>(
  name: string,
  sizes: Record<Side, number>,
  ...sides: Side[]
): void {
  const flat = sides.find(side => sizes[side] <= 0)
  if (flat) throw new Error(`${name} ${flat} (${sizes[flat]}) harus lebih dari 0.`)
}

/** Metres. */
export function setRoom(options: Partial<Room>): { room: Room } {
  const room = { ...P.room, ...given(options), ...givenNumbers(options, 'w', 'l', 'h', 'stage') }
  demandExtent('Dimensi ruang', room, 'w', 'l', 'h')
  // Without areas, so that a room edit is judged by the room and the main floor alone.
  demandSizes({ ...P, room, areas: [] })
  P.room = room
  commit(true)
  return { room: { ...P.room } }
}

/** The main audience floor, metres and degrees. */
export function setAudience(options: Partial<AudiencePlane>): { audience: AudiencePlane } {
  const sizes = givenNumbers(options, 'w', 'z0', 'z1', 'ear', 'rake', 'floorThickness')
  const aud = { ...P.aud, ...given(options), ...sizes }
  demandExtent('Ukuran area penonton', aud, 'w')
  demandSizes({ ...P, aud, areas: [] })
  // Needs the old floor beside the new one, so it runs before P.aud is replaced, and after the
  // checks, which may still throw.
  for (const mic of P.mic) followEars(mic, aud, { aud: P.aud })
  P.aud = aud
  commit(true)
  return { audience: { ...P.aud } }
}
