import type { Weighting } from '../../../../core/signal/frequency-weighting'

// The controls over the viewport that say what the coverage maps show.

const CONTROLS = {
  band: 'a3d-band',
  mode: 'a3d-mode',
  resolution: 'a3d-res',
  scaleMode: 'a3d-scaleMode',
  weighting: 'a3d-weighting',
}
export type Choice = keyof typeof CONTROLS

const controlOf = (choice: Choice) => document.getElementById(CONTROLS[choice]) as HTMLSelectElement | null

/** null when the control is missing. */
export const chosen = (choice: Choice): string | null => controlOf(choice)?.value ?? null

export const optionsOf = (choice: Choice): string[] =>
  Array.from(controlOf(choice)?.options ?? [], ({ value }) => value)

/** Any other value than those of the control changes nothing. The caller asks for new maps. */
export function choose(choice: Choice, value: unknown): void {
  const control = controlOf(choice)
  if (control && optionsOf(choice).includes(String(value))) control.value = String(value)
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
