import type { BoxDims } from '../../../contract/box-dims'
import { rect } from '../../../core/geometry/rect'
import { tintByPressure } from '../../chambers/pressure-tint'
import type { Pen } from '../../display/ink'
import { annotate, INK } from './drafting'

/** On the plan, whose cavity lies at `ox`, `oy`. */
export const drawChamberPressureHeatmap = (
  ctx: Pen,
  ox: number,
  oy: number,
  iwPx: number,
  idPx: number,
  bd: BoxDims,
): void => tintByPressure(ctx, rect(ox, oy, iwPx, idPx), bd, (text, at) => annotate(ctx, text, at, INK))
