import type { ChartConfiguration } from 'chart.js'
import type { Point } from '../../../core/geometry/outline'
import { type FrequencyChart, fitToBox } from '../../display/frequency-chart'
import { publish } from '../../shell/page'

let kit: typeof import('../../display/chart-kit') | undefined

/** Without the kit a result is shown without its charts. */
export async function loadChartKit(): Promise<void> {
  kit ??= await import('../../display/chart-kit').catch(() => undefined)
}

/** A canvas whose chart is built anew with every result. It travels: to the floating window, to the Reverse view. */
class ChartSlot {
  chart: FrequencyChart | null = null
  readonly canvasId: string
  #stopFitting = () => {}

  constructor(canvasId: string) {
    this.canvasId = canvasId
  }

  get canvas() {
    return document.getElementById(this.canvasId) as HTMLCanvasElement | null
  }

  build(configuration: ChartConfiguration<'line', Point[]>): void {
    const { canvas } = this
    if (!canvas || !kit) return
    // Starting from the former size, the new chart is drawn once and nothing jumps.
    const { width, height } = this.chart ?? canvas
    this.clear()
    Object.assign(canvas, { width, height })
    this.chart = new kit.Chart(canvas, configuration)
    this.refit()
  }

  /** Follows the size of wherever the canvas stands now. */
  refit(): void {
    this.#stopFitting()
    if (this.chart) this.#stopFitting = fitToBox(this.chart)
  }

  clear(): void {
    this.#stopFitting()
    this.chart?.destroy()
    this.chart = null
  }
}

export const combined = new ChartSlot('cMultiwaySPL')
export const directional = new ChartSlot('cMultiwayDirectional')
export const directivity = new ChartSlot('cMultiwayDir')
export const SLOTS = [combined, directional, directivity]

const published = publish({
  get mwChart() {
    return combined.chart
  },
  get mwDirectionalChart() {
    return directional.chart
  },
  get mwDirChart() {
    return directivity.chart
  },
  resizeMultiwayChart: (canvasId: string): void => SLOTS.find(slot => slot.canvasId === canvasId)?.refit(),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
