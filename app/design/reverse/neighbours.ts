import { page } from '../../shell/page'

/** An Array speaker as far as the driver-alignment panel reads it. */
export interface ArraySpeaker {
  name: string
  /** Set on a subwoofer group. */
  subgrid?: unknown
  /** One entry per cabinet. */
  elementX?: number[]
  /** ms per cabinet; absent when all are 0 */
  elementDelayMs?: number[]
}

interface NewSpeaker {
  model: string
  name: string
  elementCount: number
  splaysDeg: number[]
}

/** What the Reverse view asks of other subsystems: each may be missing, and is looked up at the moment of the call. */
interface Neighbours {
  Array3D: {
    refreshQuorselModel?(): void
    addSpeaker(options: NewSpeaker): { name: string }
    getRawProject?(): { spk: ArraySpeaker[] }
    setElementDelay(change: { name: string; elementIndex: number; delayMs: number }): unknown
  }
}

export const neighbours = page as unknown as Partial<Neighbours>
