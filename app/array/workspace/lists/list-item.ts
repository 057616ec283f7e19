import { html, nothing, type TemplateResult } from 'lit-html'
import { redraw } from '../redraw'
import { select } from '../select'
import { type SelectionKind, selection } from '../selection'
import { rename } from './rename'

interface ListItem {
  kind: SelectionKind
  /** null for the room and the main floor, which keep their names. */
  id: number | null
  name: string
  sub: string
  /** What the swatch shows: a colour, which may come from a file, or a control of its own. */
  swatch: string | TemplateResult
  /** What a click does, if not just select the object. */
  choose?(): void
  isDraggable?: boolean
  /** 1 when it is heard. */
  opacity?: number
}

/** The item whose name is being typed. */
let renamed: Pick<ListItem, 'kind' | 'id'> | null = null

const isRenamed = ({ kind, id }: ListItem) => renamed?.kind === kind && renamed.id === id

/** One object of the project. Redraws keep its elements, so a double click ends where it began. */
export function listItem(item: ListItem): TemplateResult {
  const { kind, id, sub, swatch, isDraggable = false, opacity = 1 } = item
  const choose = item.choose ?? (() => select(kind, id))
  const { sel } = selection
  return html`
    <div class="a3d-item" role="option" tabindex="0"
      aria-selected=${sel.kind === kind && sel.id === id}
      draggable=${isDraggable && !isRenamed(item)}
      style=${opacity < 1 ? `opacity: ${opacity}` : nothing}
      @click=${(event: Event) => isOwn(event) && choose()}
      @keydown=${(event: KeyboardEvent) => event.key === 'Enter' && isOwn(event) && choose()}>
      ${typeof swatch === 'string' ? html`<span class="a3d-swatch" style=${paint(swatch)}></span>` : swatch}
      ${isRenamed(item) ? nameField(item) : nameText(item)}
      <span class="a3d-sub" title=${sub}>${sub}</span>
    </div>`
}

/** The controls within an item act for themselves. */
const isOwn = ({ target }: Event) => !(target as Element).closest('input, button')

/** A style that sets the background colour and nothing else, whatever the text says. */
export const paint = (color: string) =>
  CSS.supports('color', color) ? `background-color: ${color}` : nothing

function nameText(item: ListItem): TemplateResult {
  if (item.id === null) return html`<span class="a3d-name" title=${item.name}>${item.name}</span>`
  return html`
    <span class="a3d-name" title="${item.name} — klik dua kali untuk ganti nama"
      @dblclick=${() => startRenaming(item)}>${item.name}</span>`
}

const nameField = (item: ListItem) => html`
  <input class="a3d-name" aria-label="Nama" .value=${item.name}
    @keydown=${(event: KeyboardEvent) => leaveByKey(event, item)}
    @blur=${(event: Event) => finishRenaming(event.currentTarget as HTMLInputElement, item)} />`

function startRenaming({ kind, id }: ListItem): void {
  renamed = { kind, id }
  redraw.renderLists()
  const field = document.querySelector<HTMLInputElement>('#a3d-venueNav input.a3d-name')
  field?.focus()
  field?.select()
}

function leaveByKey({ key, currentTarget }: KeyboardEvent, { name }: ListItem): void {
  const field = currentTarget as HTMLInputElement
  if (key === 'Escape') field.value = name
  if (key === 'Escape' || key === 'Enter') field.blur()
}

function finishRenaming(field: HTMLInputElement, item: ListItem): void {
  // A redraw that takes the field away makes it lose its focus in the middle of that redraw.
  queueMicrotask(() => {
    if (!isRenamed(item)) return
    renamed = null
    rename(item.kind, item.id, field.value.trim())
    redraw.renderLists()
  })
}
