import type { BomRequest, InnerPanel } from '../../../contract/bom'
import { innerPanels } from '../../../core/geometry/interior/inner-panels'
import { toTenth } from '../../../core/numbers'
import { boxDims } from '../../design/box-dims'
import { panelsAreOpen } from '../../design/present-design'
import { shellFigures } from '../cad-files/shell-query'
import { drawnCabinet, drawnElements } from '../drawn-cabinet'

/** All braces and shelves, unless their number tells everything: braces that fill the cavity, with nothing to remark. */
function panelsBeyondCounts(): InnerPanel[] | undefined {
  const bd = boxDims()
  const panels = innerPanels(drawnElements(), bd, { panelsAreOpen: panelsAreOpen() })
  const isWholeBrace = ({ name, w, h, t, desc }: InnerPanel) =>
    name === 'H-Brace' && w === toTenth(bd.iW) && h === toTenth(bd.iD) && t === bd.T && !desc
  return panels.every(isWholeBrace) ? undefined : panels
}

/** What the box has beyond a plain one with round ports. Every request for a bill ends with it. */
export function shapeOfBill(): Partial<BomRequest> {
  const { tilt, taper, noseW, noseLen } = shellFigures()
  const { port } = drawnCabinet()
  const slotW = port?.isSlot && port.width
  return Object.fromEntries(
    Object.entries({ tilt, taper, noseW, noseLen, slotW, innerPanels: panelsBeyondCounts() }).filter(
      ([, value]) => value,
    ),
  )
}
