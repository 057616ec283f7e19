import type { AudienceArea, PolygonArea, RectangleArea } from '../model/array-project'
import { changed, nextId, P } from './project-store'
import { select } from './select'

type Outline = Pick<RectangleArea, 'w' | 'z0' | 'z1' | 'rake'> | Pick<PolygonArea, 'shape' | 'points'>

/** Adds an audience area that hangs over the main floor like a balcony, and selects it. */
export function addAudienceArea(kind: string, outline: Outline): void {
  const name = `${kind} ${P.areas.length + 1}`
  const area: AudienceArea = { id: nextId(), name, ...outline, ear: 1.2, elev: 4, thickness: 0.6 }
  P.areas.push(area)
  select('area', area.id)
  changed(true)
}
