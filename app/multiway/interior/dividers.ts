import { type DesignElement, ET } from '../../../contract/design-element'
import { isMultiWayActive } from '../../design/form-values'
import { page, publish } from '../../shell/page'
import { dividerPlaces } from '../layout/divider-places'
import { groupLayoutPositions } from '../layout/present-layout'

/** Keys of the dividers that the user has deleted; the designer adds them. */
let dismissed = new Set<string>()

/** Keeps a panel between groups of different depths. Whatever else the user has changed on one stays. */
export function syncMultiWayDividers(): void {
  const { DS, createElement } = page
  if (!DS || !createElement) return
  const automatic = DS.elements.filter(element => element.mwAutoDivider)
  const known = new Map(automatic.map(divider => [divider.mwAutoDividerKey, divider]))
  const kept = new Set<DesignElement>()
  for (const { key, label, nz } of isMultiWayActive() ? dividerPlaces(groupLayoutPositions()) : []) {
    let divider = known.get(key)
    if (!divider) {
      if (dismissed.has(key)) continue
      divider = createElement(ET.V_SHELF, 0.5, 0.5, nz, { axis: 'transverse' })
      DS.elements.push(divider)
    }
    kept.add(
      Object.assign(divider, { nx: 0.5, ny: 0.5, nz, label, mwAutoDivider: true, mwAutoDividerKey: key }),
    )
  }
  DS.elements = DS.elements.filter(element => !element.mwAutoDivider || kept.has(element))
}

const published = publish({
  syncMultiWayDividers,
  get __dismissedAutoDividers() {
    return dismissed
  },
  set __dismissedAutoDividers(keys) {
    dismissed = keys
  },
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
