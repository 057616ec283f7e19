/*
 * Adds sources as complex numbers, so phase counts: two at 0 dB give 6.02 dB in phase and cancel
 * when 180° apart.
 */
import { toDegrees, toRadians } from '../../../core/geometry/angles'
import { magnitudeDb, magnitudeOfDb } from '../../../core/signal/decibels'
import type { FilterResponse } from '../../../core/signal/filter-response'

/** What several sources give together at one frequency. */
export function vectorSum(bands: readonly FilterResponse[]): FilterResponse {
  // With no sources the sum stays at magnitude 0 and angle 0°.
  let re = 0
  let im = 0
  for (const { db, deg } of bands) {
    const magnitude = magnitudeOfDb(db)
    re += magnitude * Math.cos(toRadians(deg))
    im += magnitude * Math.sin(toRadians(deg))
  }
  return { db: magnitudeDb(Math.hypot(re, im)), deg: toDegrees(Math.atan2(im, re)) }
}
