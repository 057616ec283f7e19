/*
 * Holds the ready-made horns and cuts a horn down to its geometry. newHornConfig and
 * applyHornPreset pass a preset through hornGeometry, so the group gets neither the label nor the
 * catalogue's own object.
 */
import type { HornConfig, HornProfile } from '../../../contract/driver-group'

const preset = (
  label: string,
  mouthWidth: number,
  mouthHeight: number,
  profile: HornProfile,
  coverageH: number,
  coverageV: number,
) => ({ label, mouthWidth, mouthHeight, profile, coverageH, coverageV })

export const HORN_PRESETS: Record<string, HornConfig & { label: string }> = {
  cd_90x40: preset('CD 90°×40° (mis. JBL 2380-style)', 300, 150, 'cd', 90, 40),
  cd_60x40: preset('CD 60°×40° (generic compact)', 220, 150, 'cd', 60, 40),
  cd_120x60: preset('CD 120°×60° (wide-coverage)', 420, 210, 'cd', 120, 60),
  conical_90: preset('Conical 90°×90° (small format)', 200, 200, 'conical', 90, 90),
  exp_60: preset('Exponential 60° (vintage, beams)', 250, 250, 'exponential', 60, 60),
}

/** A new horn record, without whatever else the given one holds. */
export function hornGeometry(horn: HornConfig): HornConfig {
  // The fixed key order matters too: switchPart compares horns by their JSON text.
  const { mouthWidth, mouthHeight, profile, coverageH, coverageV } = horn
  return { mouthWidth, mouthHeight, profile, coverageH, coverageV }
}
