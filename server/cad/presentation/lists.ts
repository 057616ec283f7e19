/*
 * Turns the openings, the shell's panels and the bill of materials into tables for a given area of
 * the page. Each list prepares its cells as finished text, in the order of its columns, and leaves
 * the layout to `table`. The panel list and the bill belong together: the bill leaves out what the
 * panel list already names, so both need the same panels.
 */
import type { BomResult } from '../../../contract/bom'
import type { PresentationRequest } from '../../../contract/presentation'
import { SHEET } from '../../../contract/shell-materials'
import { bevelsOf, boardOf } from '../../../core/geometry/shell/boards'
import { sizeText } from '../../../core/geometry/shell/panels'
import { HAIR, type Shell } from '../../../core/geometry/shell/walls'
import { tenths } from '../shell/board-notes'
import { type Area, INK, mm } from './marks'
import { sizeOfOpening } from './opening-marks'
import type { Opening } from './openings'
import { type Row, table } from './table'

type Panels = PresentationRequest['geometry']['panels']

export function openingList(area: Area, openings: Opening[]): string {
  // The shares add up to 1 in each list, so a wider column has to take its room from another.
  const columns = [
    { head: '#', share: 0.07 },
    { head: 'Opening', share: 0.17 },
    { head: 'Size', share: 0.14, isFigure: true },
    { head: 'From left', share: 0.12, isFigure: true },
    { head: 'From bottom', share: 0.15, isFigure: true },
    { head: 'Remark', share: 0.35 },
  ]
  const rows = openings.map((opening): Row => {
    const { tag, name, x, y, estimated, fault } = opening
    // An estimated position stars both distances; an estimated size is starred by `sizeOfOpening`
    // instead.
    const centre = [x, y].map(distance => mm(distance) + (estimated === 'position' ? '*' : ''))
    return {
      cells: [tag, name, sizeOfOpening(opening), ...centre, remarkOn(opening)],
      fill: fault && INK.red,
    }
  })
  return table(area, 'CUT-OUTS AND PORTS (mm, to the centre)', columns, rows)
}

/**
 * Joins whatever applies, fault first: a slot 300 mm long in the back reads "slot, 300 long, in
 * the back". A length of 0 and empty places drop out in the filter, so no stray commas remain.
 */
function remarkOn({ fault, panel, z, isSlot, length = 0, reach }: Opening): string {
  const depth = `${mm(z)} behind the front`
  const place = {
    baffle: '',
    back: 'in the back',
    inner: depth,
    divider: fault ? '' : 'in the divider',
    'lengthwise divider': `in the divider, ${depth}`,
    left: `left side, ${depth}`,
    right: `right side, ${depth}`,
  }[panel]
  // `HAIR` keeps a tube that just fits from being marked because of rounding.
  const bend = length > reach + HAIR && 'needs a bend'
  return [fault, isSlot && 'slot', length && `${mm(length)} long`, bend, place].filter(Boolean).join(', ')
}

export function panelList(area: Area, panels: Panels, shell: Shell): string {
  const columns = [
    { head: '#', share: 0.06 },
    { head: 'Panel', share: 0.26 },
    { head: 'Outer face', share: 0.34, isFigure: true },
    { head: 'Bevels off square', share: 0.34, isFigure: true },
  ]
  const rows = panels.map((panel, i) => {
    // A panel whose id matches no wall has no bevels and gets a dash.
    const wall = shell.walls.find(({ id }) => id === panel.id)
    // Sorted as numbers, since as text 10.0° would come before 9.5°. Duplicates go only after
    // rounding, so 22.48 and 22.5 show as a single 22.5°.
    const bevels = (wall ? bevelsOf(boardOf(shell, wall), shell.T) : [])
      .sort((a, b) => a.degrees - b.degrees)
      .map(({ degrees }) => `${degrees.toFixed(1)}°`)
    return {
      cells: [`${i + 1}`, panel.name, sizeText(panel, tenths), [...new Set(bevels)].join(', ') || '—'],
    }
  })
  return table(area, `PANELS (mm, ${shell.T} thick)`, columns, rows)
}

/**
 * Whole rupiah with commas between the thousands: 1234567.4 becomes "Rp 1,234,567".
 */
const rupiah = (amount: number) => `Rp ${Math.round(amount).toLocaleString('en')}`

/** The shell's panels have their own list; the bill adds the wood that isn't in it. */
export function billList(area: Area, bom: BomResult, listed: Panels): string {
  const columns = [
    { head: 'Item', share: 0.27 },
    { head: 'Qty', share: 0.09, isFigure: true },
    { head: 'Size', share: 0.41 },
    { head: 'Price', share: 0.23, isFigure: true },
  ]
  // The name is the only link between the two lists, so a shell panel that is named differently in
  // the bill would appear in both.
  const inner = bom.panels.filter(({ name }) => !listed.some(panel => panel.name === name))
  const sheets = `${SHEET.length} × ${SHEET.width} mm`
  const rows = [
    ...inner.map(({ name, qty, w, h }) => [name, `${qty}`, `${mm(w)} × ${mm(h)} mm`, '—']),
    ['Wood sheets', `${bom.sheets}`, sheets, rupiah(bom.woodTotal)],
    ...bom.accessories.map(({ name, qty, unit, price }) => [name, `${qty}`, unit, rupiah(price)]),
  ].map(cells => ({ cells }))
  const total = {
    cells: ['Total estimate', '', `${bom.totalArea} m² of panels`, rupiah(bom.total)],
    bold: true,
  }
  return table(area, 'BILL OF MATERIALS', columns, [...rows, total])
}
