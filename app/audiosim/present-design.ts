// What Audio Sim takes from the cabinet that is being designed.
import { isMultiWayActive } from '../design/form-values'
import { simData } from '../design/simulation'
import { page } from '../shell/page'
import { g } from '../shell/page-helpers'
import { voicingF3, voicingStages } from './playback/voicing'

/** The F3 of the voicing chain, Hz. */
export function getSimF3(): number {
  const combined = isMultiWayActive() ? page.multiwayData?.metrics?.f3 : null
  return voicingF3(g, combined || simData?.metrics.f3)
}

export const presentVoicing = () => voicingStages(g, getSimF3(), simData?.panelResonances[0]?.freq)

/** null while the design has no result. */
export function predictedResponse(): { frequencies: number[]; spl: number[] } | null {
  if (!isMultiWayActive()) return simData
  const { frequencies, combinedSPL } = page.multiwayData ?? {}
  return frequencies && combinedSPL ? { frequencies, spl: combinedSPL } : null
}
