import type { NetworkSegment } from '../../contract/network-segment'
import { DUCT_FILL, type Fill } from './air-path/fill'
import type { Section } from './air-path/path'
import { demand } from './plausible'

/** The user's chain of ducts and chambers as sections of a path. Chambers get the cabinet's damping. */
export function sectionsOf(chain: readonly NetworkSegment[], chamberFill: Fill): Section[] {
  return chain.map((segment, i) => {
    const named = (field: string) => `${segment.type === 'duct' ? 'Duct' : 'Chamber'} ${i + 1}: ${field}`
    if (segment.type === 'chamber') {
      demand(named('volume'), segment.volume, { what: 'its volume', unit: 'L', low: 0.001, high: 1_000_000 })
      return { kind: 'chamber', volume: segment.volume / 1000, fill: chamberFill }
    }
    const area = { what: 'the cross-section there', unit: 'cm²', low: 0.01, high: 1_000_000 }
    demand(named('length'), segment.length, { what: 'its length', unit: 'mm', low: 0.1, high: 1_000_000 })
    demand(named('start area'), segment.areaStart, area)
    demand(named('end area'), segment.areaEnd, area)
    return {
      kind: 'duct',
      length: segment.length / 1000,
      areaStart: segment.areaStart / 10_000,
      areaEnd: segment.areaEnd / 10_000,
      fill: DUCT_FILL[segment.fill],
    }
  })
}
