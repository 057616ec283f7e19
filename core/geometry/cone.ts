/** The radius in mm of a cone of so many cm². */
export const coneRadiusMm = (areaCm2: number) => Math.sqrt(Math.max(0, areaCm2) / Math.PI) * 10

/** A driver whose basket isn't known is taken to be so much wider than its cone. */
export const FLANGE_PER_CONE = 1.22
