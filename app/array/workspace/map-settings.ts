import { g } from '../../shell/page-helpers'
import type { Weighting } from '../model/frequency-weighting'

/** What the map bar's controls say. */
export interface MapSettings {
  /** A centre frequency in Hz, "subbb" or "bb". */
  band: string
  weighting: Weighting
  coherent: boolean
  /** Edge of a map cell, m. */
  resolution: number
}

const WEIGHTINGS: readonly string[] = ['A', 'C']

export const mapSettings = (): MapSettings => ({
  band: g('a3d-band') || '1000',
  weighting: WEIGHTINGS.includes(g('a3d-weighting')) ? (g('a3d-weighting') as Weighting) : 'Z',
  coherent: g('a3d-mode') === 'coh',
  resolution: Number(g('a3d-res')) || 0.4,
})

const BAND_AVERAGES: Record<string, string> = {
  bb: 'Broadband 30 Hz–16 kHz (rata-rata)',
  subbb: 'Rata-rata 20–120 Hz',
}

export function bandCaption(band: string): string {
  const hz = Number(band)
  return BAND_AVERAGES[band] ?? (hz >= 1000 ? `${hz / 1000} kHz` : `${band} Hz`)
}
