import { g } from '../../../shell/page-helpers'
import { type Choice, choose, chosen } from '../maps/map-bar'
import { DEFAULT_TOP, setArrayScaleMode } from '../maps/map-scale'
import { lastView, type ViewName } from '../scene/named-views'
import { type Fields, isNumber } from './file-values'

/** How a design's maps are shown: the map bar's controls and the camera. */
export interface MapDisplay extends Record<Choice, string> {
  /** Top of the fixed colour scale, dB. */
  scaleFixedDb: number
  view: ViewName
}

const USUAL = { band: '1000', mode: 'coh', resolution: '0.4', scaleMode: 'fixed', weighting: 'Z' }

export function mapDisplay(): MapDisplay {
  const top = g('a3d-scaleFixedVal')
  return {
    band: chosen('band') || USUAL.band,
    mode: chosen('mode') || USUAL.mode,
    resolution: chosen('resolution') || USUAL.resolution,
    scaleMode: chosen('scaleMode') || USUAL.scaleMode,
    scaleFixedDb: top === '' ? DEFAULT_TOP : Number(top),
    weighting: chosen('weighting') || USUAL.weighting,
    view: lastView,
  }
}

/** Sets the map bar from a file. A value that it doesn't offer leaves its control as it is. */
export function showMapDisplay(display: Fields): void {
  for (const choice of Object.keys(USUAL) as Choice[]) choose(choice, display[choice])
  const top = document.getElementById('a3d-scaleFixedVal') as HTMLInputElement | null
  if (top && display.scaleFixedDb != null && isNumber(display.scaleFixedDb)) {
    top.value = String(Number(display.scaleFixedDb))
  }
  setArrayScaleMode()
}

const VIEWS: readonly unknown[] = ['3d', 'top', 'side']

export const viewIn = (display: Fields): ViewName =>
  VIEWS.includes(display.view) ? (display.view as ViewName) : '3d'
