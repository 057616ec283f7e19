import { html } from 'lit-html'
import type { NetworkPanel } from '../../../contract/cad'
import type { NetworkSegment } from '../../../contract/network-segment'
import { g } from '../../shell/page-helpers'
import { markerBox } from './segment-places'

/** A chain, and the width between the cabinet's side panels in mm. */
export function cutListRequest(segments: readonly NetworkSegment[]) {
  const { W, T } = markerBox(g)
  return { internal: { segments }, internalW: Math.max(20, W - 2 * T) }
}

/** @param sizeHeads above a panel's length and its heights at both ends */
export const cutListTable = (panels: NetworkPanel[], sizeHeads: string[]) => html`<div class="scroll-x">
  <table>
    <thead>
      <tr>
        <th>Panel</th>
        <th class="num">Qty</th>
        ${sizeHeads.map(head => html`<th class="num">${head}</th>`)}
        <th>Catatan</th>
      </tr>
    </thead>
    <tbody>
      ${panels.map(
        panel => html`<tr>
          <td>${panel.name}</td>
          <td class="num">${panel.qty}</td>
          <td class="num">${panel.lengthMm}</td>
          <td class="num">${panel.heightStartMm}</td>
          <td class="num">${panel.heightEndMm}</td>
          <td>${panel.note}</td>
        </tr>`,
      )}
    </tbody>
  </table>
</div>`
