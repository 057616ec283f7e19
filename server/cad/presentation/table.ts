/*
 * Sets rows of text in columns under a heading, with a rule below each row. The row pitch follows
 * from the number of rows, and the lettering from the pitch.
 */
import { type Area, HEADING, heading, INK, type Lettering, line, pen, text } from './marks'

interface Column {
  head: string
  /** Share of the table's width. */
  share: number
  isFigure?: boolean
}

export interface Row extends Pick<Lettering, 'bold' | 'fill'> {
  cells: string[]
}

const ROW_HEIGHT = 5.4
const PADDING = 1.6

/** A titled table. Rows that need more than the area's height are set closer and smaller; none is left out. */
export function table(area: Area, title: string, columns: Column[], rows: Row[]): string {
  const pitch = Math.min(ROW_HEIGHT, (area.height - HEADING) / (rows.length + 1))
  // Full size holds down to a pitch of 4 mm; below that the letters shrink with the rows.
  const size = Math.min(2.8, 0.7 * pitch)
  const heads = { cells: columns.map(({ head }) => head), fill: INK.faint }
  const lines = [heads, ...rows].map(({ cells, ...lettering }, i) => {
    const bottom = area.y + HEADING + (i + 1) * pitch
    const y = bottom - (pitch - 0.72 * size) / 2
    let edge = area.x
    const texts = columns.map(({ share, isFigure }, column) => {
      const left = edge
      edge += share * area.width
      const at = { x: isFigure ? edge - PADDING : left + PADDING, y }
      const room = edge - left - 2 * PADDING
      // An empty or absent cell draws nothing but keeps its column's width.
      return cells[column]
        ? text(at, cells[column], { ...lettering, size, room, anchor: isFigure ? 'end' : undefined })
        : ''
    })
    // By now edge is the right end of the last column, so the rule spans the whole area only if
    // the shares add up to 1.
    return texts.join('') + line({ x: area.x, y: bottom }, { x: edge, y: bottom }, pen(INK.rule, 0.15))
  })
  return heading(area, title) + lines.join('')
}
