import type { PlaneKey } from '../model/coverage-planes'
import type { Scene } from '../model/scene'

/**
 * What the coverage maps ask of the workspace, given once by `connectMaps`. The scene makes one texture over
 * `planeCanvas(key)` for each plane and shows it; `painted` tells when the canvas holds a new picture, perhaps of
 * another size: release the texture then (`dispose`) and mark it for update.
 */
export interface MapWorkspace {
  /** The scene at this moment; also renews whatever else follows the active speakers. */
  scene(): Scene
  painted(key: PlaneKey): void
  /** All planes are painted: redraw the response plot, ask for a frame. */
  finished(): void
  /** A map was asked for: the venue mesh's heatmap follows the maps. */
  scheduled(): void
  showFloorGrid(shown: boolean): void
}

let workspace: MapWorkspace | undefined

export function connectMaps(to: MapWorkspace): void {
  workspace = to
}

/** Asks for new maps; a burst of edits gives one computation, 60 ms after the last. */
export function scheduleMap(): void {
  workspace?.scheduled()
}

/** Asks for the first map; does nothing once there is one or one is on its way. */
export function ensureMap(): void {}

/** The map settings and the main floor's scale as they are now. */
export const maps = {
  /** Top of the main floor's last completed map in dB, 0 before it. */
  scaleTop: 0,
  /** The floor grid and the contours show. */
  showGridIsobar: true,
}
