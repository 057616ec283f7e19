import { type Bounds, boundsOf, type Point } from '../../../core/geometry/outline'

export interface DxfOutline {
  points: [x: number, y: number][]
  layer: string
  bbox: Bounds
}

export interface DxfCircle extends Point {
  r: number
  layer: string
}

export interface DxfEntities {
  outlines: DxfOutline[]
  circles: DxfCircle[]
}

/** The group codes that are read. */
const CODE = { entity: '0', section: '2', layer: '8', x: '10', y: '20', radius: '40' }

/** One pair at a time: a large file has a million lines, and keeping them all costs more than reading them. */
function* parseDXFPairs(text: string): Generator<[code: string, value: string]> {
  const lines = `${text.replace(/\r\n?/g, '\n')}\n`
  for (let start = 0; ; ) {
    const middle = lines.indexOf('\n', start)
    const end = middle < 0 ? -1 : lines.indexOf('\n', middle + 1)
    if (end < 0) return
    yield [lines.slice(start, middle).trim(), lines.slice(middle + 1, end)]
    start = end + 1
  }
}

/** An entity while it is read. A number that wasn't given is NaN. */
interface Draft extends DxfCircle {
  kind: 'LWPOLYLINE' | 'CIRCLE'
  corners: Point[]
}

/** The light polylines and circles that stand directly in the ENTITIES section; blocks are not looked into. */
export function parseDXFEntities(text: string): DxfEntities {
  const drafts: Draft[] = []
  let draft: Draft | undefined
  let isInEntities = false
  for (const [code, value] of parseDXFPairs(text)) {
    if (code === CODE.entity) {
      if (value === 'ENDSEC') isInEntities = false
      const isRead = isInEntities && (value === 'LWPOLYLINE' || value === 'CIRCLE')
      draft = isRead ? { kind: value, layer: '0', x: NaN, y: NaN, r: NaN, corners: [] } : undefined
      if (draft) drafts.push(draft)
    } else if (draft) fillIn(draft, code, value)
    else if (code === CODE.section && value === 'ENTITIES') isInEntities = true
    else if (code === CODE.section && value === 'BLOCKS') isInEntities = false
  }
  return {
    outlines: drafts
      .filter(({ corners }) => corners.length >= 3)
      .map(({ corners, layer }) => ({
        points: corners.map(({ x, y }) => [x, y]),
        layer,
        bbox: boundsOf(corners),
      })),
    circles: drafts
      .filter(({ kind, x, y, r }) => kind === 'CIRCLE' && [x, y, r].every(Number.isFinite))
      .map(({ x, y, r, layer }) => ({ x, y, r, layer })),
  }
}

function fillIn(draft: Draft, code: string, value: string): void {
  if (code === CODE.layer) draft.layer = value
  else if (code === CODE.radius) draft.r = Number.parseFloat(value)
  else if (code === CODE.x) draft.x = Number.parseFloat(value)
  else if (code === CODE.y) draft.y = Number.parseFloat(value)
  if (code !== CODE.y || draft.kind === 'CIRCLE') return
  // A polyline's y completes a corner, and uses its x up.
  const { x, y } = draft
  if (Number.isFinite(x) && Number.isFinite(y)) draft.corners.push({ x, y })
  draft.x = NaN
}
