import type { ArrayWall, RectangleArea } from '../../model/array-project'
import { rounded } from '../../model/numbers'
import { addMic } from '../array-interface/microphones'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'
import { selection } from '../selection'

// None of these takes an undo step.

export function addMicrophone(): void {
  addMic()
  select('mic', selection.selMic)
}

/** As high as the room, in the middle of the audience. */
export function addWall(): void {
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
  const area: RectangleArea = {
    id: nextId(),
    name: `Balkon ${P.areas.length + 1}`,
    w: rounded(0.8 * w, 2),
    z0: rounded(0.6 * z1, 2),
    z1: rounded(0.95 * z1, 2),
    ear: 1.2,
    rake: 5,
    elev: 4,
    thickness: 0.6,
  }
  P.areas.push(area)
  redraw.buildRoom()
  select('area', area.id)
  redraw.scheduleMap()
  save()
}
