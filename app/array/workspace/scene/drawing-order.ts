/**
 * Whatever is see-through is drawn in this order, at any camera angle. Without an order of its own it has 0, like the
 * slabs under the maps.
 */
export const ORDER = {
  /** What hides whatever stands behind it: grilles, drivers, selected cabinets. */
  solids: -1,
  /** The lowest map; higher tiers come after it. */
  maps: 5,
  /** Outlines and microphones, which the maps would hide. */
  overMaps: 6,
  /** Let the maps hide the venue mesh's heatmap where that lies under them. */
  heatmapScreens: 7,
  heatmapDots: 8,
  rays: 10,
  selectedOutlines: 20,
  selectedRings: 21,
  selectedRays: 30,
  /** The area that is being drawn. */
  polygonDraft: 40,
}
