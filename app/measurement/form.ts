// Reading and writing the workspace's controls. A missing one is passed over.
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../shell/input/fields'
import { g } from '../shell/page-helpers'
import { renderInto } from '../shell/render-into'
import type { MicSlot } from './mic-slot'
import { M, micById } from './state'

/** The number in a control, or `fallback` when it holds none. */
export function numberIn(id: string, fallback: number): number {
  const value = Number.parseFloat(g(id))
  return Number.isFinite(value) ? value : fallback
}

/** For texts that are written on every frame: the same text again would have the page laid out anew. */
export function showText(id: string, text: string): void {
  const element = document.getElementById(id)
  if (element && element.textContent !== text) element.textContent = text
}

export const isShown = (id: string) => document.getElementById(id)?.hidden === false

export function setPressed(id: string, pressed: boolean): void {
  document.getElementById(id)?.setAttribute('aria-pressed', String(pressed))
}

export type Choice = readonly [value: string | number, text: string]

/** The options of a select. Where none has the chosen value, the select shows its first. */
export const options = (choices: readonly Choice[], chosen: string | number | null | undefined) =>
  choices.map(
    ([value, text]) =>
      html`<option value=${value} .selected=${live(String(value) === String(chosen))}>${text}</option>`,
  )

/** Refills a select; by default it keeps its choice as long as that is offered. */
export function fillSelect(
  id: string,
  choices: readonly Choice[],
  chosen: string | number | null = g(id),
): void {
  renderInto(id, options(choices, chosen))
}

/** "Ch 1" … for the channels 0 … */
export const channelChoices = (count: number) =>
  Array.from({ length: count }, (_, channel): Choice => [channel, `Ch ${channel + 1}`])

/** Records by their id and label. */
export const labelChoices = (records: readonly { id: number; label: string }[]) =>
  records.map(({ id, label }): Choice => [id, label])

/** The slot that a select names, else the first. */
export const currentMic = (selectId: string): MicSlot | undefined => micById(g(selectId)) ?? M.mics[0]

export const checkBox = (checked: boolean, take: (checked: boolean) => void, title?: string) =>
  html`<input type="checkbox" title=${title ?? nothing} .checked=${live(checked)}
    @change=${(event: Event) => take(fieldOf(event).checked)} />`

/** The one row of a table that holds nothing yet. */
export const emptyRow = (columns: number, hint: unknown) =>
  html`<tr><td class="empty" colspan=${columns}>${hint}</td></tr>`
