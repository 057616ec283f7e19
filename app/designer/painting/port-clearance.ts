import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { boreMmOf, isPort, panelsTooCloseTo } from '../../chambers/layout/ports'
import { portBoreCm } from '../../design/simulation'
import { type Pen, paintDisc } from '../../display/ink'
import { geomCtxOf, type Sheet, scaleOf } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { figures } from './captions'

/** The single driver's port carries no size of its own. */
const portOptions = (bd: BoxDims) => ({ bd, singleDriverPortDiamCm: portBoreCm() })

/** The braces and shelves that the layout check would name for this port. */
export const findDraggedPortClearanceIssues = (port: DesignElement, bd: BoxDims): DesignElement[] =>
  panelsTooCloseTo(port, DS.elements, portOptions(bd)).map(({ panel }) => panel)

/** A ring around a port while it is dragged, on the sheets that show depth: red when a panel is too near. */
export function drawPortClearanceZone(ctx: Pen, sheet: Sheet, port: DesignElement): void {
  if (!isPort(port) || (sheet.view !== 'plan' && sheet.view !== 'side')) return
  const boreMm = boreMmOf(port, portOptions(sheet.bd))
  const near = findDraggedPortClearanceIssues(port, sheet.bd).map(({ label, type }) => label || type)
  const { text, shade, line } = near.length
    ? {
        text: `⚠ CLEARANCE <1×Ø (${near.join(', ')})`,
        shade: 'rgba(255,82,82,0.28)',
        line: { color: '#ff5252', width: 2 },
      }
    : {
        text: `clearance 1×Ø${(boreMm / 10).toFixed(1)}cm`,
        shade: 'rgba(255,171,64,0.14)',
        line: { color: '#ffab40', width: 1.2, dash: [4, 3] },
      }
  const { pt } = geomCtxOf(sheet, port)
  const radius = Math.max(4, (boreMm / 2) * scaleOf(sheet))
  paintDisc(ctx, pt, radius, { fill: shade, line: line })
  figures(ctx, text, pt.x, pt.y - radius - 6, { size: 7, bold: true, color: line.color })
}
