import { showCaveatOnce } from '../../shell/dialogs/one-time-notice'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { groupHasPort } from '../built-port'
import { isMultiWayActive } from '../form-values'
import { simData } from '../simulation'

/** The solver doesn't know where in the cabinet a port sits; whoever builds one is told, and once in a dialog. */
export function updatePortGeometryBanner(): void {
  const banner = document.getElementById('portGeometryBanner')
  if (!banner) return
  const type = simData?.metrics.boxType
  const ported = isMultiWayActive() && page.driverGroups?.some(groupHasPort)
  banner.hidden = !(type === 'ported' || type === 'bandpass' || ported)
  if (!banner.hidden) {
    showCaveatOnce('portGeometry', tr('caveat_portgeo_title'), tr('caveat_portgeo_body'))
  }
}

const published = publish({ updatePortGeometryBanner })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
