import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { placeOf } from '../../../core/geometry/interior/element-place'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'

interface ListLine {
  text: string
  isTitle: boolean
}

/** Where the lateral dividers and the groups' drivers and ports stand, in lines of about `characters`. */
export function featurePositions(elements: DesignElement[], bd: BoxDims, characters: number): ListLine[] {
  const dividers = new Map<number, string>()
  const depths = new Set<string>()
  for (const element of elements) {
    const { type, label } = element
    const { nx, nz } = placeOf(element)
    const x = Math.round(nx * bd.iW)
    if (type === ET.V_SHELF && !isTransverse(asItStands(element, bd)) && !dividers.has(x))
      dividers.set(x, `${label || 'V-Shelf'} x=${x}mm`)
    if (type === ET.GROUP_DRIVER || type === ET.GROUP_PORT)
      depths.add(`${label || type} z=${Math.round(nz * bd.iD)}mm`)
  }
  const section = (title: string, entries: string[]): ListLine[] =>
    entries.length
      ? [
          { text: title, isTitle: true },
          ...wrapped(entries, characters).map(text => ({ text, isTitle: false })),
        ]
      : []
  return [
    ...section('DIVIDER POSITIONS (from left inner wall):', [...dividers.values()]),
    ...section('DRIVER/PORT DEPTH (from front baffle):', [...depths]),
  ]
}

/** No entry is broken, however long it is. */
function wrapped([first, ...others]: string[], characters: number): string[] {
  const lines = [first]
  for (const entry of others) {
    const longer = `${lines.at(-1)}  |  ${entry}`
    if (longer.length > characters) lines.push(entry)
    else lines[lines.length - 1] = longer
  }
  return lines
}
