import type { AudiencePlane, Room } from '../../model/array-project'
import { demandSizes } from '../../model/venue-limits'
import { commit, P } from '../project-store'
import { given, givenNumbers } from './given'

/** Metres. */
export function setRoom(options: Partial<Room>): { room: Room } {
  const room = { ...P.room, ...given(options), ...givenNumbers(options, 'w', 'l', 'h', 'stage') }
  demandSizes({ ...P, room, areas: [] })
  P.room = room
  commit(true)
  return { room: { ...P.room } }
}

/** The main audience floor, metres and degrees. */
export function setAudience(options: Partial<AudiencePlane>): { audience: AudiencePlane } {
  const sizes = givenNumbers(options, 'w', 'z0', 'z1', 'ear', 'rake', 'floorThickness')
  const aud = { ...P.aud, ...given(options), ...sizes }
  demandSizes({ ...P, aud, areas: [] })
  P.aud = aud
  commit(true)
  return { audience: { ...P.aud } }
}
