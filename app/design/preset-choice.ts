import { html, render } from 'lit-html'
import { page, publish } from '../shell/page'
import { g, toast } from '../shell/page-helpers'
import { PRESET_LABELS, PRESETS } from './driver-presets'
import { schedSim } from './simulation'

/** The drivers that the single-driver form offers; the multi-way groups and the assistant offer the whole catalogue. */
const OFFERED = {
  JBL: ['jbl_2206h', 'jbl_e140'],
  'B&C Speakers': ['bc_12ps76', 'bc_12tbx100', 'bc_15sw115'],
  FaitalPRO: ['faital_12fh520', 'faital_15pr400'],
  'Dayton Audio': ['dayton_rss315', 'dayton_um18'],
  Eminence: ['eminence_kappa15', 'eminence_lab15'],
  'SB Acoustics': ['sb_sb17cac', 'sb_tw29r'],
  'Scan-Speak': ['ss_18w8545', 'ss_d3004'],
  SEAS: ['seas_w22'],
}

const selector = document.getElementById('driverPreset') as HTMLSelectElement | null
if (selector) {
  const option = (key: string) => html`<option value=${key}>${PRESET_LABELS[key]}</option>`
  const groups = Object.entries(OFFERED).map(
    ([maker, keys]) => html`<optgroup label=${maker}>${keys.map(option)}</optgroup>`,
  )
  render(groups, selector)
}

/** In the list only while it is the chosen driver, since the form doesn't offer it. */
let guest: HTMLOptionElement | undefined

/** Shows a driver of the whole catalogue, or none, as the chosen one without loading it. */
export function selectPreset(key: string): void {
  if (!selector) return
  guest?.remove()
  guest = undefined
  if (![...selector.options].some(({ value }) => value === key)) {
    guest = new Option(PRESET_LABELS[key], key)
    selector.add(guest)
  }
  selector.value = key
}

/** The form's fields for this driver. Its basket isn't in the catalogue, and the former driver's is another one. */
export const presetFields = (key: string) => ({ ...PRESETS[key], basketIn: '' })

/** Writes the chosen driver's values into the form. Box and port stay as they are. */
export function loadPreset(): void {
  const key = g('driverPreset')
  if (!Object.hasOwn(PRESETS, key)) return
  for (const [field, value] of Object.entries(presetFields(key))) {
    const input = document.getElementById(field) as HTMLInputElement | null
    if (input) input.value = String(value)
  }
  page.redrawAllViews?.()
  toast(`✓ Driver loaded: ${key.replaceAll('_', ' ').toUpperCase()}`)
  schedSim()
}

const published = publish({ PRESETS, PRESET_LABELS, loadPreset })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
