import { type Bounds, boundsOf, type Point } from '../../../core/geometry/outline'

export interface DxfOutline {
  points: [x: number, y: number][]
  layer: string
  bbox: Bounds
}

interface DxfCircle extends Point {
  r: number
  layer: string
}

interface DxfEntities {
  outlines: DxfOutline[]
  circles: DxfCircle[]
  /** Single lines, each by its two ends; also polylines of one line. */
  lines: DxfOutline['points'][]
}

/** The group codes that are read. */
const CODE = { entity: '0', section: '2', layer: '8', x: '10', y: '20', radius: '40' }

/** A line's end, read as the second corner of a polyline. */
const LINE_END: Record<string, string> = { 11: CODE.x, 21: CODE.y }

const [LF, CR] = [10, 13]

/** One pair at a time: a large file has a million lines, and keeping them all costs more than reading them. */
function parseDXFPairs(text: string, take: (code: string, value: string) => void): void {
  let code: string | undefined
  for (let start = 0, end = 0; start <= text.length; start = ++end) {
    while (end < text.length && text.charCodeAt(end) !== LF && text.charCodeAt(end) !== CR) end++
    const line = text.slice(start, end)
    if (code !== undefined) take(code, line)
    code = code === undefined ? line.trim() : undefined
    if (text.charCodeAt(end) === CR && text.charCodeAt(end + 1) === LF) end++
  }
}

/** An entity while it is read. A number that wasn't given is NaN. */
interface Draft extends DxfCircle {
  kind: 'LWPOLYLINE' | 'LINE' | 'CIRCLE'
  points: DxfOutline['points']
}

/** The light polylines, lines and circles that stand directly in the ENTITIES section; blocks are not looked into. */
export function parseDXFEntities(text: string): DxfEntities {
  const drafts: Draft[] = []
  let draft: Draft | undefined
  let isInEntities = false
  parseDXFPairs(text, (code, value) => {
    if (code === CODE.entity) {
      if (value === 'ENDSEC') isInEntities = false
      const isRead = isInEntities && (value === 'LWPOLYLINE' || value === 'LINE' || value === 'CIRCLE')
      draft = isRead ? { kind: value, layer: '0', x: NaN, y: NaN, r: NaN, points: [] } : undefined
      if (draft) drafts.push(draft)
    } else if (draft) fillIn(draft, (draft.kind === 'LINE' && LINE_END[code]) || code, value)
    else if (code === CODE.section && value === 'ENTITIES') isInEntities = true
    else if (code === CODE.section && value === 'BLOCKS') isInEntities = false
  })
  return {
    outlines: drafts
      .filter(({ points }) => points.length >= 3)
      .map(({ points, layer }) => ({ points, layer, bbox: boundsOf(asPoints(points)) })),
    circles: drafts
      .filter(({ kind, x, y, r }) => kind === 'CIRCLE' && [x, y, r].every(Number.isFinite))
      .map(({ x, y, r, layer }) => ({ x, y, r, layer })),
    lines: drafts.map(({ points }) => points).filter(({ length }) => length === 2),
  }
}

export function* asPoints(points: DxfOutline['points']): Generator<Point> {
  for (const [x, y] of points) yield { x, y }
}

function fillIn(draft: Draft, code: string, value: string): void {
  if (code === CODE.layer) draft.layer = value
  else if (code === CODE.radius) draft.r = Number.parseFloat(value)
  else if (code === CODE.x) draft.x = Number.parseFloat(value)
  else if (code === CODE.y) draft.y = Number.parseFloat(value)
  if (code !== CODE.y || draft.kind === 'CIRCLE') return
  // A polyline's y completes a corner, and uses its x up.
  const { x, y } = draft
  if (Number.isFinite(x) && Number.isFinite(y)) draft.points.push([x, y])
  draft.x = NaN
}
