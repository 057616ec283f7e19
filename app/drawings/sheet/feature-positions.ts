/*
 * Turns the design's elements into the text lines of the sheet's position list. Dividers are first
 * brought to where they stand in the cabinet, then sorted by the axis they cross; drivers and
 * ports of groups are listed by depth. Each group of entries becomes a title followed by wrapped
 * lines, and the caller does the drawing.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { LENGTH_FIELD, placeOf, SHARE_FIELD } from '../../../core/geometry/interior/element-place'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'

interface ListLine {
  text: string
  isTitle: boolean
}

/** Where the dividers and the groups' drivers and ports stand, in lines of about `characters`. */
export function featurePositions(elements: DesignElement[], bd: BoxDims, characters: number): ListLine[] {
  const dividers = elements.filter(({ type }) => type === ET.V_SHELF).map(shelf => asItStands(shelf, bd))
  // A set, so two elements with the same name and the same rounded depth give one entry.
  const depths = new Set<string>()
  for (const element of elements) {
    const { type, label } = element
    if (type === ET.GROUP_DRIVER || type === ET.GROUP_PORT)
      depths.add(`${label || type} z=${Math.round(placeOf(element).nz * bd.iD)}mm`)
  }
  // Without entries there is no title either, which also keeps wrapped from being called with an
  // empty list.
  const section = (title: string, entries: string[]): ListLine[] =>
    entries.length
      ? [
          { text: title, isTitle: true },
          ...wrapped(entries, characters).map(text => ({ text, isTitle: false })),
        ]
      : []
  return [
    ...section('DIVIDER POSITIONS (from left inner wall):', placesAlong('x', dividers, bd)),
    ...section('DIVIDER DEPTH (from front inner wall):', placesAlong('z', dividers, bd)),
    ...section('DRIVER/PORT DEPTH (from front baffle):', [...depths]),
  ]
}

/** Where the dividers across an axis stand on it. Each place is there once, under the first one's name. */
function placesAlong(axis: 'x' | 'z', dividers: DesignElement[], bd: BoxDims): string[] {
  const places = new Map<number, string>()
  for (const divider of dividers) {
    // Transverse dividers count for z and the others for x, so a divider never appears in both
    // lists.
    if (isTransverse(divider) !== (axis === 'z')) continue
    // Rounded before the comparison: dividers at 199.6 and 200.3 mm share the place 200, and the
    // second is dropped.
    const mm = Math.round(placeOf(divider)[SHARE_FIELD[axis]] * bd[LENGTH_FIELD[axis]])
    if (!places.has(mm)) places.set(mm, `${divider.label || 'V-Shelf'} ${axis}=${mm}mm`)
  }
  return [...places.values()]
}

/** No entry is broken, however long it is. */
function wrapped([first, ...others]: string[], characters: number): string[] {
  const lines = [first]
  for (const entry of others) {
    // The separator's 5 characters count too. With a limit of 40, two entries of 14 make 33 and
    // share a line; a third would make 52 and starts the next.
    const longer = `${lines.at(-1)}  |  ${entry}`
    if (longer.length > characters) lines.push(entry)
    else lines[lines.length - 1] = longer
  }
  return lines
}
