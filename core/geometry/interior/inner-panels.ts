/*
 * Turns a design's elements into rows for the bill of materials. The box gives a shell, the shell
 * a cavity, and each brace or shelf is cut against that cavity, so sizes are those after trimming.
 * Equal results are then counted together; without a shell the list is empty.
 */
import type { InnerPanel } from '../../../contract/bom'
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { toTenth } from '../../numbers'
import { areaOf, boundsOf, sizeOf } from '../outline'
import { shellOf } from '../shell/walls'
import { type Cavity, cavityIn } from './cavity'
import { CUT_OPEN, nearlyCloses } from './closing-panels'
import { panelCut } from './panel-cut'
import { isAcousticDivider, isPanel, thicknessOf } from './panel-record'

const kindOf = (panel: DesignElement): string =>
  panel.type === ET.H_BRACE ? 'H-Brace' : isAcousticDivider(panel) ? 'Internal Divider' : 'V-Shelf'

interface Listing {
  nameOf?: (panel: DesignElement) => string
  /** Whether the simulation takes structural panels as open: one that nearly closes the box then says so. */
  panelsAreOpen?: boolean
}

/** The braces and shelves as their cut file has them, alike ones in one row. */
export function innerPanels(
  elements: DesignElement[],
  bd: BoxDims,
  { nameOf = kindOf, panelsAreOpen }: Listing = {},
): InnerPanel[] {
  const shell = shellOf(bd)
  if (!shell) return []
  const cavity = cavityIn(shell, bd)
  const placed = elements.filter(isPanel)
  const panels = placed.map(element => {
    const notes = panelsAreOpen && nearlyCloses(element, placed, cavity) ? [CUT_OPEN] : []
    return { name: nameOf(element), ...panelOf(element, cavity, notes) }
  })
  const rows = new Map<string, InnerPanel>()
  // What lies outside the cabinet isn't cut.
  for (const panel of panels.filter(({ area }) => area >= 1)) {
    // The key covers name, rounded sizes and notes but not the count, so equal panels marked
    // differently stay in separate rows.
    const key = JSON.stringify(panel)
    rows.set(key, { ...panel, qty: (rows.get(key)?.qty ?? 0) + 1 })
  }
  return [...rows.values()]
}

function panelOf(element: DesignElement, cavity: Cavity, notes: string[]) {
  const { outline, mitres } = panelCut(element, cavity)
  const { width, height } = sizeOf(boundsOf(outline))
  // A shelf's outline runs along its line in x and upward in y, so its height becomes `w`: 397.7
  // high and 370 long gives 397.7 × 370.
  const [w, h] = (element.type === ET.H_BRACE ? [width, height] : [height, width]).map(toTenth)
  const area = areaOf(outline)
  // Less than 1 mm² short of its bounding box still counts as a rectangle, which absorbs rounding.
  const isRectangle = width * height - area < 1
  return {
    ...{ w, h, t: thicknessOf(element), area: Math.round(area) },
    desc: [...mitres, ...(isRectangle ? [] : ['no rectangle: cut it from its DXF']), ...notes].join('; '),
  }
}
