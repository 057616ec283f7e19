import { type ColorRepresentation, GridHelper } from 'three'

/** After every part of a model, however translucent. */
export const GRID_ORDER = 10

/**
 * The lines of a floor at `height`. The camera may stand below it and a panel may pass through it, so they are drawn
 * last and at the far end of the depth range: they appear only where nothing of the model is.
 */
export function floorGrid(height: number, axes: ColorRepresentation, lines: ColorRepresentation): GridHelper {
  const grid = new GridHelper(200, 20, axes, lines).translateY(height)
  grid.renderOrder = GRID_ORDER
  // What is opaque is drawn before all that isn't, whatever its order.
  grid.material.transparent = true
  grid.onBeforeRender = renderer => renderer.getContext().depthRange(1, 1)
  grid.onAfterRender = renderer => renderer.getContext().depthRange(0, 1)
  return grid
}
