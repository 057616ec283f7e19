import { html } from 'lit-html'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { getGeometryVolumesByLabel } from '../interior/geometry-volumes'

const offer = (index: number, litres: number) => html`<span class="num">Geometri: ${litres}L</span>
  <button type="button" class="btn-small" ?disabled=${litres <= 0} @click=${() => page.applyGeometryVolumeToGroup?.(index, litres)}>Pakai</button>`

/**
 * Offers each group, in its card, the chamber that the designer's dividers leave to it. The litres also change with
 * the shell, a divider or a group's place, and none of these rebuilds a card.
 */
export function showGeometryOffers(): void {
  const volumes = getGeometryVolumesByLabel()
  for (const [index, { label }] of driverGroups.entries()) {
    const litres = volumes?.[label]
    renderInto(`mwGeometryOffer${index}`, litres === undefined ? '' : offer(index, litres))
  }
}

const published = publish({ showGeometryOffers })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
