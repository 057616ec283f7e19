import type { DriverGroup } from '../../contract/driver-group'
import type { GroupPayload, MultiwayReply, MultiwayRequest } from '../../contract/multiway-request'
import type { MultiwayResult } from '../../contract/multiway-result'
import { isMultiWayActive } from '../design/form-values'
import { updateArray } from '../design/line-array-reference/main'
import { getOpts } from '../design/present-design'
import { renewDrawingSheet, simulateSingleChanges, simulationFailure } from '../design/simulation'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { setStatus, show, showReady, t } from '../shell/page-helpers'
import { post } from '../shell/server/design-server'
import { retryAfterOutage } from '../shell/server/outage'
import { endOutdatedAmpNote } from './editor/amp-note'
import { showGeometryOffers } from './editor/geometry-offers'
import { driverGroups } from './groups/driver-groups'
import { groupToApiPayload } from './groups/payload'
import { mmsGramsToKg, sdCm2ToM2, xmaxMmToM } from './groups/unit-contract'
import { loadChartKit } from './results/chart-slot'
import { clearMultiwayResults, renderMultiwayResults } from './results/results-area'
import { stored } from './results/stored-result'
import { syncDesignerForMultiWay } from './resync'

const MW_SIM_DEBOUNCE_MS = 500

let timer: ReturnType<typeof setTimeout> | undefined
/** Every project counts its generations from 0, so a reply also has to be of this project. */
let projectsOpened = 0

function cancelScheduled(): void {
  clearTimeout(timer)
  timer = undefined
}

/** Why the last simulation failed; empty when it didn't. */
let failure = ''

/** The header's status while this mode is on: the other views show the result too, and have nothing else to mark it. */
function showMultiwayStatus(): void {
  if (failure) setStatus(`Error: ${failure}`, '#ff5252')
  else if (stored.status === 'pending' && driverGroups.length) setStatus('Simulating…', '#ffb300')
  else showReady()
}

/** Every change of the groups ends here, whoever made it. */
export function markMultiwayResultsStale(): void {
  stored.generation++
  if (stored.result) {
    stored.status = 'stale'
    show('mwStaleNote', true)
  }
  endOutdatedAmpNote()
  syncDesignerForMultiWay()
  scheduleMultiwaySimulation()
  if (isMultiWayActive() && !driverGroups.length) forgetFailure()
}

/** Without groups there is no request, and so no reply to write over what was said of the former ones. */
function forgetFailure(): void {
  failure = ''
  t('mwStatus', '')
  showMultiwayStatus()
}

function scheduleMultiwaySimulation(): void {
  if (!isMultiWayActive() || !driverGroups.length) return
  cancelScheduled()
  timer = setTimeout(simulateForUser, MW_SIM_DEBOUNCE_MS)
}

/** After an outage, unless it was a newer simulation that found the server back. */
const catchUp = () => stored.status !== 'pending' && scheduleMultiwaySimulation()

/** The status text tells of a failure, and nobody else waits for it. */
const simulateForUser = () => void simulateMultiway().catch(() => {})

const driverGroupsToPayload = (): GroupPayload[] => driverGroups.map(groupToApiPayload)

/** Asks for these groups in the present shell, whose damping and walls they share. */
export function requestFor(groups: readonly DriverGroup[]): MultiwayRequest {
  const { material, damping, bracing, wallThick, massLoadingKgM2, W, H, D } = getOpts()
  return {
    groups: groups.map(groupToApiPayload),
    options: { arraySummation: true, material, damping, bracing, wallThick, massLoadingKgM2, W, H, D },
  }
}

/**
 * Simulates the groups as they are now. A reply counts as long as they haven't changed, whatever was asked after
 * it; otherwise this resolves to null, and the change has scheduled its own request.
 */
export async function simulateMultiway(): Promise<MultiwayResult | null | undefined> {
  if (!driverGroups.length) return undefined
  cancelScheduled()
  const [generation, project] = [stored.generation, projectsOpened]
  const isOvertaken = () => generation !== stored.generation || project !== projectsOpened
  stored.status = 'pending'
  failure = ''
  t('mwStatus', 'Menghitung...')
  showMultiwayStatus()
  // Once for a burst of changes: finding the chambers is too dear for each step of a drag.
  showGeometryOffers()
  try {
    const [reply] = await Promise.all([
      post<MultiwayReply>('/simulate-multiway', requestFor(driverGroups)),
      loadChartKit(),
    ])
    if (!reply.success) throw new Error(reply.error || 'Simulasi multi-way gagal')
    if (isOvertaken()) return null
    accept(reply.data)
    return reply.data
  } catch (error) {
    if (!isOvertaken()) {
      stored.status = stored.result ? 'stale' : 'none'
      failure = messageOf(error)
      t('mwStatus', `Error: ${failure}`)
      showMultiwayStatus()
      retryAfterOutage(catchUp)
    }
    throw error
  }
}

/** The same for who needs their result: the timer of an earlier edit may overtake the request. */
export async function simulateUntilAccepted(): Promise<void> {
  while ((await simulateMultiway()) === null);
}

/**
 * Lets the results catch up with the design. Whoever prints them or tells the assistant of them waits for this, or the
 * new volume would stand beside the old F3. After a failure there is still none of the present design.
 */
export async function simulateChanges(): Promise<void> {
  if (!isMultiWayActive()) await simulateSingleChanges()
  else if (stored.status !== 'current') await simulateUntilAccepted().catch(() => {})
}

/** Why there is no result of the present design, in either mode; empty while there is no reason. */
export const designFailure = () => (isMultiWayActive() ? failure : (simulationFailure() ?? ''))

function accept(result: MultiwayResult): void {
  stored.result = result
  stored.status = 'current'
  show('mwStaleNote', false)
  renderMultiwayResults(result)
  syncDesignerForMultiWay()
  page.Array3D?.refreshQuorselModel()
  page.__onMultiwayDataUpdated?.()
  if (document.getElementById('view-array')?.classList.contains('active')) updateArray()
  renewDrawingSheet()
  t('mwStatus', '')
  showMultiwayStatus()
}

/** For a project that is being opened: nothing of the former one's result stays, or arrives. */
function resetMultiwaySimState(): void {
  cancelScheduled()
  projectsOpened++
  failure = ''
  Object.assign(stored, { result: null, generation: 0, status: 'none' })
  show('mwStaleNote', false)
  t('mwStatus', '')
  clearMultiwayResults()
}

document.getElementById('mwSimulate')?.addEventListener('click', simulateForUser)

const published = publish({
  MW_SIM_DEBOUNCE_MS,
  get _mwSimTimer() {
    return timer
  },
  mmsGramsToKg,
  xmaxMmToM,
  sdCm2ToM2,
  groupToApiPayload,
  driverGroupsToPayload,
  markMultiwayResultsStale,
  scheduleMultiwaySimulation,
  simulateMultiway,
  simulateGroups: simulateForUser,
  showMultiwayStatus,
  resetMultiwaySimState,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
