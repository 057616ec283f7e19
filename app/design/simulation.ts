import type { SimResult, SimulateReply } from '../../contract/simulation'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { setStatus, showReady, t } from '../shell/page-helpers'
import { post } from '../shell/server/design-server'
import { newestRequest } from '../shell/server/newest-request'
import { retryAfterOutage } from '../shell/server/outage'
import { afterFirstPicture } from '../shell/timing/first-picture'
import { type BuiltPort, builtPort } from './built-port'
import { isMultiWayActive } from './form-values'
import { getBox, getDriver, getPort, presentBox, requestFor } from './present-design'
import { driverNote } from './results/driver-note'

/** The last accepted result; null until there is one. */
export let simData: SimResult | null = null

/** Follows a figure of a former design: the driver groups have changed since, or the present design can't be simulated. */
export const staleMark = () => {
  const isFormer = isMultiWayActive() ? page.__mwResultStatus !== 'current' : settled.failure
  return isFormer ? ' ⏳' : ''
}

/** Whoever writes the driver's fields asks for a simulation, so the line under them is written then. */
const showDriverNote = () => t('driverNote', driverNote(getDriver()))

const newest = newestRequest()
let calls = 0
/** The last request that came to an end, as JSON text. After a failure `simData` is an earlier one's. */
let settled: { request?: string; failure?: string } = {}

/** The design as it is now, as the solver would get it. */
const presentRequest = () => JSON.stringify(requestFor(presentBox()))

/** Whether `simData` is the result of the design as it is now. */
export const isSimulated = () => !settled.failure && settled.request === presentRequest()

/** Why the last simulation failed, if it did. */
export const simulationFailure = () => settled.failure

/** For a view that is repainted while a simulation is due: the last result. A failure leaves none, nor have groups one. */
const shownResult = () => (isMultiWayActive() || settled.failure ? null : simData)

/** For paper: the result of exactly this design. There is none while a simulation is due, nor for driver groups. */
export const ownResult = () => (!isMultiWayActive() && isSimulated() ? simData : null)

export async function simulateSingleChanges(): Promise<void> {
  // The chambers follow an edit only after a moment.
  page.refreshChamberVolumeState?.()
  if (!isSimulated()) await runSimulation()
}

/** The single driver's port as it is to be built. */
export const getBuiltPort = (result = shownResult()): BuiltPort =>
  builtPort(getPort(), result?.metrics.portRecommendation)

/** cm, for the checks on what stands in the port's way; of a slot, its height. */
export const portBoreCm = () => getBuiltPort(ownResult()).height / 10

/** What a window simulates before anyone has designed something: the start design, without and with its brace. */
const startRequests = new Set<string>()

export const isStartDesign = () => !isMultiWayActive() && startRequests.has(presentRequest())

export function simulateStartDesign(): Promise<void> {
  startRequests.add(JSON.stringify(requestFor(getBox())))
  return runSimulation()
}

let newestRun: Promise<void>

/**
 * Simulates what the form holds now and shows the result everywhere. A call that a newer one overtakes shows nothing
 * and ends with that one, or its caller would go on with the former design's result.
 */
export function runSimulation(): Promise<void> {
  newestRun = simulate()
  return newestRun
}

/** The user's own button. While multi-way mode is on, the driver groups are the design. */
function runFullSimulation(): void {
  runSimulation()
  if (isMultiWayActive()) page.simulateGroups?.()
}

/** In multi-way mode the header tells of the driver groups, whatever the hidden single driver does. */
function showStatus(message: string, colour: string): void {
  if (isMultiWayActive()) page.showMultiwayStatus?.()
  else setStatus(message, colour)
}

async function simulate(): Promise<void> {
  const call = ++calls
  let asked: string | undefined
  showDriverNote()
  showStatus('Simulating…', '#ffb300')
  try {
    const reply = await newest(async () => {
      const request = requestFor(getBox())
      asked = JSON.stringify(request)
      return post<SimulateReply>('/simulate', request)
    })
    if (reply === undefined) return newestRun
    if (!reply.success) throw new Error(reply.error)
    simData = reply.data
    settled = { request: asked }
    showResult()
    if (isMultiWayActive()) page.showMultiwayStatus?.()
    else showReady()
  } catch (error) {
    settled = { failure: messageOf(error) }
    showStatus(`Error: ${messageOf(error)}`, '#ff5252')
    retryAfterOutage(() => call === calls && runSimulation())
    showFailure()
  }
}

const drawSection = () => page.drawInternal?.()

const isShown = (view: string) => document.getElementById(`view-${view}`)?.classList.contains('active')

/** The drawing sheet and its bill follow the design for as long as they are in view: each redraw costs a request. */
export const renewDrawingSheet = () => isShown('drawings') && page.redrawTechDrawing?.()

/** After a failure the former design's figures are marked, and no drawing may keep its port. */
function showFailure(): void {
  if (!isMultiWayActive()) {
    page.updateMetricsPanel?.()
    page.updateShellFigures?.()
    page.updateChips?.()
    page.updatePanelResTable?.()
  }
  page.update3D?.()
  afterFirstPicture(drawSection)
  page.redrawAllViews?.()
  renewDrawingSheet()
}

/** Everyone who shows the result, in this order. They read it here, so even this folder's own are looked up. */
function showResult(): void {
  page.refreshCharts?.()
  page.updateMetricsPanel?.()
  page.updateChips?.()
  page.redrawBoxDiagram?.()
  page.update3D?.()
  afterFirstPicture(drawSection)
  page.updatePanelResTable?.()
  page.updateBOMPreview?.()
  page.updateSpectrumFromSim?.()
  page.Array3D?.refreshQuorselModel()
  if (isShown('array')) page.updateArray?.()
  page.redrawAllViews?.()
  page.syncDesignerForMultiWay?.()
  renewDrawingSheet()
}

let simTimer: ReturnType<typeof setTimeout> | undefined

/** Asks for a simulation 450 ms after the last call: of the multi-way system while that mode is on. */
export function schedSim(): void {
  showDriverNote()
  clearTimeout(simTimer)
  simTimer = setTimeout(() => {
    simTimer = undefined
    if (isMultiWayActive()) renewMultiWayShell()
    else runSimulation()
  }, 450)
}

/** All driver groups share the form's shell. */
function renewMultiWayShell(): void {
  page.markMultiwayResultsStale?.()
  page.updateShellFigures?.()
  page.renewGroupCutLists?.()
  afterFirstPicture(drawSection)
  renewDrawingSheet()
}

let redrawTimer: ReturnType<typeof setTimeout> | undefined

/** Asks for one redraw of the cabinet 200 ms after the last call: rebuilding the 3-D scene is dear. */
export function schedDesignerRedraw(): void {
  clearTimeout(redrawTimer)
  redrawTimer = setTimeout(() => {
    page.redrawBoxDiagram?.()
    page.redrawAllViews?.()
    page.update3D?.()
  }, 200)
}

const published = publish({
  presentRequest,
  isStartDesign,
  get simData() {
    return simData
  },
  set simData(result) {
    simData = result
  },
  get simTimer() {
    return simTimer
  },
  get __simCallSeq() {
    return calls
  },
  getBuiltPort,
  runSimulation,
  runFullSimulation,
  schedSim,
  schedDesignerRedraw,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
