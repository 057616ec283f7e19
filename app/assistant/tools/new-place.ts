import type { ADDABLE_KINDS } from '../../../contract/assistant/element-tools'
import type { DesignElement } from '../../../contract/design-element'
import type { Place } from '../../../core/geometry/interior/element-place'
import { clamp } from '../../../core/numbers'

type AddableKind = (typeof ADDABLE_KINDS)[number]

/** Where a kind stands unless told otherwise, and along which share its panels keep apart. */
const USUAL: Partial<Record<AddableKind, Partial<Place> & { apart?: keyof Place }>> = {
  h_brace: { apart: 'ny' },
  v_shelf: { nz: 0.33, apart: 'nz' },
  port: { nx: 0.72, ny: 0.25, nz: 0 },
  terminal: { ny: 0.15, nz: 0.98 },
}

/** The place for a new element. A panel that would lie on another of its kind moves on, eight times at most. */
export function newPlace(kind: AddableKind, wanted: Partial<Place>, elements: DesignElement[]): Place {
  const { apart, ...usual } = USUAL[kind] ?? {}
  const place = { nx: 0.5, ny: 0.5, nz: 0.5, ...usual, ...wanted }
  if (!apart) return place
  const isTaken = () =>
    elements.some(other => other.type === kind && Math.abs(other[apart] - place[apart]) < 0.03)
  for (let nudges = 0; nudges < 8 && isTaken(); nudges++)
    place[apart] = clamp(place[apart] + 0.12, 0.05, 0.95)
  return place
}
