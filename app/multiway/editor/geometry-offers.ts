import { html } from 'lit-html'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { chamberShares } from '../interior/chamber-shares'
import { groupChambers } from '../interior/geometry-volumes'

const offer = (
  index: number,
  share: number,
  litres: number,
) => html`<span class="num">Geometri: ${share}L</span>
  <button type="button" class="btn-small" ?disabled=${share <= 0} @click=${() => page.applyGeometryVolumeToGroup?.(index, litres)}>Pakai</button>`

/**
 * Offers each group, in its card, its share of the chamber that the designer's dividers leave. The litres also change
 * with the shell, a divider or a group's place, and none of these rebuilds a card.
 */
export function showGeometryOffers(): void {
  const offers = new Map(
    groupChambers().flatMap(({ litres, groups }) => {
      const shares = chamberShares(litres, groups)
      return groups.map((group, i) => [group, { share: shares[i], litres }] as const)
    }),
  )
  for (const [index, group] of driverGroups.entries()) {
    const offered = offers.get(group)
    renderInto(`mwGeometryOffer${index}`, offered ? offer(index, offered.share, offered.litres) : '')
  }
}

const published = publish({ showGeometryOffers })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
