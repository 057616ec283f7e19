import { t } from '../../shell/page-helpers'
import { driverGroups } from '../groups/driver-groups'

/** What the shares of an amplifier follow from. */
const fedDrivers = () =>
  JSON.stringify(driverGroups.map(({ label, quantity, driver }) => [label, quantity, driver]))

let told = ''

/** Says what an amplifier gives the groups as they are now. */
export function showAmpNote(text: string): void {
  told = text && fedDrivers()
  t('mwAmpPresetNote', text)
}

/** One more driver, or another, would take another share. */
export function endOutdatedAmpNote(): void {
  if (told && told !== fedDrivers()) showAmpNote('')
}
