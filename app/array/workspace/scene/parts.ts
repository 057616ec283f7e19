import { Group, type Object3D } from 'three'
import { clearGroupResources } from '../../../display/disposal'
import { rebuildBeforeFrame, scene } from './frame'
import { pickable } from './pickable'

/** Records that are drawn one by one. */
interface Drawn<Item> {
  items(): readonly Item[]
  /** What rays may select of it goes into the lists `picked` of `pickable`, with the record's id. */
  draw(part: Group, item: Item): void
  picked: (keyof typeof pickable)[]
  /** The ids of those that the selection makes look otherwise; others may stand among them. */
  marked(): (number | null | undefined)[]
}

/**
 * Draws each record as a group of its own. A drag or a selection redraws only those concerned: the library searches all
 * shapes for each one that goes.
 */
export function drawnApart<Item extends { id: number }>({ items, draw, picked, marked }: Drawn<Item>) {
  const group = new Group()
  scene.add(group)
  const stale = new Set<unknown>()
  let shownMarks: unknown[] = []

  function add(isConcerned: (item: Item) => boolean): void {
    for (const item of items().filter(isConcerned)) {
      const part = new Group()
      part.userData.id = item.id
      group.add(part)
      draw(part, item)
    }
    stale.clear()
    shownMarks = marked()
  }

  function fill(): void {
    clearGroupResources(group)
    for (const list of picked) pickable[list] = []
    add(() => true)
  }

  function refill(): void {
    const stays = ({ userData }: Object3D) => !stale.has(userData.id)
    for (const part of group.children.filter(part => !stays(part))) {
      clearGroupResources(part)
      part.removeFromParent()
    }
    for (const list of picked) pickable[list] = pickable[list].filter(stays)
    add(({ id }) => stale.has(id))
  }

  function redraw(ids: readonly unknown[]): void {
    for (const id of ids) stale.add(id)
    rebuildBeforeFrame(refill)
  }

  return {
    group,
    redrawAll: () => rebuildBeforeFrame(fill),
    redrawOne: (id: number) => redraw([id]),
    /** After a change of the selection. */
    redrawMarked: () => redraw([...shownMarks, ...marked()]),
  }
}
