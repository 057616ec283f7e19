/*
 * Shows the chain of ducts and chambers inside a driver group and takes its edits. Switching it on
 * or off, adding and removing change which rows there are, so they rebuild the cards. An edit of
 * one field changes the segment in place and leaves the card standing. The rows' handlers hold the
 * group's index and the segment's position from the time of rendering, so a change to the order or
 * number of segments must be followed by a rebuild.
 */
import { html } from 'lit-html'
import type { DriverGroup } from '../../../contract/driver-group'
import type { ChamberSegment, DuctSegment, NetworkSegment } from '../../../contract/network-segment'
import { FILLS, MOST_SEGMENTS, newSegment } from '../../design/network/segment-chain'
import { publish } from '../../shell/page'
import { driverGroups, segmentsOf } from '../groups/driver-groups'
import { markMultiwayResultsStale } from '../simulation'
import { checkBox, controlsFor, removeButton, type Write } from './card-controls'
import { exportGroupNetworkPanelsDXF, refreshGroupNetworkPanels } from './cut-lists'
import { type Entered, rebuildCards, storedValue } from './field-edit'
import { switchPart } from './part-switch'

/**
 * Removing the last segment leaves an empty list here, which chainSection shows as no chain and
 * toggleGroupNetwork turns into null.
 */
function setChain(index: number, segments: NetworkSegment[]): void {
  driverGroups[index].internal = { segments }
  rebuildCards()
}

function toggleGroupNetwork(index: number, on: boolean): void {
  const group = driverGroups[index]
  // A chain that was emptied counts as none, and must not come back as one.
  if (!segmentsOf(group).length) group.internal = null
  switchPart(group, 'internal', on, { segments: [newSegment('duct')] })
  rebuildCards()
}

/**
 * With MOST_SEGMENTS reached, a click changes nothing and rebuilds nothing. Otherwise the new
 * segment goes to the end of a new array.
 */
function addGroupSegment(index: number, type: string): void {
  const segments = segmentsOf(driverGroups[index])
  if (segments.length < MOST_SEGMENTS) setChain(index, [...segments, newSegment(type)])
}

/**
 * toSpliced gives a new array without the segment at this position and leaves the old one as it
 * was. The segments behind it move up by one, so their rows need the rebuild in setChain to write
 * to the right place.
 */
function removeGroupSegment(index: number, at: number): void {
  setChain(index, segmentsOf(driverGroups[index]).toSpliced(at, 1))
}

/** An emptied number goes, so that a chamber's size follows from its volume again. */
function updateGroupSegmentField(
  index: number,
  at: number,
  field: string,
  entered: Entered,
  isNumber = false,
): void {
  const segment = segmentsOf(driverGroups[index])[at]
  // A position past the end of the chain, such as 2 when two segments are left, writes nothing.
  if (!segment) return
  // For a number field '12.5' becomes 12.5, while '' and text without a number become null and
  // delete the property. A 0 is stored as 0.
  const value = storedValue(entered, isNumber)
  if (value === null) Reflect.deleteProperty(segment, field)
  else Object.assign(segment, { [field]: value })
  // No card is rebuilt here, so the cut list and the stale mark, which a rebuild would see to, are
  // renewed one by one.
  refreshGroupNetworkPanels(index)
  markMultiwayResultsStale()
}

const TIPS = {
  turn: 'Sudut lipat AKUSTIK di sambungan dengan duct tepat sebelumnya; duct pertama dan duct setelah chamber tidak berbelok (dipakai cuma buat panel miter cut-list) — TIDAK mempengaruhi gambar 3D, pakai Azimuth/Tilt untuk itu',
  azimuth:
    'Rotasi gambar 3D sekeliling sumbu vertikal — 0°=lurus masuk ke belakang box. Murni visual, tidak mempengaruhi akustik.',
  tilt: 'Kemiringan gambar 3D naik(+)/turun(-) dari horizontal. Murni visual, tidak mempengaruhi akustik.',
  sizes: 'Dimensi box nyata (mm) untuk gambar/CNC — kosongkan semua untuk pakai kubus otomatis dari volume',
}

/**
 * Azimuth and tilt show 0 while the duct has none; nothing is stored until someone edits them.
 */
function ductFields(duct: DuctSegment, write: Write) {
  const { number, select } = controlsFor(duct, write)
  return [
    number('L(mm)', 'length'),
    number('A-start(cm²)', 'areaStart'),
    number('A-end(cm²)', 'areaEnd'),
    number('Turn(°)', 'turnAngle', { title: TIPS.turn }),
    select('Peredam', 'fill', Object.fromEntries(FILLS.map(fill => [fill, fill]))),
    number('Azimuth(°)', 'azimuthDeg', { shown: () => duct.azimuthDeg ?? 0, title: TIPS.azimuth }),
    number('Tilt(°)', 'elevationDeg', { shown: () => duct.elevationDeg ?? 0, title: TIPS.tilt }),
  ]
}

function chamberFields(chamber: ChamberSegment, write: Write) {
  const { number } = controlsFor(chamber, write)
  // With || a stored 0 looks the same as no size: the field is blank and its placeholder says
  // auto.
  const size = (label: string, field: 'widthMm' | 'heightMm' | 'depthMm') =>
    number(label, field, { shown: () => chamber[field] || '', placeholder: 'auto', title: TIPS.sizes })
  return [
    number('Vol(L)', 'volume'),
    size('W(mm)', 'widthMm'),
    size('H(mm)', 'heightMm'),
    size('D(mm)', 'depthMm'),
  ]
}

/**
 * Positions count from 0 and the badge from 1, so the segment at 0 is shown as #1.
 */
function segmentRow(segment: NetworkSegment, index: number, at: number) {
  // Puts the group and the position in front of what a control reports: field, value and whether
  // it is a number.
  const write: Write = (...edit) => updateGroupSegmentField(index, at, ...edit)
  const isDuct = segment.type === 'duct'
  return html`<div class="segment">
    <span class="segment-badge ${isDuct ? 'duct' : 'chamber'}">#${at + 1} ${isDuct ? 'Duct' : 'Chamber'}</span>
    <div class="segment-fields">${isDuct ? ductFields(segment, write) : chamberFields(segment, write)}</div>
    ${removeButton(`Hapus segmen ${at + 1}`, () => removeGroupSegment(index, at))}
  </div>`
}

/**
 * The empty div at the end is where the cut list goes. refreshGroupNetworkPanels finds it by the
 * group's index in its id and asks for nothing while it is absent.
 */
const chain = (group: DriverGroup, index: number) => html`
  <div class="segments">${segmentsOf(group).map((segment, at) => segmentRow(segment, index, at))}</div>
  <div class="bar">
    <button type="button" @click=${() => addGroupSegment(index, 'duct')}>+ Duct</button>
    <button type="button" @click=${() => addGroupSegment(index, 'chamber')}>+ Chamber</button>
  </div>
  <div class="bar">
    <span class="title grow">Panel Cut List (${group.label})</span>
    <button type="button" class="btn-small" title="Hitung ulang cut-list" @click=${() => refreshGroupNetworkPanels(index)}>↺</button>
    <button type="button" class="btn-small" @click=${() => exportGroupNetworkPanelsDXF(index)}>⬇ DXF</button>
  </div>
  <div class="mw-cut-list sentence-below" id="mwPanelTable${index}"></div>
`

export function chainSection(group: DriverGroup, index: number) {
  const text =
    'Internal Network (duct/tunnel/scoop/chamber folded — bukan port lurus biasa; independen dari label Sealed/Ported di atas)'
  // The tick follows from the number of segments and not from `internal` being there, so a chain
  // emptied row by row unticks itself.
  const hasChain = segmentsOf(group).length > 0
  const toggle = checkBox(text, hasChain, on => toggleGroupNetwork(index, on))
  return html`<div class="mw-section">${toggle}${hasChain ? chain(group, index) : ''}</div>`
}

const published = publish({
  toggleGroupNetwork,
  addGroupSegment,
  removeGroupSegment,
  updateGroupSegmentField,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
