import { rounded } from '../../core/numbers'
import type { FloodFillChamberVolumes, FloodFillRefusal, RegionEntry } from './flood-fill/flooded-chambers'

export interface PressureRegion extends RegionEntry {
  /** Of the driver group that stands in it. */
  label?: string
  /** 1 for the smallest region, 0 for the largest. */
  pressureIndex: number
}

export type ChamberPressureHeatmap = { valid: true; regions: PressureRegion[] } | FloodFillRefusal

/** One cell wide or deep: what the grid leaves between a panel and a wall. */
const isCrumb = ({ xMinMm, xMaxMm, zMinMm, zMaxMm }: RegionEntry) => xMaxMm <= xMinMm || zMaxMm <= zMinMm

/** Driven alike, sealed volumes build pressure as 1 / volume. An index among themselves, not a level. */
export function pressureHeatmap(volumes: FloodFillChamberVolumes): ChamberPressureHeatmap {
  if (!volumes.valid) return volumes
  const entries = [...volumes.chambers, ...(volumes.orphanRegions ?? [])].filter(({ volumeL }) => volumeL > 0)
  // On the scale, one crumb would paint every real chamber blue.
  const pressures = entries.filter(entry => !isCrumb(entry)).map(({ volumeL }) => 1 / volumeL)
  const [low, high] = [Math.min(...pressures), Math.max(...pressures)]
  const indexOf = (entry: RegionEntry) => {
    if (isCrumb(entry)) return 1
    return high > low ? rounded((1 / entry.volumeL - low) / (high - low), 3) : 0.5
  }
  return { valid: true, regions: entries.map(entry => ({ ...entry, pressureIndex: indexOf(entry) })) }
}
