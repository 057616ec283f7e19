/*
 * Finds where driver groups disagree with each other or with the cabinet: uneven depths, panel
 * resonances in a passband, and declared volumes that don't fit the geometry. Volumes are compared
 * per chamber if there are valid dividers, otherwise with the whole shell, and both ways use the
 * same sum and tolerance. For chambers, the groups are first assigned by the reach of their cones,
 * and that result feeds the warnings.
 */
import type { BoxDims } from '../../../contract/box-dims'
import type { DriverGroup } from '../../../contract/driver-group'
import type { PanelResonance } from '../../../contract/simulation'
import { rounded, storedNumber, sumOf } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import type { DividerChamberVolumes } from '../../chambers/straight-chambers'
import { mountingRadiusMm } from '../../designer/edits/shelf-holes'
import { litresOf } from '../../multiway/groups/driver-groups'
import type { GroupLayoutEntry } from '../../multiway/layout/group-layout'
import { percentOff } from './shape-record'

/**
 * Groups of one band whose depths lie more than 10 mm apart. A woofer and its horn may bear the same band, but they begin
 * at different corners.
 */
export function offsetWarnings(groups: DriverGroup[]): string[] {
  const bandOf = (group: DriverGroup) => group.band || 'unlabeled'
  // The lower crossover is part of the key, so groups that share a band name but begin at
  // different frequencies are never compared.
  const rangeOf = (group: DriverGroup) => `${bandOf(group)} ${storedNumber(group.crossoverLow)}`
  return [...new Set(groups.map(rangeOf))].flatMap(range => {
    const members = groups.filter(group => rangeOf(group) === range)
    const band = bandOf(members[0])
    const offsets = members.map(({ acousticOffset }) => storedNumber(acousticOffset))
    const spread = Math.max(...offsets) - Math.min(...offsets)
    // A range with a single group has a spread of 0 and ends here. Exactly 10 mm passes as well.
    if (spread <= 10) return []
    // A group without a label is numbered by its place among all groups, not among those of its
    // range.
    const each = members.map(
      (group, i) => `${group.label || `Group ${groups.indexOf(group) + 1}`}=${offsets[i]}mm`,
    )
    return `Band "${band}": acousticOffset tidak seragam antar grup (${each.join(', ')}) — selisih ${spread.toFixed(0)}mm. Kalau grup ini seharusnya sebidang/time-aligned, ini bisa memicu notch di sekitar frekuensi crossover.`
  })
}

export const resonanceWarnings = (panels: PanelResonance[], groups: DriverGroup[]): string[] =>
  panels.flatMap(({ name, freq }) =>
    groups.flatMap(({ label, crossoverLow, crossoverHigh }) => {
      // An upper crossover of 0 means no limit and becomes 20000 Hz.
      const [low, high] = [storedNumber(crossoverLow), storedNumber(crossoverHigh) || 20000]
      // Both ends are inclusive, so a resonance at exactly 300 Hz is reported for a group that
      // ends there and for one that begins there.
      if (freq < low || freq > high) return []
      return `Resonansi panel "${name}" (${freq}Hz) berada di dalam passband grup "${label}" (${low}-${high}Hz) — risiko ikut tereksitasi oleh sinyal grup ini.`
    }),
  )

/** A warning that ends in `rest`, if the groups of one chamber together are more than a tenth off its litres. */
function volumeOff(groups: DriverGroup[], litres: number, rest: string): string[] {
  const sharing = groups.filter(takesShare)
  const declared = rounded(sumOf(sharing, litresOf), 2)
  // Without a positive figure on both sides there is nothing to compare, and 0 keeps the warning
  // silent. Declared volumes of 60 and 40 L in 200 L are 50% off and are told; in 105 L they are
  // about 5% off and pass.
  const off = litres > 0 && declared > 0 ? percentOff(declared, litres) : 0
  if (off <= 10) return []
  const labels = sharing.map(({ label }) => `"${label}"`).join(' + ')
  const figure = `${sharing.length > 1 ? 'jumlah ' : ''}volume declared ${declared}L`
  return [`Grup ${labels}: ${figure} berbeda ${off.toFixed(0)}% dari ${rest}`]
}

/** Without an acoustic divider all groups stand in the whole shell. */
export const wholeShellWarnings = (groups: DriverGroup[], litres: number): string[] =>
  volumeOff(
    groups,
    litres,
    `volume shell internal (${litres.toFixed(1)}L) — box ini BELUM punya divider ber-role "acoustic_divider" sama sekali, jadi seluruh shell adalah satu chamber utuh tempat driver ini berada. Kalau memang box dibagi beberapa sub-chamber secara fisik, tandai panel pembatasnya sebagai acoustic_divider supaya volume per-chamber bisa dihitung dari geometri; kalau memang satu chamber utuh, sesuaikan volume declared-nya ke angka shell di atas (atau abaikan kalau memang disengaja berbeda).`,
  )

type Divided = Extract<DividerChamberVolumes, { valid: true }>

/**
 * A share of the inner length, added to the cone's reach so that rounding can't hide a cone that
 * just touches a divider. Such a cone counts for both chambers.
 */
const ON_DIVIDER = 1e-6

/** The chambers, each with the groups whose cones reach into it. */
export function occupiedChambers(
  { axis, dividers, chambers }: Divided,
  layout: GroupLayoutEntry[],
  bd: BoxDims,
) {
  // Chamber i lies between bounds i and i + 1, so the dividers must be sorted by position and the
  // chambers listed in the same order. One divider at 0.5 gives 0, 0.5 and 1.
  const bounds = [0, ...dividers.map(({ pos }) => pos), 1]
  // A transverse divider splits the depth, any other the width. The matching inner length turns
  // the cone's radius from millimetres into the same 0 to 1 scale as the positions.
  const [along, length] = axis === 'transverse' ? (['nz', bd.iD] as const) : (['nx', bd.iW] as const)
  return chambers.map((chamber, i) => {
    const inside = layout.filter(entry => {
      const [at, reach] = [entry.inChamber[along], mountingRadiusMm(entry) / length + ON_DIVIDER]
      // True for any overlap of cone and chamber, so one group can be listed in several chambers.
      return at + reach >= bounds[i] && at - reach <= bounds[i + 1]
    })
    return { ...chamber, groups: inside.map(({ grp }) => grp) }
  })
}

export function chamberWarnings(chambers: { volumeL: number; groups: DriverGroup[] }[]) {
  const all = [...new Set(chambers.flatMap(({ groups }) => groups))]
  // These groups are taken out of every chamber's sum, since their volume can't be assigned to one
  // side. Each is named once after the volume warnings, however many chambers it reaches.
  const straddling = all.filter(group => chambers.filter(({ groups }) => groups.includes(group)).length > 1)
  const differing = chambers.flatMap(({ volumeL, groups }) => {
    const inside = groups.filter(group => !straddling.includes(group))
    const rest = `volume aktual chamber-nya (${volumeL}L, dari geometri divider) — klik "Pakai" di editor grup untuk sinkronkan, atau abaikan kalau memang disengaja.`
    return volumeOff(inside, volumeL, rest)
  })
  return [
    ...differing,
    ...straddling.map(
      ({ label }) =>
        `Grup "${label}": footprint driver-nya (radius dari Sd) menjorok melewati batas divider ke lebih dari satu chamber — volume per-chamber tidak bisa dibandingkan bersih. Ini biasanya berarti divider-nya terlalu dekat dengan driver (cek dividerCrossingWarnings di get_designer_layout untuk kasus yang sama).`,
    ),
  ]
}
