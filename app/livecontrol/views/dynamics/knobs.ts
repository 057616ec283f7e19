/*
 * Draws the sliders and the active switch of one dynamics band and puts their positions straight
 * into the band's own `values`. Moving a slider changes that object and calls `paint`; letting it
 * go calls `write`, but only if `isTurned` is set on the band. The checkbox writes at once,
 * whatever that mark says.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'
import type { DynamicsBand } from './dynamics-bands'

const KNOBS = [
  { field: 'freqHz', title: 'FREQ (Hz)', min: 20, max: 20_000, step: 10, unit: '' },
  { field: 'q', title: 'Q', min: 0.2, max: 10, step: 0.1, unit: '' },
  { field: 'gainDb', title: 'GAIN', min: -18, max: 18, step: 0.1, unit: 'dB' },
  { field: 'rangeDb', title: 'RANGE', min: -18, max: 18, step: 0.1, unit: 'dB' },
  { field: 'thresholdDb', title: 'THRESHOLD', min: -60, max: 0, step: 1, unit: 'dB' },
  { field: 'attackMs', title: 'ATTACK', min: 0.5, max: 500, step: 1, unit: 'ms' },
  { field: 'releaseMs', title: 'RELEASE', min: 5, max: 5000, step: 5, unit: 'ms' },
] as const

/** A knob changes its own field alone: the other sliders show their values snapped to a step. */
export function knobRow(band: DynamicsBand, paint: () => void, write: () => void) {
  const { values, isLocked } = band
  const tick = (event: Event) => {
    // The box shows the opposite of what is stored: ticked means `bypassed` is false.
    values.bypassed = !fieldOf(event).checked
    write()
  }
  // Also on the pointer's release: a slider that ends where it began reports no change, yet has snapped the value.
  const release = () => band.isTurned && write()
  const knob = ({ field, title, min, max, step, unit }: (typeof KNOBS)[number]) => {
    const turn = (then: () => void) => (event: Event) => {
      const position = fieldOf(event).valueAsNumber
      // Compare before the next line overwrites the held value. The mark is only ever set here,
      // not cleared: a held Q of 1.23 sits at 1.2 on the 0.1 grid, so the first event marks the
      // band as turned.
      band.isTurned ||= position !== values[field]
      values[field] = position
      then()
    }
    return html`<label class="field">${title}
      <input type="range" name=${field} min=${min} max=${max} step=${step} ?disabled=${isLocked}
        .value=${live(String(values[field]))} @input=${turn(paint)} @change=${turn(release)} @pointerup=${release}>
      <output class="num">${values[field].toFixed(step < 1 ? 1 : 0)}<small>${unit}</small></output>
    </label>`
  }
  return html`<div class="inset dyn-knobs" style="--hue: ${band.colour}">
    <label class="check"><input type="checkbox" ?disabled=${isLocked} .checked=${live(!values.bypassed)} @change=${tick}>Band Active</label>
    ${KNOBS.map(knob)}
  </div>`
}
