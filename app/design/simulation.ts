import type {
  DriverParams,
  Port,
  Shell,
  SimResult,
  SimulateReply,
  SimulateRequest,
} from '../../contract/simulation'
import { takesShare } from '../../core/takes-share'
import { post } from '../shell/design-server'
import { afterFirstPicture } from '../shell/first-picture'
import { isEnglish } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { newestRequest } from '../shell/newest-request'
import { retryAfterOutage } from '../shell/outage'
import { page, publish } from '../shell/page'
import { g, setStatus, showReady, t } from '../shell/page-helpers'
import { type BuiltPort, builtPort, hasPort } from './built-port'
import { type Form, isMultiWayActive } from './form-values'
import { ensureDefaultSegments, networkFrontSegments, networkSegments } from './network/segment-chain'
import { driverNote } from './results/driver-note'
import {
  boxRecord,
  driverParams,
  type Interior,
  isDivided,
  isPortBeyondDivider,
  portRecord,
  shellRecord,
} from './simulation-request'

/** The last accepted result; null until there is one. */
export let simData: SimResult | null = null

/** Follows a figure of a former design: the driver groups have changed since, or the present design can't be simulated. */
export const staleMark = () => {
  const isFormer = isMultiWayActive() ? page.__mwResultStatus !== 'current' : settled.failure
  return isFormer ? ' ⏳' : ''
}

export const getDriver = (): DriverParams => driverParams(g)
export const getPort = (): Port => portRecord(g)
export const getOpts = (): Shell => shellRecord(g)

const interior = () => ({
  braceVolume: page.BRACE_VOL_OFFSET_L,
  chambers: page.CHAMBER_MODEL,
  elements: page.DS?.elements,
})

export function getBox(): SimulateRequest['box'] {
  if (g('boxType') === 'network') ensureDefaultSegments()
  return presentBox()
}

/** For whoever only looks: a redraw must not bring back the path whose last segment was just removed. */
export const presentBox = (): SimulateRequest['box'] => boxOf(g, interior())

/** The box of a form, with the present duct and chamber path. */
export const boxOf = (form: Form, inside: Interior): SimulateRequest['box'] =>
  boxRecord(form, inside, { rear: networkSegments, front: networkFrontSegments })

const PLAIN_BOXES: SimulateRequest['box']['type'][] = ['sealed', 'ported', 'bandpass']

/**
 * Whether braces and structural shelves are simulated as open. They fold a line or a duct network, and part cones. Of
 * driver groups, the form's box type tells nothing.
 */
export function panelsAreOpen(): boolean {
  if (isMultiWayActive()) {
    const cones = page.driverGroups?.filter(takesShare) ?? []
    return cones.length === 1 && !cones[0].internal?.segments?.length
  }
  const { type, internal } = presentBox()
  return !internal && PLAIN_BOXES.includes(type)
}

/** How the simulated chambers and ports differ from those that the designer shows; empty while they don't. */
export function chamberProviso(): string {
  const type = !isMultiWayActive() && simData?.metrics.boxType
  return type && hasPort(type) ? `${portProviso()} ${dividerProviso(type)}`.trim() : ''
}

function portProviso(): string {
  const shown = interior().elements?.filter(element => element.type === 'port').length ?? 0
  const { count } = getPort()
  if (shown <= count) return ''
  return isEnglish()
    ? `The designer shows ${shown} ports, but only ${count} count${count === 1 ? 's' : ''} in the simulation.`
    : `Designer menampilkan ${shown} port, tapi simulasi hanya menghitung ${count}.`
}

function dividerProviso(type: string): string {
  if (type === 'ported' && isPortBeyondDivider(interior()))
    return isEnglish()
      ? "A port stands in the other chamber, but a ported box is simulated with its ports in the driver's. Give them the same chamber, or choose Bandpass."
      : 'Ada port di chamber lain, tetapi box ported disimulasikan dengan port di chamber driver. Beri keduanya chamber yang sama, atau pilih Bandpass.'
  if (type === 'bandpass' && !isDivided(interior()))
    return isEnglish()
      ? "A bandpass box is simulated with two chambers, but the designer doesn't show them. Place an acoustic divider, and give driver and port their chambers."
      : 'Box bandpass disimulasikan dengan dua chamber, tetapi designer tidak menampilkannya. Pasang sekat akustik, lalu tentukan chamber untuk driver dan port.'
  return ''
}

/** Whoever writes the driver's fields asks for a simulation, so the line under them is written then. */
const showDriverNote = () => t('driverNote', driverNote(getDriver()))

const requestFor = (box: SimulateRequest['box']): SimulateRequest => ({
  driver: getDriver(),
  box,
  port: getPort(),
  options: getOpts(),
})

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

/** Whether the form's cabinet has a port of its own. Driver groups bring theirs. */
export const isPortBuilt = (form: Form = g) =>
  !isMultiWayActive() &&
  hasPort(form('boxType') || 'ported', { segments: networkSegments, frontSegments: networkFrontSegments })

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
  getDriver,
  getBox,
  getPort,
  getBuiltPort,
  getOpts,
  runSimulation,
  runFullSimulation,
  schedSim,
  schedDesignerRedraw,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}
