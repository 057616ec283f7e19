import type { AudiencePlane, Room } from '../../model/array-project'
import { commit, P } from '../project-store'
import { given, givenNumbers } from './given'

/** Metres. */
export function setRoom(options: Partial<Room>): { room: Room } {
  P.room = { ...P.room, ...given(options), ...givenNumbers(options, 'w', 'l', 'h', 'stage') }
  commit(true)
  return { room: { ...P.room } }
}

/** The main audience floor, metres and degrees. */
export function setAudience(options: Partial<AudiencePlane>): { audience: AudiencePlane } {
  const sizes = givenNumbers(options, 'w', 'z0', 'z1', 'ear', 'rake', 'floorThickness')
  P.aud = { ...P.aud, ...given(options), ...sizes }
  commit(true)
  return { audience: { ...P.aud } }
}
