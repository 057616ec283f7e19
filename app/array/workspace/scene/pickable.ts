import type { Mesh } from 'three'
import { bringUpToDate } from './frame'

/** Which record, and which of its cabinets, a mesh stands for. */
export interface PickTag {
  kind: 'spk' | 'mic' | 'wall'
  id: number
  /** Speakers only, from 0. */
  elementIndex?: number
}

export type Pickable = Mesh & { userData: PickTag }

/**
 * The meshes that rays may select, for their piece of the scene to fill. Cabinets are drawn many at a time; theirs
 * are meshes of their own that stand in no scene.
 */
export const pickable = {
  cabinets: [] as Pickable[],
  /** Unseen, 2.5 times as large as a sub group's cabinets, which are small on the screen. */
  hitBoxes: [] as Pickable[],
  microphones: [] as Pickable[],
  walls: [] as Pickable[],
}

/** What a ray may select now, also between an edit and its frame: `caster.intersectObjects(pickables().walls)` */
export function pickables(): Readonly<typeof pickable> {
  bringUpToDate()
  return pickable
}
