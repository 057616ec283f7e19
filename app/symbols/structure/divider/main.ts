// An upright panel: lateral or transverse, straight, turned or free, structural or an acoustic divider.
import { ET } from '../../../../contract/design-element'
import { isTransverse } from '../../../../core/geometry/interior/panel-record'
import {
  registerCornerHandles,
  registerHitRadius,
  registerHoleHandles,
  registerSpanHandles,
  registerSymbol,
} from '../../registry'
import { drawGrips, panelHitRadius } from '../panel-grip'
import { drawFromFront, drawFromSide } from './elevations'
import { getCornerHandles, getHoleHandlesVShelf, getSpanHandles } from './handles'
import { dividerRoleColor } from './paint'
import { drawInPlan } from './plan'

/**
 * The back sheet has no body here, and `getSpanHandles` gives it no handles either.
 */
const BODIES = [
  ['front', drawFromFront],
  ['plan', drawInPlan],
  ['side', drawFromSide],
] as const

for (const [view, drawBody] of BODIES)
  registerSymbol(ET.V_SHELF, view, (ctx, el, geomCtx) => {
    drawBody({ ...geomCtx, ctx, el })
    // On the side sheet free corners take the place of the span handles, so a lateral shelf
    // doesn't get both kinds there. Painting the grips after the body keeps them visible.
    const handles = [...getSpanHandles(el, view, geomCtx), ...getCornerHandles(el, view, geomCtx)]
    drawGrips(ctx, geomCtx, dividerRoleColor(el), handles)
  })

// The flag is true on the sheet that shows the shelf's face: the front for a transverse one, the
// side for a lateral one.
registerHitRadius(ET.V_SHELF, (el, view, geomCtx) =>
  panelHitRadius(el, geomCtx, view === (isTransverse(el) ? 'front' : 'side')),
)
registerSpanHandles(ET.V_SHELF, getSpanHandles)
registerCornerHandles(ET.V_SHELF, getCornerHandles)
registerHoleHandles(ET.V_SHELF, getHoleHandlesVShelf)
