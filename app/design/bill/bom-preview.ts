/*
 * Renders the bill of materials preview from the form and the designer as they are at the moment
 * of the call. The current state is gathered into one bill, `billOfPanels` makes the rows, and
 * lit-html puts the table in place. The element counts are published too, for other lists.
 */
import { html } from 'lit-html'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { boxDims, emptySize } from '../box-dims'
import { isMultiWayActive } from '../form-values'
import { type BillRow, billOfPanels } from './bill-of-panels'
import { countElements, type ElementCounts, USUAL_ELEMENTS, usualBraces } from './element-counts'

/** Counts what stands in the designer, so that every bill of materials lists the same parts. */
export function countRealElements(): ElementCounts {
  const { DS } = page
  // The copy keeps a caller from replacing fields of the shared constant; the nested list and
  // record are still shared.
  return DS ? countElements(DS.elements) : { ...USUAL_ELEMENTS }
}

export function updateBOMPreview(): void {
  // `boxDims` would fill an emptied size with a usual one, so the message replaces the table
  // before any row is made.
  const missing = emptySize()
  renderInto('bomPreview', missing ? html`<p class="empty">${missing}</p>` : table(presentRows()))
}

function presentRows(): BillRow[] {
  // With multi-way off, groups and bands both become empty lists and no horn rows appear.
  const [bd, multiWay] = [boxDims(), isMultiWayActive()]
  return billOfPanels({
    bd,
    placed: page.DS?.elements ?? usualBraces(bd.T),
    groups: (multiWay && page.driverGroups) || [],
    bands: (multiWay && page.multiwayData?.bands) || [],
  })
}

/**
 * Rows without a number let the component span the first two columns, which keeps the others
 * aligned.
 */
const table = (rows: BillRow[]) => html`<table>
  <thead>
    <tr>
      <th>#</th>
      <th>Component</th>
      <th class="num">Qty</th>
      <th class="num">Size (mm)</th>
      <th class="num">Thickness</th>
    </tr>
  </thead>
  <tbody>
    ${rows.map(
      ({ number, component, qty, size, thickness }) => html`<tr>
        ${number ? html`<td class="faint">${number}</td><td>${component}</td>` : html`<td colspan="2">${component}</td>`}
        <td class="num">${qty}</td>
        <td class="num">${size}</td>
        <td class="num">${thickness}</td>
      </tr>`,
    )}
  </tbody>
</table>`

const published = publish({ countRealElements, updateBOMPreview })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
