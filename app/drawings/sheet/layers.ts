/*
 * Decides which design elements the sheet draws: a type is mapped to its layer, whose switch in
 * the shared, mutable `drawingLayers` is read at each call.
 */
import { ET } from '../../../contract/design-element'

/** What the sheet shows. Never saved. */
export const drawingLayers: Record<string, boolean> = {
  structure: true,
  horn: true,
  fittings: true,
  dims: true,
  heatmap: false,
}

export const DRAWING_LAYER_OF_TYPE: Record<string, string> = {
  [ET.V_SHELF]: 'structure',
  [ET.H_BRACE]: 'structure',
  horn_wing: 'horn',
  [ET.GROUP_DUCT]: 'horn',
  [ET.DRIVER]: 'fittings',
  [ET.GROUP_DRIVER]: 'fittings',
  [ET.PORT]: 'fittings',
  [ET.GROUP_PORT]: 'fittings',
  [ET.GROUP_HORN]: 'fittings',
  [ET.TERMINAL]: 'fittings',
  [ET.DAMPING]: 'fittings',
  [ET.REFLECTOR]: 'fittings',
  [ET.HARDWARE]: 'fittings',
}

/**
 * A type without a layer yields undefined, which is not false, so it stays visible.
 */
export const isLayerShown = (type: string) => drawingLayers[DRAWING_LAYER_OF_TYPE[type]] !== false
