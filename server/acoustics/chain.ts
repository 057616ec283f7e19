/*
 * Turns a user's list of ducts and chambers into the sections that Path takes, in the same order.
 * Each segment's figures go through demand under a name that tells its place, then change from
 * litres, mm and cm² to SI units. An empty list gives no sections, which cabinetOf takes as a side
 * without a chain.
 */
import type { NetworkSegment } from '../../contract/network-segment'
import { inLanguage } from '../language'
import { DUCT_FILL, type Fill } from './air-path/fill'
import type { Section } from './air-path/path'
import { demand, type Meaning } from './plausible'

/** The user's chain of ducts and chambers as sections of a path. Chambers get the cabinet's damping. */
export function sectionsOf(chain: readonly NetworkSegment[], chamberFill: Fill): Section[] {
  return chain.map((segment, i) => {
    // Counts places in the whole chain, not per kind: a chamber after one duct is "Chamber 2".
    const name = `${segment.type === 'duct' ? 'Duct' : 'Chamber'} ${i + 1}`
    const named = (en: string, id: string) => `${name}: ${inLanguage({ id, en })}`
    if (segment.type === 'chamber') {
      demand(named('volume', 'volume'), segment.volume, {
        what: 'its volume',
        unit: 'L',
        low: 0.001,
        high: 1_000_000,
      })
      return { kind: 'chamber', volume: segment.volume / 1000, fill: chamberFill }
    }
    const area: Meaning = { what: 'the cross-section there', unit: 'cm²', low: 0.01, high: 1_000_000 }
    demand(named('length', 'panjang'), segment.length, {
      what: 'its length',
      unit: 'mm',
      low: 0.1,
      high: 1_000_000,
    })
    demand(named('start area', 'luas awal'), segment.areaStart, area)
    demand(named('end area', 'luas akhir'), segment.areaEnd, area)
    // 300 mm become 0.3 m, and 250 cm² become 0.025 m².
    return {
      kind: 'duct',
      length: segment.length / 1000,
      areaStart: segment.areaStart / 10_000,
      areaEnd: segment.areaEnd / 10_000,
      fill: DUCT_FILL[segment.fill],
    }
  })
}
