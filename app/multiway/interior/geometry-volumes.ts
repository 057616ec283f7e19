import { page, publish } from '../../shell/page'
import { groupLayoutPositions } from '../layout/present-layout'

/** Litres by group label. It has no prototype, because a label can be any text. */
type VolumesByLabel = Record<string, number | undefined>

const byLabel = (pairs: [string, number][]): VolumesByLabel =>
  Object.setPrototypeOf(Object.fromEntries(pairs), null)

/** A group on a divider lies in both chambers, and takes the later. */
const ON_DIVIDER = 1e-6

/** The chamber that the designer's acoustic dividers leave to each group; null without any. */
export function getGeometryVolumesByLabel(): VolumesByLabel | null {
  const straight = page.computeChamberVolumesFromDividers?.()
  if (straight?.valid && straight.chambers.length) {
    const bounds = [0, ...straight.dividers.map(({ pos }) => pos), 1]
    const along = straight.axis === 'transverse' ? 'nz' : 'nx'
    const layout = groupLayoutPositions()
    return byLabel(
      straight.chambers.flatMap(({ volumeL }, i) =>
        layout
          .filter(
            entry => entry[along] >= bounds[i] - ON_DIVIDER && entry[along] <= bounds[i + 1] + ON_DIVIDER,
          )
          .map(({ grp }): [string, number] => [grp.label, volumeL]),
      ),
    )
  }
  const flooded = page.computeChamberVolumesPolygon?.()
  if (!flooded?.valid || !flooded.chambers.length) return null
  return byLabel(flooded.chambers.map(({ label, volumeL }) => [label, volumeL]))
}

const published = publish({ getGeometryVolumesByLabel })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
