import type { PlanPoint } from '../../../contract/design-element'
import { mean } from '../../../core/numbers'
import type { Edit } from './edit'

/** What makes a brace of this outline. Front and side sheets show its bounding box. */
export function freeBraceFields(outline: readonly PlanPoint[]): Edit {
  const across = outline.map(({ nx }) => nx)
  const deep = outline.map(({ nz }) => nz)
  return {
    label: 'H-Brace (bebas)',
    polyPoints: outline.map(({ nx, nz }) => ({ nx, nz })),
    nx: mean(across),
    nz: mean(deep),
    spanNxStart: Math.min(...across),
    spanNxEnd: Math.max(...across),
    spanNzStart: Math.min(...deep),
    spanNzEnd: Math.max(...deep),
  }
}
