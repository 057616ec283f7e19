import { html, nothing } from 'lit-html'
import { classMap } from 'lit-html/directives/class-map.js'
import { guard } from 'lit-html/directives/guard.js'
import { repeat } from 'lit-html/directives/repeat.js'
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { boxDims } from '../../design/box-dims'
import { page, publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { builtElements, DS, isolatedElements } from '../design-state'
import { CHAMBER_NAMES, updateChamberTypePanel } from './chamber-panels'
import {
  canBeDeleted,
  clearIsolateElement,
  deleteElementById,
  hasChamber,
  labelOf,
  renameElement,
  setElementChamberId,
  setHardwareKind,
  toggleIsolateElement,
} from './element-commands'
import { choice, smallButton } from './fields'
import { shelfControls } from './shelf-controls'

const ICONS = new Map<string, string>([
  [ET.H_BRACE, '━'],
  [ET.V_SHELF, '┃'],
  [ET.DRIVER, '◎'],
  [ET.GROUP_DRIVER, '◎'],
  [ET.PORT, '○'],
  [ET.GROUP_PORT, '○'],
  [ET.TERMINAL, '▤'],
  [ET.DAMPING, '◐'],
  [ET.GROUP_DUCT, '▭'],
  [ET.REFLECTOR, '▭'],
  [ET.GROUP_HORN, '▷'],
  [ET.HARDWARE, '⛓'],
])

const OWNERS = Object.entries({ '': '— unset —', ...CHAMBER_NAMES })
const HARDWARE_KINDS = Object.entries({
  handle: 'Handle',
  rigging: 'Rigging Point',
  corner: 'Corner Bracket',
  caster: 'Caster',
})

/** Counts the times that all chips were asked for, whether their records had changed or not. */
let edition = 0

/** Shows every element of the cabinet as a chip. A chip stays with its record, so the focus stays where it is. */
export function updateElementPanel(): void {
  edition++
  updateChangedChips()
}

/** A drag changes one record in each frame, and working out the other chips again would slow it. */
function updateChangedChips(): void {
  const bd = boxDims()
  const groups = page.driverGroups?.length ? [page.driverGroups, page.groupLayoutPositions?.()] : []
  const shared = JSON.stringify([edition, bd, groups, DS.selected, [...DS.isolateIds]])
  const chips = repeat(
    builtElements(),
    element => element,
    element => guard([shared, JSON.stringify(element)], () => chip(element, bd)),
  )
  const isolated = isolatedElements().length
  renderInto('elementList', html`${isolated ? isolateBar(isolated) : nothing}${chips}`)
  updateChamberTypePanel()
}

const isolateBar = (count: number) => html`<div class="banner bar el-isolate-bar">
  <span class="grow">🔒 Menampilkan ${count} elemen terpilih saja — klik chip lain untuk menambah/mengurangi</span>
  ${smallButton('Tampilkan Semua', undefined, clearIsolateElement)}
</div>`

function chip(element: DesignElement, bd: BoxDims) {
  const { id, type, ny, chamberId, kind } = element
  const marks = classMap({ selected: DS.selected === id, isolated: DS.isolateIds.has(id) })
  return html`<div class="el-chip ${marks}" data-id=${id} data-kind=${type}
    @mousedown=${notePress} @click=${(event: Event) => onChipClick(id, event)}>
    <span>${ICONS.get(type) ?? '•'}</span>
    <span class="el-name">${labelOf(element)}${type === ET.GROUP_DRIVER ? groupTags(element) : ''}</span>
    ${element.groupMarker ? nothing : smallButton('✏️', 'Ganti nama elemen ini', () => renameElement(id), 'btn-quiet')}
    ${Number.isFinite(ny) ? html`<span class="num note">y:${Math.round(ny * 100)}%</span>` : nothing}
    ${type === ET.V_SHELF ? shelfControls(element, bd) : nothing}
    ${hasChamber(element) ? choice('Chamber ownership', OWNERS, chamberId ?? '', value => setElementChamberId(id, value)) : nothing}
    ${type === ET.HARDWARE ? choice('Hardware kind', HARDWARE_KINDS, kind ?? 'handle', value => setHardwareKind(id, value)) : nothing}
    ${canBeDeleted(element) ? smallButton('✕', undefined, () => deleteElementById(id), 'btn-quiet el-delete') : nothing}
  </div>`
}

/** Which unit of its group a marker is, and the chamber that the group names. */
function groupTags({ groupId, unitIndex, quantity = 1 }: DesignElement): string {
  const unit = typeof unitIndex === 'number' && quantity > 1 ? ` #${unitIndex + 1}/${quantity}` : ''
  const chamber = page.driverGroups?.find(({ id }) => id === groupId)?.chamberId
  return chamber ? `${unit} → ${chamber}` : unit
}

const isOnControl = ({ target }: Event) =>
  target instanceof Element && target.closest('button, input, select') !== null

/** Whoever selects a field's text and lets go beside it has clicked the chip, as the browser sees it. */
let wasPressOnControl = false

function notePress(event: Event): void {
  wasPressOnControl = isOnControl(event)
}

function onChipClick(id: number, event: Event): void {
  if (!wasPressOnControl && !isOnControl(event)) toggleIsolateElement(id)
  wasPressOnControl = false
}

const published = publish({ updateElementPanel, updateChangedChips })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
