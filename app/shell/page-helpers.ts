import { inLanguage, type Wording } from './i18n/tr'
import { publish } from './page'

/** The current value of the form control with this id, as text; "" when there is none. */
export function g(id: string): string {
  const control = document.getElementById(id) as HTMLInputElement | null
  return control?.value ?? ''
}

/** Sets an element's text. */
export function t(id: string, text: string): void {
  const element = document.getElementById(id)
  if (element) element.textContent = text
}

/** Shows or hides an element. */
export function show(id: string, shown: boolean): void {
  document.getElementById(id)?.toggleAttribute('hidden', !shown)
}

/** Shows a notice for 2.8 s. Each notice brings its own timer, so a second one leaves with the first one's. */
export function toast(message: string): void {
  const notice = document.getElementById('toast')
  if (!notice) return
  notice.textContent = message
  notice.classList.add('show')
  setTimeout(() => notice.classList.remove('show'), 2800)
}

/** What the header says in place of "Ready", if anything. */
let reminder: Wording | undefined
let isReady = true

/** Nothing is under way, and nothing went wrong. */
export function showReady(): void {
  if (reminder) setStatus(inLanguage(reminder), '#ffb300')
  else setStatus('Ready', '#00e676')
  isReady = true
}

/** Tells of something that waits for the user, until the next call. */
export function remind(text?: Wording): void {
  if (text?.id === reminder?.id) return
  reminder = text
  if (isReady) showReady()
}

/** Writes the header's status indicator. `colour` is "#" and six hexadecimal digits. */
export function setStatus(message: string, colour: string): void {
  isReady = false
  const pill = document.getElementById('statusPill')
  if (!pill) return
  pill.textContent = `● ${message}`
  // The dictionary would write "Ready" over an error when the language changes.
  delete pill.dataset.i18n
  pill.style.color = colour
  pill.style.borderColor = hexToRgba(colour, 0.35)
  pill.style.background = hexToRgba(colour, 0.08)
}

export function hexToRgba(hex: string, alpha: number): string {
  const digits = hex.replace('#', '')
  const [red, green, blue] = [0, 2, 4].map(at => Number.parseInt(digits.slice(at, at + 2), 16))
  return `rgba(${red},${green},${blue},${alpha})`
}

/** Offers data as a download. */
export function dl(blob: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(blob)
  link.download = name
  link.click()
  // The browser reads the address after the click has returned.
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

function escapeHTML(value: unknown): string {
  return String(value).replace(/[&<>"']/g, character => ENTITIES[character])
}

/** Copies a slider's value into its label. */
export function slv(sliderId: string, labelId: string, unit = ''): void {
  t(labelId, g(sliderId) + unit)
}

/** Opens or closes a section of the left rail. */
function toggleAcc(id: string): void {
  document.getElementById(id)?.classList.toggle('open')
}

const published = publish({ g, t, toast, setStatus, hexToRgba, dl, escapeHTML, slv, toggleAcc })
declare module './page' {
  interface Page extends MembersOf<typeof published> {}
}
