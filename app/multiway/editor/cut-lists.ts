/*
 * Gets the panels for a group's folded chain from the design server and shows them in its card, or
 * downloads them as a DXF. A refresh builds the request from the present segments, posts it and
 * passes the reply through listOf to the group's table. The cards must be rendered before that,
 * since a refresh without a table element stops at once.
 */
import { html } from 'lit-html'
import type { NetworkPanelsReply } from '../../../contract/cad'
import type { DriverGroup } from '../../../contract/driver-group'
import { cutListRequest, cutListTable } from '../../design/network/cut-list-table'
import { downloadDrawing } from '../../design/network/drawing-download'
import { tr } from '../../shell/i18n/tr'
import { publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { post } from '../../shell/server/design-server'
import { newestRequest } from '../../shell/server/newest-request'
import { retryAfterOutage } from '../../shell/server/outage'
import { driverGroups, segmentsOf } from '../groups/driver-groups'

const SIZE_HEADS = ['Panjang(mm)', 'Tinggi Awal', 'Tinggi Akhir']

/** Of a group's requests only the newest counts: an older list would be cut into wood. */
const requests = new WeakMap<DriverGroup, ReturnType<typeof newestRequest>>()

const note = (text: string) => html`<p class="note">${text}</p>`

/** By the group and not by its index, which changes when another group goes. */
const showFor = (group: DriverGroup, content: unknown) =>
  renderInto(`mwPanelTable${driverGroups.indexOf(group)}`, content)

/**
 * A refusal shows the server's own text if it has one. Success without panels asks for a duct
 * instead of showing an empty table.
 */
function listOf(reply: NetworkPanelsReply) {
  if (!reply.success) return note(reply.error || tr('mw_cutlist_load_failed'))
  return reply.panels.length ? cutListTable(reply.panels, SIZE_HEADS) : note(tr('mw_add_duct_for_cutlist'))
}

export async function refreshGroupNetworkPanels(index: number): Promise<void> {
  const group = driverGroups[index]
  if (!group || !segmentsOf(group).length || !document.getElementById(`mwPanelTable${index}`)) return
  // Each group keeps one such function across calls, because a fresh one could not tell that an
  // earlier request was overtaken.
  const newest = requests.get(group) ?? newestRequest()
  requests.set(group, newest)
  try {
    const request = cutListRequest(segmentsOf(group))
    const reply = await newest(() => post<NetworkPanelsReply>('/cad/network-panels', request))
    // Without a reply the table stays as it is, for a newer request to fill.
    if (reply) showFor(group, listOf(reply))
  } catch {
    // The note replaces any earlier list, which may no longer match the chain. The retry covers
    // all groups, not just this one.
    showFor(group, note(tr('mw_cutlist_no_response')))
    retryAfterOutage(renewGroupCutLists)
  }
}

/** Takes every group's cut list away and asks for it again. */
export function renewGroupCutLists(): void {
  // Nothing waits here: the groups' requests run side by side.
  for (const [index, group] of driverGroups.entries()) {
    showFor(group, note('Klik ↺ untuk hitung cut-list.'))
    refreshGroupNetworkPanels(index)
  }
}

/**
 * Drawn from the chain at the time of the click, not from the list on show. Without a label the
 * file name says "group".
 */
export function exportGroupNetworkPanelsDXF(index: number): Promise<void> {
  const group = driverGroups[index]
  return downloadDrawing(
    '/cad/network-panels-dxf',
    cutListRequest(segmentsOf(group)),
    `quorsel_${group.label || 'group'}_panels.dxf`,
    `✓ Panel cut-list DXF exported: ${group.label ?? ''}`,
  )
}

const published = publish({ refreshGroupNetworkPanels, renewGroupCutLists, exportGroupNetworkPanelsDXF })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
