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

type Pair = [code: string, value: string]

/** The group codes that are read. */
const CODE = { entity: '0', section: '2', layer: '8', x: '10', y: '20', radius: '40' }

function parseDXFPairs(text: string): Pair[] {
  const lines = text.split(/\r\n|\r|\n/)
  return Array.from({ length: Math.floor(lines.length / 2) }, (_, i) => [
    lines[2 * i].trim(),
    lines[2 * i + 1],
  ])
}

/** The light polylines and circles that stand directly in the ENTITIES section; blocks are not looked into. */
export function parseDXFEntities(text: string): DxfEntities {
  const pairs = parseDXFPairs(text)
  const found: DxfEntities = { outlines: [], circles: [] }
  let isInEntities = false
  for (let at = 0; at < pairs.length; at++) {
    const [code, value] = pairs[at]
    if (code === CODE.section && value === 'ENTITIES') isInEntities = true
    else if (code === CODE.section && value === 'BLOCKS') isInEntities = false
    else if (code === CODE.entity && value === 'ENDSEC') isInEntities = false
    else if (isInEntities && code === CODE.entity && (value === 'LWPOLYLINE' || value === 'CIRCLE')) {
      const fields = fieldsAfter(pairs, at)
      if (value === 'CIRCLE') found.circles.push(...circleOf(fields))
      else found.outlines.push(...outlineOf(fields))
      at += fields.length
    }
  }
  return found
}

function fieldsAfter(pairs: Pair[], start: number): Pair[] {
  let end = start + 1
  while (end < pairs.length && pairs[end][0] !== CODE.entity) end++
  return pairs.slice(start + 1, end)
}

const lastValue = (fields: Pair[], wanted: string) => fields.findLast(([code]) => code === wanted)?.[1]
const layerOf = (fields: Pair[]) => lastValue(fields, CODE.layer) ?? '0'

/** None when a value is missing or no finite number. */
function circleOf(fields: Pair[]): DxfCircle[] {
  const [x, y, r] = [CODE.x, CODE.y, CODE.radius].map(code =>
    Number.parseFloat(lastValue(fields, code) ?? ''),
  )
  return [x, y, r].every(Number.isFinite) ? [{ x, y, r, layer: layerOf(fields) }] : []
}

/** None when fewer than three sound corners are left. */
function outlineOf(fields: Pair[]): DxfOutline[] {
  const corners: Point[] = []
  let x = Number.NaN
  for (const [code, value] of fields) {
    if (code === CODE.x) x = Number.parseFloat(value)
    else if (code === CODE.y) {
      const y = Number.parseFloat(value)
      if (Number.isFinite(x) && Number.isFinite(y)) corners.push({ x, y })
      x = Number.NaN
    }
  }
  if (corners.length < 3) return []
  return [{ points: corners.map(({ x, y }) => [x, y]), layer: layerOf(fields), bbox: boundsOf(corners) }]
}
