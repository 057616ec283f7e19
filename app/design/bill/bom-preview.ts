import { html } from 'lit-html'
import { isAcousticDivider, isTransverse } from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { boxDims } from '../box-dims'
import { numberIn } from '../form-values'
import { isMultiWay } from '../simulation'
import { type BillRow, billOfPanels } from './bill-of-panels'
import { countElements, type ElementCounts, USUAL_ELEMENTS } from './element-counts'

/** Counts what stands in the designer, so that every bill of materials lists the same parts. */
export function countRealElements(): ElementCounts {
  const { DS } = page
  return DS ? countElements(DS.elements) : { ...USUAL_ELEMENTS }
}

export function updateBOMPreview(): void {
  const [W, H, D, T] = ['boxW', 'boxH', 'boxD', 'wallThick'].map(id => numberIn(g, id))
  const multiWay = isMultiWay()
  const bd = boxDims()
  const placed = page.DS?.elements ?? []
  const divider = placed.find(isAcousticDivider)
  const rows = billOfPanels({
    cabinet: { W, H, D, T },
    ...((bd.tiltDeg || bd.taperDeg || bd.noseLengthMm) && { shaped: { bd, elements: placed } }),
    elements: countRealElements(),
    isDividedAcross: divider && isTransverse(asItStands(divider, bd)),
    groups: (multiWay && page.driverGroups) || [],
    bands: (multiWay && page.multiwayData?.bands) || [],
  })
  renderInto('bomPreview', table(rows))
}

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
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
