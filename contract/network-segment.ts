import * as v from 'valibot'
import { number, numberOrZero } from './plain-values'

const optionalNumber = v.nullish(number)

/** A tunnel. The angles describe drawings and mitre cuts; sound sees length, areas and fill. */
export const DuctSegment = v.object({
  type: v.literal('duct'),
  /** mm along the path */
  length: numberOrZero,
  /** cm² */
  areaStart: numberOrZero,
  /** cm²; a taper when it differs from `areaStart` */
  areaEnd: numberOrZero,
  /** Fold of the path where this duct joins one before it, degrees. */
  turnAngle: numberOrZero,
  fill: v.fallback(v.picklist(['none', 'light', 'medium', 'heavy']), 'none'),
  azimuthDeg: optionalNumber,
  elevationDeg: optionalNumber,
})

/** A volume. The three sizes are for drawings and machining; without them it is drawn as a cube. */
export const ChamberSegment = v.object({
  type: v.literal('chamber'),
  /** L */
  volume: numberOrZero,
  widthMm: optionalNumber,
  heightMm: optionalNumber,
  depthMm: optionalNumber,
})

/**
 * One element of the path that sound takes from a cone. A chamber with more path behind it is a side volume; at the
 * end of the path a chamber closes it and a duct is an open mouth.
 */
export const NetworkSegment = v.variant(
  'type',
  [DuctSegment, ChamberSegment],
  'should be a segment of type duct or chamber',
)

export const NetworkChain = v.pipe(
  v.array(NetworkSegment, 'should be a list of segments'),
  v.maxLength(200, 'should hold at most 200 segments'),
)

export type DuctSegment = v.InferOutput<typeof DuctSegment>
export type ChamberSegment = v.InferOutput<typeof ChamberSegment>
export type NetworkSegment = v.InferOutput<typeof NetworkSegment>
