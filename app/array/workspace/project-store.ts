import { page } from '../../shell/page'
import { onStoredElsewhere, readStored, store } from '../../shell/storage/local-storage'
import type { ArrayProject, OwnCabinet } from '../model/array-project'
import { defaultProject } from '../model/default-project'
import { MODELS, presetCatalogue } from '../model/loudspeakers/loudspeaker-catalogue'
import { heldToLimits } from '../model/venue-limits'
import type { SystemSync } from '../system-sync'
import { followAudience } from './follow-audience'
import { endEdit, isEntryUnfinished, onNextEdit } from './next-edit'
import {
  cabinetFromElsewhere,
  cabinetToStore,
  finishedDesign,
  hasOtherCabinet,
  playsOwnCabinet,
} from './played-cabinet'
import { showModelsOf } from './project-models'
import { redraw } from './redraw'
import { keepSelection, resetSelection, selection } from './selection'
import { completed, largestId, readStoredProject, savedForm } from './stored-project'

// How the pieces of the workspace meet:
//
//   project-store   the open project `P`. Edit its records in place, then call commit(). Import `P` itself and read
//                   it anew every time: undo, a new project and an opened file replace it whole.
//   selection       what is selected, as ids. select.ts changes it and redraws.
//   redraw          everything that is drawn, by name: redraw.renderInsp(). Pieces provide() theirs.
//   active-speakers what the acoustic arithmetic needs: acousticScene(), and `ELS`, the cabinets that sound.
//
// Every piece may import these. None of them imports a piece.

const STORE_KEY = 'quorsel.array3d.project'
/** When a project last took another's place. Two versions of one project share their id. */
const OPENED_KEY = 'quorsel.array3d.openedAt'
/** One write, and one undo step, per burst of edits that are less than this apart. */
const QUIET_MS = 400
const MAX_UNDO = 30

/** The open project: that of the last session, or the example, which is stored with its first edit. */
export let P = usable(readStoredProject(readStored(STORE_KEY)) ?? exampleProject())
/** The next id. Speakers, microphones, walls, zones, areas and traces share one counter. */
export let uid = largestId(P) + 1
resetSelection(P)

/** The catalogue becomes the project's, and the project is held to what a venue may be. */
function usable(project: ArrayProject): ArrayProject {
  showModelsOf(project)
  return heldToLimits(project, MODELS)
}

/** An id that still has a profile isn't given again: a new speaker would take over a deleted one's mute. */
export function nextId(): number {
  while (page.QuorselSystemSync?.getOutputForSpeaker(uid)) uid++
  return uid++
}

export function newProjectId(): string {
  const random = Math.random().toString(36).slice(2, 10)
  return globalThis.crypto?.randomUUID?.() ?? `qsd-${Date.now().toString(36)}-${random}`
}

/** The project that a new design starts from. */
export function exampleProject(): ArrayProject {
  return completed(defaultProject(newProjectId(), presetCatalogue()))
}

// Storage

let openedAt = readStored(OPENED_KEY)
let saveT: ReturnType<typeof setTimeout> | undefined
let isStored = true

function writeSoon(): void {
  clearTimeout(saveT)
  saveT = setTimeout(writeProject, QUIET_MS)
  isStored = false
}

function writeProject(): void {
  clearTimeout(saveT)
  saveT = undefined
  isStored = store(STORE_KEY, captureSnapshot())
  const notice = globalThis.document?.getElementById('a3d-notStored')
  if (notice) notice.hidden = isStored
}

/** For a window that closes within 400 ms of the last edit. Returns whether everything is stored. */
export function finishSaving(): boolean {
  if (saveT !== undefined) writeProject()
  return isStored
}

export function captureSnapshot(): string {
  return savedForm({ ...P, cabinet: cabinetToStore(P) })
}

if (!P.projectId) {
  P.projectId = newProjectId()
  writeSoon()
}

// Undo

/** What one undo brings back. */
interface Step {
  /** The saved form without what is shared. */
  project: string
  /** Up to many megabytes, and never changed in place: the steps hold the same records as the project. */
  shared: Pick<ArrayProject, 'polarOverrides' | 'models' | 'cabinet'>
  /** The shared processing of its speakers. */
  profiles?: Profiles
  /** Another project, or another version of it, took its place, and brought its own processing. */
  isReplaced?: boolean
}
type Profiles = ReturnType<SystemSync['getState']>

const undoStack: Step[] = []
/** The project as it stood before the present burst of edits. */
let settled = presentStep()
let undoBurstT: ReturnType<typeof setTimeout> | undefined

function presentStep(): Step {
  const { polarOverrides, models, cabinet, ...project } = P
  return { project: savedForm(project), shared: { polarOverrides, models, cabinet } }
}

/** Whether nothing would be undone from `now` to `before`. */
const isSame = (before: Step, now: Step) =>
  before.project === now.project &&
  before.shared.polarOverrides === now.shared.polarOverrides &&
  before.shared.models === now.shared.models &&
  before.shared.cabinet === now.shared.cabinet &&
  !before.isReplaced

/** Returns whether there is anything to undo and to store. */
function noteChangeForUndo(): boolean {
  if (undoBurstT === undefined) {
    if (isSame(settled, presentStep())) return false
    undoStack.push({ ...settled, profiles: page.QuorselSystemSync?.getState() })
    if (undoStack.length > MAX_UNDO) undoStack.shift()
    syncUndoButton()
  }
  endBurstSoon()
  return true
}

/** However slowly someone types a number or moves a slider, it is one edit. */
function endBurstSoon(): void {
  clearTimeout(undoBurstT)
  undoBurstT = setTimeout(() => (isEntryUnfinished() ? endBurstSoon() : endBurst()), QUIET_MS)
}

function endBurst(): void {
  const wasOpen = undoBurstT !== undefined
  clearTimeout(undoBurstT)
  undoBurstT = undefined
  endEdit()
  settled = presentStep()
  // Muted and unmuted at once: nothing is left to undo.
  if (wasOpen && isSame(undoStack.at(-1)!, settled)) {
    undoStack.pop()
    syncUndoButton()
  }
}

/** In the middle of an edit nothing may settle: a button that disappears with its own press would take its undo along. */
onNextEdit(() => {
  if (undoBurstT !== undefined) endBurst()
})

/**
 * For an edit that no press or key begins, such as the assistant's, and for one that is committed long after it began,
 * such as a drag: a burst that ended in the middle of it would keep half of it for the next undo.
 */
export const beginEdit = endBurst

/** For what follows a number that is typed digit by digit: where everything stood before the first one. */
export const beforeEdit = (): Omit<ArrayProject, keyof Step['shared']> => JSON.parse(settled.project)

export const canUndo = () => undoStack.length > 0

/** Returns whether there was a step to undo. */
export function undoLastChange(): boolean {
  endBurst()
  const step = undoStack.pop()
  if (!step) return false
  const { project, shared, profiles, isReplaced } = step
  show({ ...JSON.parse(project), ...shared })
  if (isReplaced) resetSelection(P)
  else keepSelection(P)
  settled = presentStep()
  writeSoon()
  if (profiles && isReplaced) {
    writeReplaced()
    page.QuorselSystemSync?.putBack(profiles)
  } else if (profiles) returnProfiles(profiles)
  redrawAll()
  syncUndoButton()
  return true
}

/** Live Control forgets the profile of a deleted speaker when it loads the design. An undone deletion has it again. */
function returnProfiles({ design, outputs, processingByOutput }: Profiles): void {
  const { QuorselSystemSync } = page
  if (!QuorselSystemSync || design?.projectId !== P.projectId) return
  const ids = new Set(P.spk.map(({ id }) => String(id)))
  const lost = outputs.filter(
    ({ outputId, speakerId }) => ids.has(speakerId) && !QuorselSystemSync.getOutput(outputId),
  )
  const profiles = lost.map(({ outputId, speakerId }) => [speakerId, processingByOutput[outputId]])
  if (lost.length) QuorselSystemSync.importArrayDesign(P, Object.fromEntries(profiles))
}

function syncUndoButton(): void {
  const button = globalThis.document?.getElementById('a3d-undoBtn') as HTMLButtonElement | null
  if (button) button.disabled = !canUndo()
}

// Another project in place of the present one

function show(project: ArrayProject): void {
  P = project
  seats = seatsOf(P)
  uid = largestId(P) + 1
  showModelsOf(P)
  redraw.populateModelDropdown()
  selection.autoFixMsg = null
  redraw.forgetSubDesign()
}

/**
 * Opens another project as one undo step, which also brings back the models and the shared processing of the present
 * one. `profiles` are those of its own speakers, by their ids. The caller redraws with `commit(true)`.
 */
export function replaceProject(project: ArrayProject, profiles: Record<string, unknown> = {}): void {
  const { QuorselSystemSync } = page
  endBurst()
  settled.isReplaced = true
  show(project)
  resetSelection(P)
  save()
  endBurst()
  writeReplaced()
  QuorselSystemSync?.importArrayDesign(P, profiles)
}

/** Another window takes over the project first: its undo step then holds the profiles that go with it. */
function writeReplaced(): void {
  openedAt = String(Date.now())
  store(OPENED_KEY, openedAt)
  writeProject()
}

/** What another window has stored becomes an undo step here, unless something of this one isn't stored yet. */
function follow(text: string | null): void {
  const project = readStoredProject(text)
  if (!project || !isStored) return
  endBurst()
  const lastOpened = readStored(OPENED_KEY)
  const isAnother = project.projectId !== P.projectId || lastOpened !== openedAt
  openedAt = lastOpened
  settled.isReplaced = isAnother
  const isOutdated = hasOtherCabinet(project)
  // Without a speaker that is one, it isn't stored.
  if (project.cabinet || isAnother) project.cabinet = cabinetFromElsewhere(project.cabinet, P.cabinet)
  else project.cabinet = P.cabinet
  // The steps go on sharing what the other window left as it was.
  for (const part of ['polarOverrides', 'models'] as const) {
    if (JSON.stringify(project[part]) === JSON.stringify(P[part])) Object.assign(project, { [part]: P[part] })
  }
  show(usable(project))
  if (isAnother) resetSelection(P)
  else keepSelection(P)
  noteChangeForUndo()
  endBurst()
  // The other window stored this one's design as it stood before its last change.
  if (isOutdated && !P.cabinet) writeSoon()
  redrawAll()
}
onStoredElsewhere(STORE_KEY, follow)

/**
 * The cabinet that is being designed in this window takes the place of another one, as an undo step of its own. What
 * becomes of the design later is stored, but is no edit of the venue.
 */
export function playDesignedCabinet(): void {
  const isHeard = playsOwnCabinet(P)
  if (P.cabinet) {
    const isOther = hasOtherCabinet(P)
    endBurst()
    delete P.cabinet
    // One that sounds the same goes unseen, but stays no longer: the venue would count as playing another design.
    if (isHeard && isOther) noteChangeForUndo()
    endBurst()
    keepInSteps()
  }
  if (isHeard) writeSoon()
}

/**
 * An undo brings an own cabinet back only where one hangs: the step's own, or this. Where none does, the next one to be
 * hung is the open design.
 */
function keepInSteps(cabinet?: OwnCabinet): void {
  for (const { project, shared } of [...undoStack, settled]) {
    shared.cabinet = playsOwnCabinet(JSON.parse(project)) ? (shared.cabinet ?? cabinet) : undefined
  }
}

/**
 * For another cabinet project that is being opened: the cabinet that was designed until now stays in the venue, and in
 * its undo steps, until the other one takes its place. Returns whether that has happened.
 */
export function keepCabinet(): () => boolean {
  endBurst()
  keepInSteps(finishedDesign())
  const kept = settled.shared.cabinet
  P.cabinet = kept
  return () => playsOwnCabinet(P) && P.cabinet !== kept && hasOtherCabinet({ ...P, cabinet: kept })
}

// The audience

const seatsOf = ({ aud, areas }: ArrayProject) => JSON.stringify({ aud, areas })
/** As the last edit left it. */
let seats = seatsOf(P)

/** Other edits leave the arrays alone: they may have set those angles. */
function noteSeats(): void {
  const last = seats
  seats = seatsOf(P)
  if (seats !== last) followAudience(P, JSON.parse(last), beforeEdit())
}

// What every edit ends with. `room` is true when the room, the main audience or an area changed.

/** One undo step per burst, then everything shows the edit. */
export function commit(room = false): void {
  changed(room)
  redraw.renderInsp()
}

/** The same for an edit from a field of the inspector, which would lose its focus if the inspector was redrawn. */
export function changed(room = false): void {
  save()
  redrawVenue(room)
}

/** The same for an edit that has redrawn what it changed. All that is stored with the project is an undo step. */
export function save(): void {
  noteSeats()
  if (noteChangeForUndo()) writeSoon()
}

function redrawVenue(room: boolean): void {
  if (room) redraw.buildRoom()
  redraw.buildSpeakers()
  redraw.buildMics()
  redraw.buildWalls()
  redraw.renderLists()
  redraw.scheduleMap()
}

function redrawAll(): void {
  redrawVenue(true)
  redraw.renderInsp()
  redraw.drawResp()
}
