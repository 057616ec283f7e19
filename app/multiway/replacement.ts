import { isMultiWayActive } from '../design/form-values'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { toast } from '../shell/page-helpers'
import { sendGroupCrossovers } from './device-crossovers'
import { driverGroups, identifyGroups, replaceDriverGroups } from './groups/driver-groups'
import { completeGroups, type ResentGroup } from './groups/resent-groups'
import { modeMemory, tickMultiWay } from './mode'
import { bracesNotice, toggleMultiWayMode } from './mode-switch'
import { simulateUntilAccepted } from './simulation'

/**
 * The assistant's way to change the design: it sends all groups at once. Waits for their simulation, so that the
 * answer can tell whether they work. Throws only before anything has changed.
 */
export async function applyDriverGroups(resent: ResentGroup[]): Promise<string> {
  const groups = completeGroups(resent, driverGroups)
  identifyGroups(groups)
  // Gives a device's outputs to the former groups, which may never have been simulated.
  page.__onMultiwayDataUpdated?.()
  replaceDriverGroups(groups)
  // Also where they are the same: someone has asked for them.
  modeMemory.firstGroups = modeMemory.firstDrivers = ''
  const hasEntered = !isMultiWayActive()
  tickMultiWay(true)
  toggleMultiWayMode()
  const notice = hasEntered && bracesNotice()
  if (notice) toast(notice)
  sendGroupCrossovers()
  try {
    await simulateUntilAccepted()
  } catch (error) {
    return (
      `Multi-way system GAGAL disimulasikan (grup tersimpan tapi TIDAK berlaku): ${messageOf(error)}. ` +
      'Perbaiki nilai yang salah lalu panggil set_driver_groups lagi.'
    )
  }
  // Groups of one depth have none between them.
  const hasDividers = page.DS?.elements.some(({ mwAutoDivider }) => mwAutoDivider)
  return (
    `Multi-way system diset: ${groups.length} grup (${groups.map(({ label }) => label).join(', ')}). ` +
    'Tampilan interior di tab Designer (Plan/Front/Side/3D) sudah otomatis diperbarui: 1 marker driver per grup' +
    (hasDividers ? ' + sekat pembatas otomatis di antara tiap grup yang bertetangga.' : '.')
  )
}

const published = publish({ applyDriverGroups })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
