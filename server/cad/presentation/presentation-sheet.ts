/*
 * Lays out a cabinet's drawing on one page and returns it as an SVG string. The request's
 * dimensions become a shell, from which the openings are worked out once; the views, the opening
 * list and the notes share that result, so their tags and faults agree. The views are made before
 * the title block because it prints the scale that they return. The notes pick the sentences that
 * apply to this request, and the title block sets its facts in a grid.
 */
import type { PresentationRequest } from '../../../contract/presentation'
import { CUT_OPEN } from '../../../core/geometry/interior/closing-panels'
import { requestedShell } from '../shell/requested-shell'
import { cabinetViews } from './cabinet-views'
import { billList, openingList, panelList } from './lists'
import { type Area, clippedTo, element, HEADING, heading, INK, line, mm, pen, rect, text } from './marks'
import { isMultiWay, type Opening, openingsOf } from './openings'
import { responseCurve } from './response-curve'

/** A3, lying. */
const PAGE = { x: 0, y: 0, width: 420, height: 297 }
/**
 * In mm of the page, and fitted to each other by hand: the title block ends at 412 and 289,
 * exactly in the frame's lower right corner, and the views end at 196, just above the lists at
 * 198. Moving one area means checking its neighbours.
 */
const AREAS = {
  frame: { x: 8, y: 8, width: 404, height: 281 },
  views: { x: 9, y: 10, width: 275, height: 186 },
  openings: { x: 13, y: 198, width: 150, height: 87 },
  response: { x: 170, y: 198, width: 110, height: 87 },
  panels: { x: 290, y: 13, width: 117, height: 62 },
  bill: { x: 290, y: 82, width: 117, height: 72 },
  notes: { x: 290, y: 160, width: 117, height: 78 },
  title: { x: 285, y: 243, width: 127, height: 46 },
}

/** The cabinet on one page, as an SVG document that needs nothing from outside. One unit is 1 mm of paper. */
export function presentationSheet(request: PresentationRequest): string {
  const { geometry, bom, simulation } = request
  const { width_mm: W, height_mm: H, depth_mm: D, wallThickness_mm: T, shape } = geometry.cabinet
  const { tiltDeg: tilt, taperDeg: taper, noseWidthMm: noseW, noseLengthMm: noseLen } = shape
  const shell = requestedShell({ W, H, D, T, tilt, taper, noseW, noseLen })
  const openings = openingsOf(request, shell)
  const views = cabinetViews(AREAS.views, shell, openings)
  const { frame, title } = AREAS
  const root = {
    xmlns: 'http://www.w3.org/2000/svg',
    width: `${PAGE.width}mm`,
    height: `${PAGE.height}mm`,
    viewBox: `0 0 ${PAGE.width} ${PAGE.height}`,
    'font-family': 'Inter, Helvetica, Arial, sans-serif',
  }
  // Later elements cover earlier ones, so the white page has to come first.
  return element('svg', root, [
    rect(PAGE, { fill: 'white' }),
    // A hole or a tube that is far too large stays out of the lists.
    clippedTo(AREAS.views, 'views', views.svg),
    openingList(AREAS.openings, openings),
    responseCurve(AREAS.response, simulation),
    panelList(AREAS.panels, geometry.panels, shell),
    billList(AREAS.bill, bom, geometry.panels),
    notes(AREAS.notes, request, openings),
    titleBlock(title, request, views.scale),
    line({ x: title.x, y: frame.y }, title, pen(INK.main, 0.3)),
    rect(frame, pen(INK.main, 0.6)),
  ])
}

/** Letters that a line of the notes holds. */
const NOTE_LINE = /\S.{0,72}(?=\s|$)|\S{73}/g

function notes(
  area: Area,
  { bom, simulation, meta, vents }: PresentationRequest,
  openings: Opening[],
): string {
  const faulty = openings.filter(({ fault }) => fault).length
  const joined = bom.panels.filter(({ desc }) => desc?.includes('joined')).map(({ name }) => name)
  const closing = bom.panels.filter(({ desc }) => desc?.includes(CUT_OPEN))
  // A multi-way design comes without a simulation, whatever its box type says.
  const mayLackMouths = !simulation || meta.boxType === 'transmission' || meta.boxType === 'network'
  const hasTubes = openings.some(({ length, isSlot }) => length && !isSlot)
  // Vents are mouths that the bill leaves out. A new array keeps the request's own list unchanged.
  const notCounted = vents?.length ? [...bom.notCounted, 'ports'] : bom.notCounted
  // A condition that doesn't hold leaves 0, false or undefined in place of its sentence, and the
  // filter keeps strings only. The one about faults has to stay first, since its colour depends on
  // that.
  const sentences = [
    faulty && `Openings drawn in red (${faulty}) can't be cut as they stand; see their remarks.`,
    'Sizes are millimetres. The scale is true when this page is printed on A3 at 100 %.',
    '* Estimate. Check each cut-out against the real driver before cutting.',
    hasTubes && "A port's size is its tube's inside. Cut the hole to the tube's outside.",
    "Centres count from the outer left and bottom of the cabinet's front, not from the baffle's own edges.",
    mayLackMouths && 'The mouths of horns, lines and duct networks are not drawn.',
    'Panel sizes are for butt joints. The shell DXF adds the chosen joint and names the edge of each bevel.',
    ...closing.map(({ name, w, h }) => `${name} of ${mm(w)} × ${mm(h)}: ${CUT_OPEN}.`),
    joined.length && `Larger than a sheet and joined from pieces: ${joined.join(', ')}.`,
    notCounted.length && `Not counted in this bill: ${notCounted.join(', ')}.`,
    'Prices are estimates and include no drivers or finish.',
  ].filter(sentence => typeof sentence === 'string')

  let y = area.y + HEADING - 1
  // The callbacks move y on as they run, so they have to run in reading order: 1.4 mm before each
  // sentence and 3.8 mm for each line.
  const written = sentences.flatMap((sentence, i) => {
    y += 1.4
    // A line takes up to 73 letters and ends before a space; a word longer than that is cut at 73.
    return (sentence.match(NOTE_LINE) ?? []).map(words => {
      y += 3.8
      // Without faults another sentence moves up to index 0, so the index alone would colour the
      // wrong one red.
      return text({ x: area.x, y }, words, { fill: faulty && i === 0 ? INK.red : INK.main })
    })
  })
  return heading(area, 'NOTES') + written.join('')
}

function titleBlock(area: Area, { geometry, meta }: PresentationRequest, scale: number): string {
  const { width_mm, height_mm, depth_mm, wallThickness_mm } = geometry.cabinet
  const facts = [
    ['W × H × D', `${[width_mm, height_mm, depth_mm].map(mm).join(' × ')} mm`],
    ['MATERIAL', `${meta.material.toUpperCase()} ${wallThickness_mm} mm`],
    ['ENCLOSURE', isMultiWay(geometry) ? 'multi-way' : meta.boxType],
    ['SCALE', `1:${scale}`],
    ['DATE', meta.date],
    ['SHEET', 'A3, 1 of 1'],
  ]
  // Six facts fill two rows of three. The rows start 20 and 33 mm down and are 13 mm high, so they
  // end at the area's 46 mm; a seventh fact would stick out.
  const cells = facts.map(([name, value], i) => {
    const width = area.width / 3
    const cell = { x: area.x + (i % 3) * width, y: area.y + 20 + Math.floor(i / 3) * 13, width, height: 13 }
    const at = (down: number) => ({ x: cell.x + 2.5, y: cell.y + down })
    const label = text(at(4.4), name, { size: 2.2, fill: INK.faint })
    return rect(cell, pen(INK.main, 0.2)) + label + text(at(10), value, { size: 3.4, room: width - 5 })
  })
  const at = (down: number) => ({ x: area.x + 2.5, y: area.y + down })
  return [
    text(at(6), 'QUORSEL STUDIO · ENGINEERING DRAWING', { size: 2.6, bold: true, fill: INK.blue }),
    text(at(15), meta.name, { size: 6, bold: true, room: area.width - 5 }),
    ...cells,
    rect(area, pen(INK.main, 0.45)),
  ].join('')
}
