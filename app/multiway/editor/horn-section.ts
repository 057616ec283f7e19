/*
 * Draws the horn part of a group's card and takes in its edits. hornSection builds the template
 * from the group's record; its controls call back with the group's index, and the handlers write
 * into driverGroups. Ticking and presets swap the whole horn and rebuild the cards, while a typed
 * field changes the horn in place and marks the results stale.
 */
import { html } from 'lit-html'
import type { DriverGroup } from '../../../contract/driver-group'
import { publish } from '../../shell/page'
import { driverGroups, newHornConfig } from '../groups/driver-groups'
import { HORN_PRESETS, hornGeometry } from '../groups/horn-presets'
import { markMultiwayResultsStale } from '../simulation'
import { checkBox, choice, controlsFor, inCapitals } from './card-controls'
import { type Entered, rebuildCards, storedValue } from './field-edit'
import { switchPart } from './part-switch'

function toggleGroupHorn(index: number, on: boolean): void {
  // The new horn is what a first tick shows, and also what switchPart compares with on unticking:
  // an untouched one isn't put aside.
  switchPart(driverGroups[index], 'horn', on, newHornConfig())
  rebuildCards()
}

function updateHornField(index: number, field: string, value: Entered, isNumber = false): void {
  const horn = driverGroups[index]?.horn
  // An edit for a group without a horn is dropped, and the results don't go stale.
  if (!horn) return
  Object.assign(horn, { [field]: storedValue(value, isNumber) })
  markMultiwayResultsStale()
}

function applyHornPreset(index: number, key: string): void {
  if (!Object.hasOwn(HORN_PRESETS, key)) return
  // hornGeometry gives the group its own copy, so later field edits don't reach HORN_PRESETS.
  driverGroups[index].horn = hornGeometry(HORN_PRESETS[key])
  rebuildCards()
}

const PRESET_OPTIONS = {
  '': '— Load Horn Preset —',
  ...Object.fromEntries(Object.entries(HORN_PRESETS).map(([key, { label }]) => [key, label])),
}
const PROFILES = inCapitals('cd', 'conical', 'exponential', 'tractrix')

export function hornSection({ horn }: DriverGroup, index: number) {
  const text =
    'Horn/Waveguide (coverage angle diketik; ukuran mulut menentukan mulai frekuensi mana sudut itu berlaku)'
  const toggle = checkBox(text, Boolean(horn), on => toggleGroupHorn(index, on))
  // Without a horn the controls are built on a default record, but fields isn't called then, so
  // they aren't drawn.
  const { number, select } = controlsFor(horn ?? newHornConfig(), (...edit) =>
    updateHornField(index, ...edit),
  )
  const fields = () => html`<div class="mw-grid">
    ${choice('Preset', PRESET_OPTIONS, '', key => applyHornPreset(index, key), { wide: true })}
    ${number('Mouth W(mm)', 'mouthWidth')} ${number('Mouth H(mm)', 'mouthHeight')}
    ${select('Profil', 'profile', PROFILES)}
    ${number('Coverage H(°)', 'coverageH')} ${number('Coverage V(°)', 'coverageV')}
  </div>`
  return html`<div class="mw-section">${toggle}${horn ? fields() : ''}</div>`
}

const published = publish({ toggleGroupHorn, updateHornField, applyHornPreset })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
