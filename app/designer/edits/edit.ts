import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'

/** The fields of an element that a command or a drag step writes. */
export type Edit = Partial<DesignElement>

function isSound(value: unknown): boolean {
  if (typeof value === 'number') return Number.isFinite(value)
  return typeof value !== 'object' || value === null || Object.values(value).every(isSound)
}

/** Writes an edit whole, or not at all when it holds NaN or an infinity: wood is cut from these records. */
export function applyEdit(element: DesignElement, edit: Edit | undefined): boolean {
  if (!edit || !isSound(edit)) return false
  Object.assign(element, edit)
  return true
}

export const hasCavity = ({ iW, iH, iD }: BoxDims) => iW > 0 && iH > 0 && iD > 0
