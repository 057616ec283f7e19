import type { PolygonArea } from '../../model/array-project'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'

/** A click this near to the first corner closes the shape, m. */
const CLOSING_DISTANCE = 0.6
/** A drawn tier hangs over the main floor, like a balcony: its corners are picked on the floor below it, m. */
const ELEVATION = 4

/** The corners drawn so far, or null while no area is being drawn. */
export let polyDraft: PolygonArea['points'] | null = null

function setDraft(points: typeof polyDraft): void {
  polyDraft = points
  const hint = document.getElementById('a3d-polyDrawHintBar')
  if (hint) hint.hidden = !points
  redraw.updatePolyDraftPreview()
}

export const startPolyAreaDraw = () => setDraft([])
export const cancelPolyAreaDraw = () => setDraft(null)

/** Takes the next corner. The first one again closes the shape. */
export function addCorner(x: number, z: number): void {
  if (!polyDraft) return
  const [first] = polyDraft
  const closes = polyDraft.length >= 3 && Math.hypot(x - first[0], z - first[1]) < CLOSING_DISTANCE
  if (closes) finishPolyAreaDraw()
  else setDraft([...polyDraft, [x, z]])
}

/** Makes the drawn shape an audience area; fewer than three corners make none. Takes no undo step. */
export function finishPolyAreaDraw(): void {
  const points = polyDraft
  cancelPolyAreaDraw()
  if (!points || points.length < 3) return
  const area: PolygonArea = {
    id: nextId(),
    name: `Area custom ${P.areas.length + 1}`,
    shape: 'poly',
    points,
    ear: 1.2,
    elev: ELEVATION,
    thickness: 0.6,
  }
  P.areas.push(area)
  redraw.buildRoom()
  select('area', area.id)
  redraw.scheduleMap()
  save()
}

document.addEventListener('keydown', ({ key }) => {
  if (key === 'Escape' && polyDraft) cancelPolyAreaDraw()
})
