import type { MultiwayResult, MultiwayResultStatus } from '../../../contract/multiway-result'
import { publish } from '../../shell/page'

/** The last accepted result, and how it stands to the driver groups. It is never saved. */
export const stored = {
  result: null as MultiwayResult | null,
  status: 'none' as MultiwayResultStatus,
  /** Counts the changes of the groups. */
  generation: 0,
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
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
