import { page } from './page'

/** A chart as far as the theme recolours it. */
export interface ChartWithGrid {
  options: { scales?: Record<string, { grid?: { color?: unknown } } | undefined> }
  update(mode: 'none'): void
}

/**
 * What the shell asks of the subsystems, which it doesn't know: each may be missing, and is looked up at the moment
 * of the call. The shell's own view of them, so that no subsystem has to be imported here.
 */
interface Neighbours {
  // single-driver design
  charts: Record<string, ChartWithGrid | undefined>
  updateArray(): void
  initReverseDesigner(): void
  // multi-way
  mwChart: ChartWithGrid | null
  mwDirectionalChart: ChartWithGrid | null
  mwDirChart: ChartWithGrid | null
  resizeMultiwayChart(canvasId: string): void
  // drawings
  init3D(): void
  update3D(): void
  resize3D(): void
  resizeExploded3D(): void
  drawInternal(): void
  redrawTechDrawing(): void
  // Array workspace, measurement
  Array3D: { ensureMap?(): void; resize?(): void }
  setArrayMode(mode: 'design' | 'meas'): void
  // assistant
  chatHistory: unknown[]
  appendMsg(text: string, role: 'user' | 'ai'): HTMLElement
  sendChat(): void
}

export const neighbours = page as unknown as Partial<Neighbours>
