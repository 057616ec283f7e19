import type { MultiwayResult, MultiwayResultStatus } from '../../../contract/multiway-result'
import type { PortRecommendation } from '../../../contract/simulation'
import { publish } from '../../shell/page'

/** The last accepted result, and how it stands to the driver groups. It is never saved. */
export const stored = {
  result: null as MultiwayResult | null,
  status: 'none' as MultiwayResultStatus,
  /** Counts the changes of the groups. */
  generation: 0,
}

/**
 * For each group, the port of the last result. Once the groups have changed its length is still the best guess, but
 * its size may be another.
 */
export const simulatedPorts = (): (Partial<PortRecommendation> | undefined)[] =>
  (stored.result?.bands ?? []).map(({ unfilteredMetrics }) => {
    const port = unfilteredMetrics?.portRecommendation
    return stored.status === 'current' ? port : port && { length: port.length }
  })

/** Bands go with the groups by position, also while a refused group keeps the next result away. */
export function removeBand(index: number): void {
  if (stored.result) stored.result = { ...stored.result, bands: stored.result.bands.toSpliced(index, 1) }
}

const published = publish({
  get multiwayData() {
    return stored.result
  },
  set multiwayData(result) {
    stored.result = result
  },
  get __mwResultStatus() {
    return stored.status
  },
  set __mwResultStatus(status) {
    stored.status = status
  },
  get __mwGeneration() {
    return stored.generation
  },
  set __mwGeneration(generation) {
    stored.generation = generation
  },
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
