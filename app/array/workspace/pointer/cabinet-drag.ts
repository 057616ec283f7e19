import { isSubGroup, type SubGroup } from '../../model/array-project'
import { outdateDesign } from '../../model/subwoofers/sub-group-delay'
import { fitGridToCabinets } from '../../model/subwoofers/sub-placement'
import { beginEdit, commit, P } from '../project-store'
import { redraw } from '../redraw'
import { isMultiSelected, selection } from '../selection'
import type { Gesture } from './gesture'
import { type PagePoint, pointAtHeight } from './ray'

/**
 * Moves a cabinet of a sub group over the floor, and with it those that are selected together with it. Null where
 * the pointer meets no floor, as in the side view.
 */
export function dragCabinet(group: SubGroup, index: number, press: PagePoint): Gesture | null {
  const { id } = group
  const height = group.elementY?.[index] ?? group.y
  const from = pointAtHeight(press, height)
  if (!from) return null
  const cabinets = isMultiSelected(id, index) ? [...selection.multiSelCabinets] : [index]
  const starts = cabinets.map(i => ({
    i,
    x: group.elementX?.[i] ?? group.x,
    z: group.elementZ?.[i] ?? group.z,
  }))
  // An undo may replace the project in the middle of a drag.
  const present = () => P.spk.find(speaker => speaker.id === id)

  beginEdit()
  // The maps lie over the subwoofers in the audience and hide them unless they are lit.
  selection.held = { id, cabinets }
  redraw.buildSpeaker(id)

  return {
    mayBeClick: true,
    move(pointer) {
      const to = pointAtHeight(pointer, height)
      const { elementX, elementZ } = present() ?? {}
      if (!to || !elementX || !elementZ) return
      for (const { i, x, z } of starts) {
        elementX[i] = x + to.x - from.x
        elementZ[i] = z + to.z - from.z
      }
      redraw.buildSpeaker(id)
      redraw.scheduleMap()
    },
    end() {
      selection.held = null
      const dropped = present()
      const hasMoved = ({ elementX, elementZ }: SubGroup) =>
        starts.some(({ i, x, z }) => elementX?.[i] !== x || elementZ?.[i] !== z)
      if (dropped && isSubGroup(dropped) && hasMoved(dropped)) {
        fitGridToCabinets(dropped)
        outdateDesign(dropped)
        commit()
      } else redraw.buildSpeaker(id)
    },
  }
}
