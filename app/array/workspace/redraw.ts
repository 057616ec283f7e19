import type { PlaneKey } from '../model/maps/coverage-planes'

/**
 * What the workspace draws, each under its name. The piece that draws a thing provides it while it loads, and
 * whoever changed something calls it here, so no two pieces need to import each other. Until a piece has loaded
 * (the 3-D scene comes last, with its library) its names do nothing: it draws everything when it starts.
 */
interface Redraw {
  /** Room, stage, audience planes and areas. Requests no frame by itself. */
  buildRoom(): void
  buildSpeakers(): void
  /** One speaker that moves, at the cost of that speaker. */
  buildSpeaker(id: number): void
  /** Those that the selection marks, and those that it marked before. */
  markSpeakers(): void
  buildMics(): void
  buildWalls(): void
  markWalls(): void
  /** One frame of the 3-D view. */
  requestRender(): void
  setView(view: 'top' | 'side' | '3d'): void
  /** Takes the camera to where the chosen view begins. */
  frameView(): void
  /** A plane's canvas holds a new coverage map. */
  showMap(plane: PlaneKey): void
  showFloorGrid(shown: boolean): void
  /** The corners of the area that is being drawn. */
  updatePolyDraftPreview(): void
  /** The heatmap on the venue mesh, 120 ms after the last call and only while it is switched on. */
  scheduleMeshHeatmap(): void
  /** The same levels in the colours of the new maps. */
  recolourMeshHeatmap(): void
  renderLists(): void
  /** The whole inspector for the present selection. Not while a field in it is being typed in. */
  renderInsp(): void
  /** The toolbar's list of models, after the catalogue got a new one. */
  populateModelDropdown(): void
  /** Coverage maps, 60 ms after the last call. */
  scheduleMap(): void
  /** The response card of the plotted microphone. */
  drawResp(): void
  /** The Sub Designer's list of speakers, and what it offers for them. */
  showSubs(): void
  /** What the Sub Designer last reported: the project that it was designed for is gone. */
  forgetSubDesign(): void
  /** The same after an edit, which may have made its figures untrue. */
  checkSubDesign(): void
  /** The figures of the group in the inspector, likewise. */
  checkGroupDesign(): void
}

const nothingYet = () => {}

export const redraw = new Proxy({} as Redraw, {
  get: (pieces, name) => Reflect.get(pieces, name) ?? nothingYet,
})

export function provide(pieces: Partial<Redraw>): void {
  Object.assign(redraw, pieces)
}
