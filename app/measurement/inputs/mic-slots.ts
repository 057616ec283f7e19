/*
 * Adds and removes the microphone slots in M.mics, and keeps their names in local storage. A new
 * slot gets its number, its stored name and a tap on the audio context, and then passes its blocks
 * to onAudioProcess; a slot that goes lets go of its input and its blocks before it leaves the
 * list. Both end by announcing `inputs`.
 */
import { retryAfterOutage } from '../../shell/server/outage'
import { keep } from '../../shell/storage/keep'
import { readStoredRecord } from '../../shell/storage/local-storage'
import { ensureCtx } from '../audio/engine'
import { endBlocks, startBlocks } from '../audio/mic-route'
import { createTap } from '../audio/tap'
import { announce } from '../changes'
import { createMicSlot, type MicSlot } from '../mic-slot'
import { M, MAX_MICS, micById } from '../state'
import { onAudioProcess } from '../workspace/block-loop'
import { noteEngineFailure } from './input-status'
import { releaseMicInput } from './mic-input'

/** A name belongs to the slot's number, not to a device. */
const NAMES_KEY = 'quorsel-live-mic-names-v1'

export function micNameOf(id: number): string {
  const name = readStoredRecord(NAMES_KEY)[id]
  return typeof name === 'string' && name ? name : `Mic ${id}`
}

export function setMicName(slot: MicSlot, name: string): void {
  slot.label = name
  keep(NAMES_KEY, JSON.stringify({ ...readStoredRecord(NAMES_KEY), [slot.id]: name }))
}

function hear(slot: MicSlot): void {
  const hasStarted = startBlocks(slot, block => onAudioProcess(slot, block))
  hasStarted.then(
    () => noteEngineFailure(undefined),
    error => {
      noteEngineFailure(error)
      // The slot may have been removed by the time of the retry, so it starts again only if it is
      // still listed.
      retryAfterOutage(() => M.mics.includes(slot) && hear(slot))
    },
  )
}

export function measAddMic(): void {
  const ctx = ensureCtx()
  if (M.mics.length >= MAX_MICS) return
  // The number moves on with each slot and isn't given back on removal, so a slot added after Mic
  // 2 was removed doesn't become Mic 2 again.
  const id = M._micIdSeq++
  const slot = createMicSlot(id, micNameOf(id), createTap(ctx))
  M.mics.push(slot)
  hear(slot)
  announce('inputs')
}

export function measRemoveMic(id: number): void {
  const slot = micById(id)
  if (!slot) return
  releaseMicInput(slot)
  endBlocks(slot)
  M.mics.splice(M.mics.indexOf(slot), 1)
  announce('inputs')
}

/** Adds it when there is none. */
export function firstSlot(): MicSlot {
  if (M.mics.length === 0) measAddMic()
  return M.mics[0]
}
