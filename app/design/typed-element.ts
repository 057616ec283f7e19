import type { DesignElement } from '../../contract/design-element'
import { page, publish } from '../shell/page'

/**
 * Updates the designer's element that stands under `key`, or adds one. An updated element keeps its id, and with it
 * whatever the user does with it: its selection, its isolation, a drag.
 */
export function upsertTypedElement(
  keyToElement: Map<string, DesignElement>,
  keepIds: Set<number>,
  type: string,
  key: string,
  nx: number,
  ny: number,
  nz: number,
  fields: object,
): DesignElement | undefined {
  const { DS, createElement } = page
  if (!DS || !createElement) return undefined
  let element = keyToElement.get(key)
  if (!element) {
    element = createElement(type, nx, ny, nz, fields)
    DS.elements.push(element)
  }
  keepIds.add(element.id)
  return Object.assign(element, fields, { nx, ny, nz })
}

const published = publish({ upsertTypedElement })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
