/*
 * Fills the amplifier list and turns the chosen amplifier into rated powers for the groups'
 * drivers. A click on the apply button passes the selected key to applyAmpPreset, where
 * shareAmpPower divides the channels among driverGroups and each share is written with
 * updateDriverGroupField. The note comes after those writes, because showAmpNote remembers the
 * drivers as they stand at that moment.
 */
import { html } from 'lit-html'
import { rounded } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { type AmpPreset, ownRating, shareAmpPower } from '../groups/amp-channels'
import { driverGroups } from '../groups/driver-groups'
import { showAmpNote } from './amp-note'
import { renderDriverGroups } from './cards'
import { updateDriverGroupField } from './group-edits'

/** A host may bring a table of its own. */
const AMP_PRESETS: Record<string, AmpPreset> = page.AMP_PRESETS ?? {
  TARVEX3: {
    label: 'TARVEX3 (3ch: 1000/200/200W)',
    channels: [
      { label: 'LF (seri, mono)', ampWatts: 1000, wiring: 'series', groupLabels: ['LF-L', 'LF-R'] },
      { label: 'HF (seri)', ampWatts: 200, wiring: 'series', groupLabels: ['HF'] },
      { label: tr('mw_channel_spare'), ampWatts: 200, wiring: 'series', groupLabels: [] },
    ],
  },
}

/**
 * Keeps the present choice when the list is filled again.
 */
export function populateAmpPresetSelect(): void {
  const chosen = g('mwAmpPresetSelect')
  const options = Object.entries(AMP_PRESETS).map(
    ([key, { label }]) => html`<option value=${key} .selected=${key === chosen}>${label}</option>`,
  )
  renderInto('mwAmpPresetSelect', options)
}

/** Makes what the amplifier gives each driver that driver's rated power, unless it stands less. */
function applyAmpPreset(key: string): void {
  // The old note goes first, so an unknown key leaves none standing.
  showAmpNote('')
  if (!Object.hasOwn(AMP_PRESETS, key)) return
  const { shares, missing } = shareAmpPower(AMP_PRESETS[key], driverGroups)
  for (const { index, watts } of shares) {
    const group = driverGroups[index]
    // Rounded before it is compared: a share of 333.333 W is stored as 333.33, and the same share
    // next time counts as unchanged.
    const Pe = rounded(watts, 2)
    // An edit clears the name of the driver's preset, which still holds for one that keeps its rating.
    if (Pe === group.driver?.Pe) continue
    // The order matters: ownRating gets the group before the edit replaces driver.Pe, and its
    // result goes onto the group afterwards.
    const ownPe = ownRating(group)
    updateDriverGroupField(index, 'driver.Pe', Pe, true)
    group.ownPe = ownPe
  }
  // Groups skipped above, whose rating already matched, are named here too.
  const applied = shares.map(({ index, watts }) => `${driverGroups[index].label}=${Math.round(watts)}W`)
  const note = tr(missing.length ? 'mw_applied_missing' : 'mw_applied_only')
  // One pass with a function, so a label that itself contains {missing} or $& stays as it was
  // typed.
  showAmpNote(
    note.replace(/\{(applied|missing)\}/g, (_, list) => (list === 'applied' ? applied : missing).join(', ')),
  )
  renderDriverGroups()
}

document
  .getElementById('mwAmpPresetApply')
  ?.addEventListener('click', () => applyAmpPreset(g('mwAmpPresetSelect')))

const published = publish({ AMP_PRESETS, populateAmpPresetSelect, applyAmpPreset })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
