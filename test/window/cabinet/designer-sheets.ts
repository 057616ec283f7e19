import type { Page } from 'playwright-core'
import type { DesignElement } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'

/** Shows the Designer view and gives the ways in which its tests reach the sheets. */
export async function showDesigner(window: Page) {
  await window.evaluate("switchView('designer')")
  // The markup's size, until the canvas has been fitted to its panel.
  await window.waitForSelector('#designPlanCanvas:not([width="380"])')

  /** Where a point of a canvas lies in the window. `point` is an expression that may name the canvas `c`. */
  const onScreen = (view: string, point: string) =>
    window.evaluate<Point>(`{
      const c = document.getElementById(VIEWS.${view}.id)
      c.scrollIntoView({ block: 'nearest' })
      const [{ x, y }, shown] = [${point}, c.getBoundingClientRect()];
      ({ x: shown.left + (x * shown.width) / c.width, y: shown.top + (y * shown.height) / c.height })
    }`)

  return {
    onScreen,
    /** Where a place of the cavity is shown. */
    at: (view: string, nx: number, ny: number, nz: number) =>
      onScreen(view, `normToCanvas('${view}', ${nx}, ${ny}, ${nz}, c.width, c.height, MARGIN)`),
    element: (id: number) => window.evaluate<DesignElement>(`DS.elements.find(({ id }) => id === ${id})`),
    /** The default set (driver 1, port 2, brace 3) and, as 4, a selected shelf with these options. */
    reset: (shelf: object = {}) =>
      window.evaluate(`initDefaultElements(); DS.isolateIds.clear()
        DS.elements.push(createElement('v_shelf', 0.2, 0.5, 0.5, ${JSON.stringify(shelf)}))
        DS.selected = 4; redrawAllViews(); updateElementPanel()`),
  }
}

interface Paint {
  texts: string[]
  /** In canvas px: both ends, corner and size, or middle and radius. */
  lines: number[][]
  rects: number[][]
  circles: number[][]
}

/** What a repaint draws on a sheet. */
export const paintOn = (window: Page, view: string) =>
  window.evaluate<Paint>(`{
    const ctx = document.getElementById(VIEWS.${view}.id).getContext('2d')
    const paint = { texts: [], lines: [], rects: [], circles: [] }
    let from = []
    const ears = {
      fillText: text => paint.texts.push(text),
      moveTo: (...to) => { from = to },
      lineTo: (...to) => { paint.lines.push([...from, ...to]); from = to },
      rect: (...place) => paint.rects.push(place),
      arc: (x, y, r) => paint.circles.push([x, y, r]),
    }
    Object.assign(ctx, ears)
    drawView('${view}')
    for (const name in ears) delete ctx[name]
    paint
  }`)
