import type { ArrayProject } from '../model/array-project'
import type { Selection } from '../model/prediction/acoustic-scene'

/** `aud` is the main audience floor, `area` an extra tier, `spk` a speaker or sub group. */
export type SelectionKind = 'room' | 'aud' | 'area' | 'spk' | 'mic' | 'wall' | 'zone'

/**
 * What is selected, ticked or soloed. It holds ids and cabinet numbers, never records of the project: that is
 * replaced whole. Nothing of it is saved or undone.
 */
export const selection = {
  /** `id` is null for the room, the main floor, or when the project has no speaker. */
  sel: { kind: 'spk', id: null } as { kind: SelectionKind; id: number | null },
  /** The one current cabinet, `index` counted from 0. */
  selCabinet: null as { id: number; index: number } | null,

  /** Cabinets selected together; they belong to one speaker. The anchor is where a Shift range begins. */
  multiSelGroupId: null as number | null,
  multiSelCabinets: new Set<number>(),
  multiSelAnchor: null as number | null,
  /** A plain tap adds or removes a cabinet, for screens without a Ctrl key. */
  multiSelTouchMode: false,
  /** Cabinets of one speaker that the pointer is moving. They show as if they were selected. */
  held: null as { id: number; cabinets: readonly number[] } | null,

  /** The microphone whose response is plotted. */
  selMic: null as number | null,
  /** Speakers ticked for common changes. May hold ids of deleted speakers. */
  ganged: new Set<number>(),
  /** Predict only the speaker or the cabinets that were picked last, whatever is muted. */
  soloMode: false,
  /** Those, while something else is selected. */
  pickedBefore: null as Omit<Selection, 'ganged'> | null,
  /** What the last notch fix reported, shown beside the response plot. */
  autoFixMsg: null as { ok: boolean; text: string } | null,
}

/** For a project that has just replaced another one. Solo and touch mode stay as they are. */
export function resetSelection(project: ArrayProject): void {
  chooseObject('spk', project.spk[0]?.id ?? null)
  selection.selMic = project.mic[0]?.id ?? null
  selection.ganged.clear()
}

/** For another state of the same project. What is gone from it can't stay selected. */
export function keepSelection(project: ArrayProject): void {
  const { sel, selMic } = selection
  const isThere =
    sel.kind === 'room' || sel.kind === 'aud' || recordsOf(project, sel.kind).some(({ id }) => id === sel.id)
  if (isThere) chooseObject(sel.kind, sel.id)
  else chooseObject('spk', project.spk[0]?.id ?? null)
  if (!project.mic.some(({ id }) => id === selMic)) selection.selMic = project.mic[0]?.id ?? null
}

/** The records among which an object of this kind has its id. The room and the main floor have none. */
export function recordsOf(project: ArrayProject, kind: SelectionKind): { id: number; name: string }[] {
  if (kind === 'spk') return project.spk
  if (kind === 'mic') return project.mic
  if (kind === 'wall') return project.walls
  if (kind === 'zone') return project.zones
  return kind === 'area' ? project.areas : []
}

/** Selects an object whole: none of its cabinets. */
export function chooseObject(kind: SelectionKind, id: number | null): void {
  if (selection.sel.kind === 'spk') {
    const { sel, selCabinet, multiSelGroupId, multiSelCabinets } = selection
    selection.pickedBefore = { sel, selCabinet, multiSelGroupId, multiSelCabinets }
  }
  selection.sel = { kind, id }
  selection.selCabinet = null
  clearMultiSel()
}

/** What solo plays. One loudspeaker is tried at several microphones, so picking one of those doesn't end it. */
export const soloed = (): Selection => ({
  ...(selection.sel.kind === 'spk' ? selection : selection.pickedBefore!),
  ganged: selection.ganged,
})

/** Selects several cabinets of one speaker. The first is the current one. */
export function chooseCabinets(speakerId: number, cabinets: readonly number[]): void {
  const [first] = cabinets
  selection.sel = { kind: 'spk', id: speakerId }
  selection.selCabinet = { id: speakerId, index: first }
  selection.multiSelGroupId = speakerId
  selection.multiSelCabinets = new Set(cabinets)
  selection.multiSelAnchor = first
}

export function clearMultiSel(): void {
  selection.multiSelGroupId = null
  selection.multiSelCabinets = new Set()
  selection.multiSelAnchor = null
}

export const isMultiSelected = (speakerId: number, index: number) =>
  selection.multiSelGroupId === speakerId && selection.multiSelCabinets.has(index)

/** Whether a cabinet is shown as selected. */
export const isCabinetActive = (speakerId: number, index: number) =>
  isMultiSelected(speakerId, index) ||
  (selection.selCabinet?.id === speakerId && selection.selCabinet.index === index)

export const isHeld = (speakerId: number, index: number) =>
  selection.held?.id === speakerId && selection.held.cabinets.includes(index)

/** The keys held during a click. */
export type ClickKeys = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>

/** What a click on a cabinet selects: Shift a range from the anchor, Ctrl or Cmd one more or one less. */
export function chooseCabinet(speakerId: number, index: number, keys?: ClickKeys): void {
  const sameSpeaker = selection.multiSelGroupId === speakerId
  const anchor = selection.multiSelAnchor
  const toggles = keys?.ctrlKey || keys?.metaKey || selection.multiSelTouchMode

  if (keys?.shiftKey && sameSpeaker && anchor !== null) {
    selection.multiSelCabinets = range(anchor, index)
  } else if (toggles && sameSpeaker) {
    if (!selection.multiSelCabinets.delete(index)) selection.multiSelCabinets.add(index)
    selection.multiSelAnchor = index
  } else {
    selection.multiSelGroupId = speakerId
    selection.multiSelCabinets = new Set([index])
    selection.multiSelAnchor = index
  }
  const [first] = selection.multiSelCabinets
  const current = selection.multiSelCabinets.has(index) ? index : first
  selection.selCabinet = current === undefined ? null : { id: speakerId, index: current }
}

/** The cabinets from one to another, both included, in ascending order. */
export function range(from: number, to: number): Set<number> {
  const lowest = Math.min(from, to)
  return new Set(Array.from({ length: Math.abs(to - from) + 1 }, (_, i) => lowest + i))
}
