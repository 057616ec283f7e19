/*
 * Adds a microphone, a wall or a balcony to the project; the wall and the balcony get their size
 * and place from the room and the audience. The wall is built and stored here, while the other two
 * are left to the modules that own them.
 */
import { rounded } from '../../../../core/numbers'
import type { ArrayWall } from '../../model/array-project'
import { demandPlaces } from '../../model/venue-limits'
import { addAudienceArea } from '../add-area'
import { addMic } from '../array-interface/microphones'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'
import { selection } from '../selection'

export function addMicrophone(): void {
  addMic()
  select('mic', selection.selMic)
}

/** As high as the room, in the middle of the audience. */
export function addWall(): void {
  // Stands before the id is taken and the wall is pushed, so a refusal leaves the project
  // untouched.
  demandPlaces(P, 'walls')
  const { room, aud } = P
  const wall: ArrayWall = {
    id: nextId(),
    name: `Dinding ${P.walls.length + 1}`,
    x: 0,
    y: room.h / 2,
    z: rounded((aud.z0 + aud.z1) / 2, 2),
    w: 4,
    h: room.h,
    d: 0.3,
    ry: 0,
  }
  P.walls.push(wall)
  select('wall', wall.id)
  redraw.scheduleMap()
  save()
}

/** A balcony over the rear of the audience. */
export function addArea(): void {
  const { w, z1 } = P.aud
  // An audience 26 m wide that ends at 40 m gets a balcony 20.8 m wide, from 24 to 38 m.
  const [width, front, back] = [0.8 * w, 0.6 * z1, 0.95 * z1].map(metres => rounded(metres, 2))
  addAudienceArea('Balkon', { w: width, z0: front, z1: back, rake: 5 })
}
