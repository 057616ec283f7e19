import { SHEET } from '../../contract/shell-materials'

/** Equal rectangles to saw, mm. */
export interface Blank {
  w: number
  h: number
  qty: number
}

/** Width of a saw cut, mm. */
const KERF = 3

/** The fewest equal pieces that a blank has to be joined from so that each fits on a sheet; mostly the blank itself. */
export function piecesOf({ w, h, qty }: Blank): Blank {
  const cutFor = (along: number, across: number) => {
    const [columns, rows] = [w / along, h / across].map(sheets => Math.max(1, Math.ceil(sheets - 1e-9)))
    return { w: Math.min(along, w / columns), h: Math.min(across, h / rows), qty: qty * columns * rows }
  }
  const [lengthwise, crosswise] = [cutFor(SHEET.length, SHEET.width), cutFor(SHEET.width, SHEET.length)]
  return crosswise.qty < lengthwise.qty ? crosswise : lengthwise
}

type Rectangle = [length: number, width: number]

/** How a layout decides where it has a choice. */
interface Habit {
  /** Pieces lie with their long edge along the sheet where they fit both ways. */
  lengthwise: boolean
  /** The first cut runs along the sheet, not across it. */
  rips: boolean
}

const HABITS: Habit[] = [true, false].flatMap(lengthwise => [true, false].map(rips => ({ lengthwise, rips })))

/** Sheets that the best of a few layouts needs. Every cut runs from edge to edge, as a panel saw's does. */
export function sheetsFor(blanks: Blank[]): number {
  // Each piece takes a kerf along, and the sheet is given one: its far edges need no cut.
  const pieces = blanks
    .map(piecesOf)
    .map(({ w, h, qty }) => ({ w: Math.max(w, h) + KERF, h: Math.min(w, h) + KERF, qty }))
  const orders = [pieces.toSorted((a, b) => b.w * b.h - a.w * a.h), pieces.toSorted((a, b) => b.w - a.w)]
  return Math.min(...orders.flatMap(order => HABITS.map(habit => layOut(order, habit))))
}

/** Takes each piece from the smallest offcut that holds it, or else from a new sheet. */
function layOut(pieces: Blank[], { lengthwise, rips }: Habit): number {
  let sheets = 0
  let offcuts: Rectangle[] = []
  for (const { w, h, qty } of pieces) {
    const ways: Rectangle[] = [
      [w, h],
      [h, w],
    ]
    if (!lengthwise) ways.reverse()
    const untried = offcuts.sort((a, b) => b[0] * b[1] - a[0] * a[1])
    offcuts = []
    for (let left = qty; left > 0; ) {
      if (!untried.length) sheets++
      const stock = untried.pop() ?? [SHEET.length + KERF, SHEET.width + KERF]
      const piece = ways.find(([length, width]) => length <= stock[0] && width <= stock[1])
      if (piece) {
        untried.push(...remainders(stock, piece, rips))
        left--
      } else offcuts.push(stock)
    }
    offcuts = offcuts.concat(untried)
  }
  return sheets
}

/** The rest of the stock, and the rest of the strip that the piece was taken from. */
function remainders([length, width]: Rectangle, [l, w]: Rectangle, rips: boolean): Rectangle[] {
  const beside: Rectangle = [rips ? length : l, width - w]
  const behind: Rectangle = [length - l, rips ? w : width]
  return rips ? [beside, behind] : [behind, beside]
}
