import { html } from 'lit-html'
import type { NetworkPanel, NetworkPanelsReply } from '../../../contract/cad'
import { post } from '../../shell/design-server'
import { tr } from '../../shell/i18n/tr'
import { newestRequest } from '../../shell/newest-request'
import { page, publish } from '../../shell/page'
import { g, toast } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { boxDims } from '../box-dims'
import { numberIn } from '../form-values'
import { downloadDrawing } from './drawing-download'
import { networkSegments } from './segment-chain'

/** The rear chain, and the width between the cabinet's side panels in mm. */
const ductsInCabinet = () => ({
  internal: { segments: networkSegments },
  internalW: Math.max(20, numberIn(g, 'boxW', 350) - 2 * numberIn(g, 'wallThick', 18)),
})

const newest = newestRequest()

/** Fetches and shows the cut list of the ducts. Only the newest list counts: an older one would be cut into wood. */
export async function refreshNetworkPanels(): Promise<void> {
  clearTimeout(netPanelsTimer)
  if (!document.getElementById('networkPanelsTable') || g('boxType') !== 'network') return
  try {
    const reply = await newest(signal =>
      post<NetworkPanelsReply>('/cad/network-panels', ductsInCabinet(), signal),
    )
    if (reply) renderInto('networkPanelsTable', listOf(reply))
  } catch {
    renderInto('networkPanelsTable', message(tr('designer_cutlist_load_failed')))
  }
}

let netPanelsTimer: ReturnType<typeof setTimeout> | undefined

/** Refreshes the cut list 450 ms after the last call. */
export function refreshNetworkPanelsSoon(): void {
  clearTimeout(netPanelsTimer)
  netPanelsTimer = setTimeout(refreshNetworkPanels, 450)
}

const message = (text: string) => html`<p class="empty">${text}</p>`

function listOf(reply: NetworkPanelsReply) {
  if (!reply.success) return message(reply.error || 'Gagal memuat cut-list')
  return reply.panels.length ? table(reply.panels) : message(tr('designer_add_duct_for_cutlist'))
}

const table = (panels: NetworkPanel[]) => html`<div class="scroll-x">
  <table>
    <thead>
      <tr>
        <th>Panel</th>
        <th class="num">Qty</th>
        <th class="num">Panjang (mm)</th>
        <th class="num">Tinggi Awal (mm)</th>
        <th class="num">Tinggi Akhir (mm)</th>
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

export const exportNetworkPanelsDXF = () =>
  downloadDrawing(
    '/cad/network-panels-dxf',
    ductsInCabinet(),
    'quorsel_network_panels.dxf',
    '✓ Panel cut-list DXF exported',
  )

/** Braces and shelves of the designer. A cabinet whose back tapers says so, because they have to fit into it. */
export async function exportInternalPanelsDXF(): Promise<void> {
  const elements = page.DS?.elements
  if (!elements) return toast(tr('designer_not_ready'))
  const { T, iW, iH, iD, tiltDeg, taperDeg } = boxDims()
  await downloadDrawing(
    '/cad/internal-panels-dxf',
    { elements, iW, iH, iD, ...((tiltDeg || taperDeg) && { taper: { T, tiltDeg, taperDeg } }) },
    'quorsel_internal_panels.dxf',
    '✓ Internal panel cut-list DXF exported',
  )
}

const published = publish({
  get netPanelsTimer() {
    return netPanelsTimer
  },
  refreshNetworkPanels,
  exportNetworkPanelsDXF,
  exportInternalPanelsDXF,
})
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
