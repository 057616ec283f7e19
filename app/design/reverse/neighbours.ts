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

  // Multi-way design
  updateDriverGroupField(index: number, path: string, value: string, isNumber: boolean): void
  mwChart: { update(mode: 'none'): void } | null
  resizeMultiwayChart(canvasId: string): void
  /** While true the multi-way chart's crossover lines can be dragged. */
  __mwDragXoEnabled: boolean
}

export const neighbours = page as unknown as Partial<Neighbours>
