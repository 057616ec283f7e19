import { redraw } from './redraw'
import {
  type ClickKeys,
  chooseCabinet,
  chooseObject,
  isCabinetActive,
  type SelectionKind,
  selection,
} from './selection'

/** Selects an object for the inspector, the lists and the 3-D view. Takes no undo step and saves nothing. */
export function select(kind: SelectionKind, id: number | null): void {
  chooseObject(kind, id)
  redraw.renderLists()
  redraw.renderInsp()
  redraw.markSpeakers()
  redraw.buildMics()
  redraw.markWalls()
  redraw.drawResp()
  if (selection.soloMode) redraw.scheduleMap()
}

/**
 * Selects one cabinet of a speaker, or changes the multi-selection by the keys held. The inspector stays in place
 * when it already shows the speaker, so its list of cabinets keeps its scroll position.
 */
export function selectCabinet(id: number, index: number, keys?: ClickKeys): void {
  const isShown = selection.sel.kind === 'spk' && selection.sel.id === id
  chooseCabinet(id, index, keys)
  selection.sel = { kind: 'spk', id }
  redraw.renderLists()
  redraw.markSpeakers()
  redraw.drawResp()
  if (!isShown) redraw.renderInsp()
  paintCabinetSelectionDom()
  if (selection.soloMode) redraw.scheduleMap()
}

/** Marks the selected cabinets in the inspector's buttons and splay rows without rebuilding them. */
export function paintCabinetSelectionDom(): void {
  const inspector = document.getElementById('a3d-insp')
  for (const element of inspector?.querySelectorAll<HTMLElement>('[data-cabinet-select]') ?? []) {
    const { speakerId, cabinetSelect } = element.dataset
    element.setAttribute('aria-pressed', String(isCabinetActive(Number(speakerId), Number(cabinetSelect))))
  }
  for (const row of inspector?.querySelectorAll<HTMLElement>('[data-splay-governs]') ?? []) {
    const { speakerId, splayGoverns } = row.dataset
    row.classList.toggle('active', isCabinetActive(Number(speakerId), Number(splayGoverns)))
  }
}

/** Returns the new mode. */
export function toggleMultiSelTouchMode(on?: boolean | null): boolean {
  selection.multiSelTouchMode = on == null ? !selection.multiSelTouchMode : Boolean(on)
  redraw.renderInsp()
  return selection.multiSelTouchMode
}
