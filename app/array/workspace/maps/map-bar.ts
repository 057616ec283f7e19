import type { Weighting } from '../../../../core/signal/frequency-weighting'

// The controls over the viewport that say what the coverage maps show.

/** Centre frequencies of the map's bands, Hz. */
export const BAND_OPTIONS = [30, 50, 63, 125, 250, 500, 1000, 2000, 4000, 8000]

/** The select controls, with the values that may be chosen from outside. */
const CHOICES = {
  band: { control: 'a3d-band', values: [...BAND_OPTIONS.map(String), 'subbb', 'bb'] },
  mode: { control: 'a3d-mode', values: ['coh', 'pow'] },
  resolution: { control: 'a3d-res', values: ['0.6', '0.4', '0.25'] },
  scaleMode: { control: 'a3d-scaleMode', values: ['fixed', 'auto'] },
  weighting: { control: 'a3d-weighting', values: ['A', 'C', 'Z'] },
}
export type Choice = keyof typeof CHOICES

const controlOf = (choice: Choice) =>
  document.getElementById(CHOICES[choice].control) as HTMLSelectElement | null

/** null when the control is missing. */
export const chosen = (choice: Choice): string | null => controlOf(choice)?.value ?? null

/** Any other value than those of the control changes nothing. The caller asks for new maps. */
export function choose(choice: Choice, value: unknown): void {
  const control = controlOf(choice)
  if (control && CHOICES[choice].values.includes(String(value))) control.value = String(value)
}

/** What the controls say, for a prediction. */
export interface MapSettings {
  /** A centre frequency in Hz, "subbb" or "bb". */
  band: string
  weighting: Weighting
  coherent: boolean
  /** Edge of a map cell, m. */
  resolution: number
}

export const mapSettings = (): MapSettings => ({
  band: chosen('band') || '1000',
  weighting: (chosen('weighting') || 'Z') as Weighting,
  coherent: chosen('mode') === 'coh',
  resolution: Number(chosen('resolution')) || 0.4,
})

const BAND_AVERAGES: Record<string, string> = {
  bb: 'Broadband 30 Hz–16 kHz (rata-rata)',
  subbb: 'Rata-rata 20–120 Hz',
}

export function bandCaption(band: string): string {
  const hz = Number(band)
  return BAND_AVERAGES[band] ?? (hz >= 1000 ? `${hz / 1000} kHz` : `${band} Hz`)
}
