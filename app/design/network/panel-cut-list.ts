/*
 * Shows the cut list of a network cabinet's ducts and exports it, or the internal panels, as DXF.
 * Edits should go through `refreshNetworkPanelsSoon`, which gathers quick changes into one
 * request; `refreshNetworkPanels` asks at once. Table and duct export build their request from the
 * same rear chain with `cutListRequest`, so both describe the same panels.
 */
import { html } from 'lit-html'
import type { NetworkPanelsReply } from '../../../contract/cad'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { g, toast } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { post } from '../../shell/server/design-server'
import { newestRequest } from '../../shell/server/newest-request'
import { retryAfterOutage } from '../../shell/server/outage'
import { boxDims } from '../box-dims'
import { panelsAreOpen } from '../present-design'
import { cutListRequest, cutListTable } from './cut-list-table'
import { downloadDrawing } from './drawing-download'
import { networkSegments } from './segment-chain'

const SIZE_HEADS = ['Panjang (mm)', 'Tinggi Awal (mm)', 'Tinggi Akhir (mm)']

/**
 * One instance serves all refreshes; with one per call, no request would know of the others.
 */
const newest = newestRequest()

/** Fetches and shows the cut list of the ducts. Only the newest list counts: an older one would be cut into wood. */
export async function refreshNetworkPanels(): Promise<void> {
  // This run makes a waiting refresh needless, so it is cancelled, even when there turns out to be
  // no table to fill.
  clearTimeout(netPanelsTimer)
  if (!document.getElementById('networkPanelsTable') || g('boxType') !== 'network') return
  try {
    const reply = await newest(signal =>
      post<NetworkPanelsReply>('/cad/network-panels', cutListRequest(networkSegments), signal),
    )
    // No reply means there is nothing to show from this request, and the table is left alone.
    if (reply) renderInto('networkPanelsTable', listOf(reply))
  } catch {
    // The old list is replaced by the message, so that it can't be taken for the current one.
    renderInto('networkPanelsTable', message(tr('designer_cutlist_load_failed')))
    retryAfterOutage(refreshNetworkPanels)
  }
}

/**
 * Declared after the function that reads it, which works as long as nobody calls that function
 * before this module has been evaluated.
 */
let netPanelsTimer: ReturnType<typeof setTimeout> | undefined

/** Refreshes the cut list 450 ms after the last call. */
export function refreshNetworkPanelsSoon(): void {
  clearTimeout(netPanelsTimer)
  netPanelsTimer = setTimeout(refreshNetworkPanels, 450)
}

const message = (text: string) => html`<p class="empty">${text}</p>`

/**
 * A reply can arrive and still report a failure; its own text is preferred to the general one. An
 * empty list is no error and asks for a duct.
 */
function listOf(reply: NetworkPanelsReply) {
  if (!reply.success) return message(reply.error || 'Gagal memuat cut-list')
  return reply.panels.length
    ? cutListTable(reply.panels, SIZE_HEADS)
    : message(tr('designer_add_duct_for_cutlist'))
}

const exportNetworkPanelsDXF = () =>
  downloadDrawing(
    '/cad/network-panels-dxf',
    cutListRequest(networkSegments),
    'quorsel_network_panels.dxf',
    '✓ Panel cut-list DXF exported',
  )

/** Braces and shelves of the designer. A cabinet that tapers or has a nose says so, because they have to fit into it. */
async function exportInternalPanelsDXF(): Promise<void> {
  const elements = page.DS?.elements
  if (!elements) return toast(tr('designer_not_ready'))
  const { T, iW, iH, iD, tiltDeg, taperDeg, noseWidthMm, noseLengthMm } = boxDims()
  // A nose of length 0 counts as none; spreading `undefined` below then adds no keys.
  const nose = noseLengthMm ? { noseWidthMm, noseLengthMm } : undefined
  // `taper` is sent only if the cabinet tilts, tapers or has a nose. For a plain box the key is
  // absent altogether, and the wall thickness `T`, which travels inside it, too.
  await downloadDrawing(
    '/cad/internal-panels-dxf',
    {
      elements,
      panelsAreOpen: panelsAreOpen(),
      iW,
      iH,
      iD,
      ...((tiltDeg || taperDeg || nose) && { taper: { T, tiltDeg, taperDeg, ...nose } }),
    },
    'quorsel_internal_panels.dxf',
    '✓ Internal panel cut-list DXF exported',
  )
}

const published = publish({
  // A getter, because the timer changes with each call and a plain property would hold the value
  // it had at loading.
  get netPanelsTimer() {
    return netPanelsTimer
  },
  refreshNetworkPanels,
  exportNetworkPanelsDXF,
  exportInternalPanelsDXF,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
