import { choose, chosen, optionsOf } from '../maps/map-bar'
import { redraw } from '../redraw'

interface CoverageOptions {
  /** Hz; the nearest band is taken. */
  freqHz?: number | null
  /** A band as the map bar names it, or "subbb" or "bb". It wins over `freqHz`. */
  band?: string | null
  /** "power" or "coherent". */
  mode?: string | null
}

/** Sets the map bar. Returns its band and mode, null where a control is missing. */
export function setCoverage({ freqHz, band, mode }: CoverageOptions) {
  if (freqHz != null) choose('band', nearestBand(freqHz))
  if (band != null) choose('band', band)
  if (mode != null) choose('mode', mode === 'power' || mode === 'pow' ? 'pow' : 'coh')
  redraw.scheduleMap()
  return { band: chosen('band'), mode: chosen('mode') }
}

/** In octaves, not in Hz: 90 Hz is nearer to 125 than to 63. The averages have no frequency. */
function nearestBand(hz: number): number {
  const distance = (band: number) => Math.abs(Math.log(band / hz))
  const bands = optionsOf('band').map(Number).filter(Number.isFinite)
  return bands.sort((a, b) => distance(a) - distance(b))[0]
}
