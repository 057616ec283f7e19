import type { NetworkSegment } from '../../../contract/network-segment'
import { publish } from '../../shell/page'

/** The path behind the cone, from the driver outward. */
export let networkSegments: NetworkSegment[] = []
/** The path ahead of the cone. Only a project that was opened has one. */
export let networkFrontSegments: NetworkSegment[] | undefined

export const MOST_SEGMENTS = 20
export const FILLS = ['none', 'light', 'medium', 'heavy']

export const newSegment = (type: string): NetworkSegment =>
  type === 'duct'
    ? {
        type: 'duct',
        length: 300,
        areaStart: 60,
        areaEnd: 60,
        turnAngle: 0,
        fill: 'none',
        azimuthDeg: 0,
        elevationDeg: 0,
      }
    : { type: 'chamber', volume: 5 }

/** Gives an empty rear chain a first form: a chamber that ends in an open duct. */
export function ensureDefaultSegments(): void {
  if (networkSegments.length) return
  networkSegments = [
    { type: 'chamber', volume: 10 },
    { type: 'duct', length: 600, areaStart: 80, areaEnd: 80, turnAngle: 0, fill: 'light' },
  ]
}

export function replaceSegments(chain: NetworkSegment[]): void {
  networkSegments = chain
}

export function dropChains(): void {
  networkSegments = []
  networkFrontSegments = undefined
}

const LENGTHS_THAT_MAY_BE_ABSENT = ['widthMm', 'heightMm', 'depthMm']

/** Takes over the text of one field. What isn't a number counts as 0; an emptied chamber size is left to the volume. */
export function setSegmentField(segment: NetworkSegment, field: string, text: string): void {
  const fields = segment as Record<string, unknown>
  if (field === 'fill') fields.fill = text
  else if (LENGTHS_THAT_MAY_BE_ABSENT.includes(field) && text.trim() === '') delete fields[field]
  else fields[field] = Number.isFinite(Number(text)) ? Number(text) : 0
}

const published = publish({
  get networkSegments() {
    return networkSegments
  },
  set networkSegments(chain) {
    networkSegments = chain
  },
  get networkFrontSegments() {
    return networkFrontSegments
  },
  set networkFrontSegments(chain) {
    networkFrontSegments = chain
  },
  ensureDefaultSegments,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
