import type { AudiencePlane, Room } from '../../model/array-project'
import { changed, P } from '../project-store'
import { redraw } from '../redraw'
import { given } from './given'

/** Metres. */
export function setRoom(options: Partial<Room>): { room: Room } {
  P.room = { ...P.room, ...given(options) }
  commitRoom()
  return { room: { ...P.room } }
}

/** The main audience floor, metres and degrees. */
export function setAudience(options: Partial<AudiencePlane>): { audience: AudiencePlane } {
  P.aud = { ...P.aud, ...given(options) }
  commitRoom()
  return { audience: { ...P.aud } }
}

function commitRoom(): void {
  changed(true)
  redraw.renderInsp()
}
