import { PRESETS } from '../design/driver-presets'
import { selectPreset } from '../design/preset-choice'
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

const isCheckBox = (control: Control): control is HTMLInputElement => control.type === 'checkbox'

/** Any other text would silently blank a list, empty a number or send a slider to its middle. */
export function canHold(control: Control, text: string): boolean {
  if (isCheckBox(control)) return text === 'true' || text === 'false'
  // The list offers a part of the catalogue and takes any driver of it.
  if (control.id === 'driverPreset') return text === '' || Object.hasOwn(PRESETS, text)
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

const textIn = (control: Control | null): string =>
  control && isCheckBox(control) ? String(control.checked) : (control?.value ?? '')

/** What the control holds in a new window. */
function initialText(control: Control): string {
  if (control instanceof HTMLSelectElement) {
    const options = [...control.options]
    return (options.find(option => option.defaultSelected) ?? options[0])?.value ?? ''
  }
  return isCheckBox(control) ? String(control.defaultChecked) : control.defaultValue
}

function write(control: Control, text: string): void {
  if (isCheckBox(control)) control.checked = text === 'true'
  else if (control.id === 'driverPreset') selectPreset(text)
  else control.value = text
}

/** The form as a project keeps it. */
export function readFields(): Fields {
  const isChanged = (id: string) => {
    const control = controlWith(id)
    return control !== null && textIn(control) !== initialText(control)
  }
  const ids = [...PROJECT_FIELDS, ...OPTIONAL_PROJECT_FIELDS.filter(isChanged)]
  return Object.fromEntries(ids.map(id => [id, textIn(controlWith(id))]))
}

/** Makes the form that of another project. */
export function restoreFields(fields: Fields): void {
  for (const control of OPTIONAL_PROJECT_FIELDS.map(controlWith))
    if (control) write(control, initialText(control))
  writeFields(fields)
}

/** Writes what is given and leaves all other controls as they are. */
export function writeFields(fields: Fields): void {
  for (const [id, value] of Object.entries(fields)) {
    const control = controlWith(id)
    if (control && value !== null && canHold(control, String(value))) write(control, String(value))
  }
  slv('boxVolume', 'volLabel')
  slv('tuningFreq', 'fbLabel')
  slv('portDiam', 'portDiamLabel')
}
