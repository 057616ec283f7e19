import type { DesignElement } from '../../../contract/design-element'
import { AXES, LENGTH_FIELD } from '../../../core/geometry/interior/element-place'
import { type OpeningOptions, openingsWarning } from './openings'
import { shareOn } from './panel-plane'
import { computeDriverPortClearanceWarnings } from './ports'
import { elTag, type LayoutOptions } from './wording'

const isDrilledFor = (panel: DesignElement, marker: DesignElement) =>
  Boolean(panel.holeGroupLabel && marker.groupMarker && marker.label === panel.holeGroupLabel)

/** A group's own markers sit together, and so do a driver and the panel that was drilled for it. */
const belongTogether = (a: DesignElement, b: DesignElement) =>
  Boolean(a.groupId && a.groupId === b.groupId) || isDrilledFor(a, b) || isDrilledFor(b, a)

/** A port that cuts into its own group's driver has a warning of its own. */
const isToldByGroup = (a: DesignElement, b: DesignElement, opts?: LayoutOptions) =>
  computeDriverPortClearanceWarnings([a, b], opts).length > 0

/**
 * Unrelated elements that are nearer to each other than `epsilon`, a share of the cavity, on every axis, and drivers
 * and ports whose holes run into each other.
 */
export function computeLayoutOverlaps(
  elements: DesignElement[],
  opts?: OpeningOptions & { epsilon?: number },
): string[] {
  const epsilon = opts?.epsilon ?? 0.04
  const warningOf = (a: DesignElement, b: DesignElement) => {
    const gaps = AXES.map(axis => Math.abs(shareOn(a, axis) - shareOn(b, axis)))
    if (belongTogether(a, b) || !gaps.every(gap => gap < epsilon))
      return isToldByGroup(a, b, opts) ? [] : openingsWarning(a, b, opts)
    const [dx, dy, dz] = gaps.map((gap, i) => {
      const length = opts?.bd?.[LENGTH_FIELD[AXES[i]]]
      return length == null ? gap.toFixed(3) : `${Math.round(gap * length)}mm`
    })
    return `${elTag(a)} dan ${elTag(b)} berada nyaris di posisi yang sama — jarak lebar ${dx}, tinggi ${dy}, kedalaman ${dz} (ambang <${Math.round(epsilon * 100)}% dari dimensi box) — kemungkinan tumpang tindih secara visual di canvas.`
  }
  return elements.flatMap((a, i) => elements.slice(i + 1).flatMap(b => warningOf(a, b)))
}
