/*
 * Requests the cabinet's bill of materials from the design server and renders it into the page as
 * a table and a set of cost tiles. The published fillBOMTable joins its arguments with the port
 * count, the element counts and the shape fields into one request. A refusal takes the table's
 * place as plain text. A failed request shows an offline line instead and hands a redraw to
 * retryAfterOutage.
 */
import './bill.css'
import { html, nothing } from 'lit-html'
import type { BomRequest, BomResult } from '../../../contract/bom'
import { countRealElements } from '../../design/bill/bom-preview'
import { emptySize } from '../../design/box-dims'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { post } from '../../shell/server/design-server'
import { newestRequest } from '../../shell/server/newest-request'
import { retryAfterOutage } from '../../shell/server/outage'
import { drawnCabinet } from '../drawn-cabinet'
import { shapeOfBill } from './bill-request'

/**
 * Shared by all calls of fillBOMTable, so that a later call can overtake one whose answer is still
 * awaited.
 */
const newest = newestRequest()

/** In place of a bill, for a cabinet that can't be built. */
interface Refusal {
  error: string
}

/** Fetches and shows the whole bill of materials. The box's sizes are mm, the port's cm. */
export async function fillBOMTable(
  W: number,
  H: number,
  D: number,
  T: number,
  matKey: string,
  boxType: string,
  portD: number,
  portL: number,
): Promise<void> {
  // Without a built port the count is still sent as 1.
  const port = { portDiam: portD, portLen: portL, portCount: drawnCabinet().port?.count ?? 1 }
  const request: BomRequest = {
    W,
    H,
    D,
    wallT: T,
    material: matKey,
    boxType,
    ...port,
    ...counts(),
    ...shapeOfBill(),
  }
  try {
    const missing = emptySize()
    // An empty size is refused here without a post, yet it goes through the same queue as a real
    // request and so counts as the latest call.
    const bill = await newest<BomResult | Refusal>(async signal =>
      missing ? { error: missing } : post('/bom', request, signal),
    )
    // No bill came for this call, so what the page shows is left alone.
    if (bill === undefined) return
    const isRefused = 'error' in bill
    renderInto('bomFull', isRefused ? html`<p class="empty">${bill.error}</p>` : table(bill, matKey))
    // A refusal also empties the tiles, so that no former total stands beside it.
    renderInto('bomCostSummary', isRefused ? nothing : tiles(bill))
  } catch {
    renderInto('bomFull', html`<p class="empty">Server offline.</p>`)
    retryAfterOutage(redrawSheetAndBill)
  }
}

/**
 * The member is looked up when the redraw runs, not when this module loads; if it is absent then,
 * nothing happens.
 */
const redrawSheetAndBill = () => page.redrawTechDrawing?.()

function counts(): Partial<BomRequest> {
  const { braceCount, dividerPresent, terminalCount, dampingCount } = countRealElements()
  return { braceCount, dividerPresent, terminalCount, dampingCount }
}

/**
 * Rounds to whole thousands: 1,234,600 becomes "Rp 1235K", and 400 becomes "Rp 0K".
 */
const money = (rupiah: number) => `Rp ${Math.round(rupiah / 1000)}K`

/**
 * Panel rows show a dash for the price, as the wood is priced only as a whole in the tiles.
 * Accessories have their own numbering, from A1.
 */
const table = ({ panels, accessories }: BomResult, material: string) => html`<table>
  <thead>
    <tr>
      <th>#</th>
      <th>Component</th>
      <th class="num">Qty</th>
      <th class="num">W × H (mm)</th>
      <th class="num">Thk</th>
      <th>Material</th>
      <th>Desc</th>
      <th class="num">Price</th>
    </tr>
  </thead>
  <tbody>
    ${panels.map(
      ({ name, qty, w, h, t, desc }, i) => html`<tr>
        <td class="faint bill-number">${i + 1}</td>
        <td class="row-title">${name}</td>
        <td class="num" data-head="Qty">${qty}</td>
        <td class="num" data-head="W × H (mm)">${Math.round(w)} × ${Math.round(h)}</td>
        <td class="num" data-head="Thk">${Math.round(t)}mm</td>
        <td data-head="Material">${material.toUpperCase()}</td>
        <td class="bill-desc row-wide ${desc ? '' : 'bill-blank'}">${desc || '—'}</td>
        <td class="num bill-blank">—</td>
      </tr>`,
    )}
    <tr>
      <td class="bill-heading" colspan="8">ACCESSORIES & HARDWARE</td>
    </tr>
    ${accessories.map(
      ({ name, qty, unit, price }, i) => html`<tr>
        <td class="faint bill-number">A${i + 1}</td>
        <td class="row-title">${name}</td>
        <td class="num" data-head="Qty">${qty}</td>
        <td class="bill-unit" colspan="3">${unit}</td>
        <td class="bill-desc bill-blank">—</td>
        <td class="num" data-head="Price">${money(price)}</td>
      </tr>`,
    )}
  </tbody>
</table>`

const tiles = ({ sheets, woodTotal, accTotal, totalArea, total }: BomResult) =>
  [
    [`Wood (${sheets} sheets)`, money(woodTotal)],
    ['Hardware & Acc.', money(accTotal)],
    ['Total Area', `${totalArea} m²`],
    ['TOTAL ESTIMATE', money(total)],
  ].map(
    ([label, value]) =>
      html`<div class="tile"><p class="title">${label}</p><p class="num">${value}</p></div>`,
  )

const published = publish({ fillBOMTable })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
