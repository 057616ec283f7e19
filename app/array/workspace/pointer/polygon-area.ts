import type { PolygonArea } from '../../model/array-project'
import { cornerWithin } from '../../model/venue-limits'
import { addAudienceArea } from '../add-area'
import { redraw } from '../redraw'

/** A click this near to the first corner closes the shape, m. */
const CLOSING_DISTANCE = 0.6

/** The corners drawn so far, or null while no area is being drawn. */
export let polyDraft: PolygonArea['points'] | null = null

function setDraft(points: typeof polyDraft): void {
  polyDraft = points
  const hint = document.getElementById('a3d-polyDrawHintBar')
  if (hint) hint.hidden = !points
  redraw.updatePolyDraftPreview()
}

export const startPolyAreaDraw = () => setDraft([])
const cancelPolyAreaDraw = () => setDraft(null)

/** Takes the next corner. The first one again closes the shape. A click near the horizon is kilometres away. */
export function addCorner(x: number, z: number): void {
  if (!polyDraft) return
  const [first] = polyDraft
  const closes = polyDraft.length >= 3 && Math.hypot(x - first[0], z - first[1]) < CLOSING_DISTANCE
  if (closes) finishPolyAreaDraw()
  else setDraft([...polyDraft, cornerWithin(polyDraft, [x, z])])
}

/** Makes the drawn shape an audience area; fewer than three corners make none. */
export function finishPolyAreaDraw(): void {
  const points = polyDraft
  cancelPolyAreaDraw()
  if (!points || points.length < 3) return
  addAudienceArea('Area custom', { shape: 'poly', points })
}

document.addEventListener('keydown', ({ key }) => {
  if (key === 'Escape' && polyDraft) cancelPolyAreaDraw()
})
