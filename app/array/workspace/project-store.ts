import { readStored, store } from '../../shell/local-storage'
import type { ArrayProject } from '../model/array-project'
import { defaultProject } from '../model/default-project'
import { MODELS } from '../model/loudspeakers/loudspeaker-catalogue'
import { heldToLimits } from '../model/venue-limits'
import { redraw } from './redraw'
import { resetSelection } from './selection'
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
/** One write, and one undo step, per burst of edits that are less than this apart. */
const QUIET_MS = 400
const MAX_UNDO = 30

/** The open project: that of the last session, or the example, which is stored with its first edit. */
export let P = heldToLimits(readStoredProject(readStored(STORE_KEY)) ?? exampleProject(), MODELS)
/** The next id. Speakers, microphones, walls, zones, areas and traces share one counter. */
export let uid = largestId(P) + 1
resetSelection(P)

export const nextId = () => uid++

/**
 * Opens another project in place of the present one. The caller redraws and commits: one undo step brings the present
 * one back whole, with the edits that take no step.
 */
export function replaceProject(project: ArrayProject): void {
  endBurst()
  P = project
  uid = largestId(project) + 1
  resetSelection(project)
}

export function newProjectId(): string {
  const random = Math.random().toString(36).slice(2, 10)
  return globalThis.crypto?.randomUUID?.() ?? `qsd-${Date.now().toString(36)}-${random}`
}

/** The project that a new design starts from. */
export function exampleProject(): ArrayProject {
  return completed(defaultProject(newProjectId(), MODELS))
}

// Saving

let saveT: ReturnType<typeof setTimeout> | undefined

/** Stores the project when no edit has followed for 400 ms. */
export function save(): void {
  clearTimeout(saveT)
  saveT = setTimeout(writeProject, QUIET_MS)
}

function writeProject(): void {
  clearTimeout(saveT)
  saveT = undefined
  // Storage that is full or forbidden loses nothing: the project stays in memory and the next edit tries again.
  store(STORE_KEY, captureSnapshot())
}

/** For a window that closes within 400 ms of the last edit. */
export function finishSaving(): void {
  if (saveT !== undefined) writeProject()
}

export function captureSnapshot(): string {
  return savedForm(P)
}

if (!P.projectId) {
  P.projectId = newProjectId()
  save()
}

// Undo. A burst of edits is one step, which brings back the project as it stood before the burst.

const undoStack: string[] = []
let undoLastSettled = captureSnapshot()
let undoBurstT: ReturnType<typeof setTimeout> | undefined

function noteChangeForUndo(): void {
  if (undoBurstT === undefined) {
    undoStack.push(undoLastSettled)
    if (undoStack.length > MAX_UNDO) undoStack.shift()
    syncUndoButton()
  }
  clearTimeout(undoBurstT)
  undoBurstT = setTimeout(endBurst, QUIET_MS)
}

function endBurst(): void {
  clearTimeout(undoBurstT)
  undoBurstT = undefined
  undoLastSettled = captureSnapshot()
}

/**
 * For an edit that is committed long after it began, such as a drag: a burst that ended in the middle of it would keep
 * half of it for the next undo.
 */
export function beginLongEdit(): void {
  if (undoBurstT !== undefined) endBurst()
}

export const canUndo = () => undoStack.length > 0

/** Returns whether there was a step to undo. */
export function undoLastChange(): boolean {
  const snapshot = undoStack.pop()
  if (snapshot === undefined) return false
  replaceProject(JSON.parse(snapshot))
  undoLastSettled = snapshot
  showAndSave(true)
  redraw.renderInsp()
  syncUndoButton()
  return true
}

function syncUndoButton(): void {
  const button = globalThis.document?.getElementById('a3d-undoBtn') as HTMLButtonElement | null
  if (button) button.disabled = !canUndo()
}

// What every edit ends with. `room` is true when the room, the main audience or an area changed. Edits of microphones,
// walls, areas, zones, traces and names take no undo step: they redraw what they changed and call save().

/** One undo step per burst, then everything shows the edit. */
export function commit(room = false): void {
  changed(room)
  redraw.renderInsp()
}

/** The same for an edit from a field of the inspector, which would lose its focus if the inspector was redrawn. */
export function changed(room = false): void {
  noteChangeForUndo()
  showAndSave(room)
}

/** Redraws all but the inspector, and schedules the maps and the save. */
export function showAndSave(room = false): void {
  if (room) redraw.buildRoom()
  redraw.buildSpeakers()
  redraw.buildMics()
  redraw.buildWalls()
  redraw.renderLists()
  redraw.scheduleMap()
  save()
}
