import { html, nothing, render } from 'lit-html'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { P } from '../project-store'
import { provide } from '../redraw'
import { paintCabinetSelectionDom } from '../select'
import { selection } from '../selection'
import { areaInspector, audienceInspector } from './audience'
import { micInspector } from './microphone'
import { roomInspector } from './room'
import { speakerInspector } from './speaker'
import { wallInspector } from './wall'
import { zoneInspector } from './zone'
import './inspector.css'

const panel = document.getElementById('a3d-insp')
let isDrawing = false

/**
 * Draws the inspector for what is selected. Elements of the same object are kept, so that the focus survives: a
 * field that redraws the panel when it is left must not take away the one that is entered.
 */
function renderInsp(): void {
  if (!panel) return
  // The click of a button that moves before it is released would be lost. And a field that is taken away while it is
  // typed in finishes its edit, which asks for the panel in the middle of its drawing.
  if (isDrawing || panel.querySelector(':is(button, label, input):active')) {
    requestAnimationFrame(renderInsp)
    return
  }
  isDrawing = true
  try {
    render(inspector(), panel)
  } finally {
    isDrawing = false
  }
  paintCabinetSelectionDom()
}
provide({ renderInsp })

function inspector() {
  const { kind, id } = selection.sel
  const isSelected = (record: { id: number }) => record.id === id
  switch (kind) {
    case 'room':
      return shown(P.room, roomInspector)
    case 'aud':
      return shown(P.aud, audienceInspector)
    case 'area':
      return shown(P.areas.find(isSelected), areaInspector)
    case 'wall':
      return shown(P.walls.find(isSelected), wallInspector)
    case 'mic':
      return shown(P.mic.find(isSelected), micInspector)
    case 'zone':
      return shown(P.zones.find(isSelected), zoneInspector)
    case 'spk': {
      const speaker = P.spk.find(isSelected)
      return speaker && MODELS.has(speaker.model) ? shown(speaker, speakerInspector) : NOTHING_SELECTED
    }
  }
}

let shownRecord: object | undefined

/**
 * Another record gets new elements: what is typed in a field must never reach a record that it wasn't shown for.
 * The panel is emptied for that, because `keyed` never lets go of replaced elements around a `region` or a `ref`.
 */
function shown<Item extends object>(record: Item | undefined, template: (record: Item) => unknown) {
  if (record !== shownRecord) render(nothing, panel!)
  shownRecord = record
  return record ? template(record) : nothing
}

const NOTHING_SELECTED = html`<p class="note">
  Pilih speaker, mikrofon, atau bagian venue di daftar kiri, atau klik objeknya di tampilan 3D.
</p>`
