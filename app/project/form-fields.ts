import { slv } from '../shell/page-helpers'
import { invalid, OPTIONAL_PROJECT_FIELDS, PROJECT_FIELDS, type ProjectFile } from './project-file'

type Fields = ProjectFile['fields']
type Control = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

/**
 * A file may name any control of the design, but nothing else. The settings, the provider's key among them, belong to
 * the user, and so does what a file input holds.
 */
export function controlWith(id: string): Control | null {
  const element = document.getElementById(id)
  if (element?.closest('.settings')) return null
  if (element instanceof HTMLInputElement) return element.type === 'file' ? null : element
  return element instanceof HTMLSelectElement || element instanceof HTMLTextAreaElement ? element : null
}

/** Any other text would silently blank a list, empty a number or send a slider to its middle. */
export function canHold(control: Control, text: string): boolean {
  if (control instanceof HTMLSelectElement) return [...control.options].some(({ value }) => value === text)
  if (control.type !== 'number' && control.type !== 'range') return true
  const trial = document.createElement('input')
  trial.type = 'number'
  trial.value = text
  return trial.value === text && (text !== '' || control.type === 'number')
}

/** Refuses a project whose fields the form can't show. An empty one was saved where the control was missing. */
export function checkFields(fields: Fields): void {
  for (const id of [...PROJECT_FIELDS, ...OPTIONAL_PROJECT_FIELDS]) {
    const control = controlWith(id)
    const text = String(fields[id] ?? '')
    if (control && text !== '' && !canHold(control, text)) throw invalid(`fields.${id}`)
  }
}

export function writeFields(fields: Fields): void {
  for (const control of OPTIONAL_PROJECT_FIELDS.map(controlWith)) if (control) control.value = ''
  for (const [id, value] of Object.entries(fields)) {
    const control = controlWith(id)
    if (control && value !== null && canHold(control, String(value))) control.value = String(value)
  }
  slv('boxVolume', 'volLabel')
  slv('tuningFreq', 'fbLabel')
  slv('portDiam', 'portDiamLabel')
}
