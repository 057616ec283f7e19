/*
 * Reads, adds, moves, renames and deletes the listening points in `P.mic`, and reports what each
 * hears from the speakers as they stand now. Bad names and values throw before `P` is touched.
 * Each change then passes through `finish`, which redraws and saves. Two selections are kept
 * apart: `selection.sel` is the object in the inspector, `selection.selMic` the microphone whose
 * response is plotted.
 */
import { given } from '../../../../core/given'
import { rounded } from '../../../../core/numbers'
import { type ArrayMic, earAt } from '../../model/array-project'
import { followEars } from '../../model/microphone-height'
import { activeElements, earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import type { Vector } from '../../model/vectors'
import { demandPlaces } from '../../model/venue-limits'
import { acousticScene, audibleSpeakers } from '../active-speakers'
import { findMic } from '../find-by-name'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { chooseObject, selection } from '../selection'
import { givenNumbers } from './given-numbers'

/** A listening point as callers outside the workspace see it, m. */
interface MicSummary {
  name: string
  x: number
  y: number
  z: number
  /** dB SPL; −Infinity when nothing sounds. */
  levelAt1kHz_coherent_dB: number
  levelAt1kHz_power_dB: number
  /** The direct sound that arrives first, whichever speaker it comes from; null in a silent venue. */
  nearestArrival: { speaker: string; distanceM: number; arrivalMs: number; elementIndex: number } | null
}

/** The map follows an edit later, so this hears the speakers as they are and not as the map began with them. */
export function micSummary(
  { name, x, y, z }: ArrayMic,
  elements = activeElements(acousticScene()),
): MicSummary {
  // Both levels use the same element list, so they differ only in whether the sum takes phase into
  // account.
  const level = (coherent: boolean) =>
    rounded(predict([x, y, z], bandFreqs('1000', 5), coherent, elements, { walls: P.walls }), 1)
  return {
    name,
    x,
    y,
    z,
    levelAt1kHz_coherent_dB: level(true),
    levelAt1kHz_power_dB: level(false),
    nearestArrival: nearestArrival([x, y, z]),
  }
}

function nearestArrival(point: Vector): MicSummary['nearestArrival'] {
  let nearest: MicSummary['nearestArrival'] = null
  let earliest = Number.POSITIVE_INFINITY
  for (const speaker of audibleSpeakers()) {
    const arrival = earliestArrivalAt(elementsOf(speaker, acousticScene()), point)
    // Strictly earlier wins, so on a tie the speaker first in the list stays. The comparison uses
    // unrounded times; rounding is only for the result.
    if (!arrival || arrival.arrivalMs >= earliest) continue
    earliest = arrival.arrivalMs
    nearest = {
      speaker: speaker.name,
      distanceM: rounded(arrival.distanceM, 2),
      arrivalMs: rounded(arrival.arrivalMs, 2),
      elementIndex: arrival.elementIndex,
    }
  }
  return nearest
}

const isSelected = ({ id }: ArrayMic) => selection.sel.kind === 'mic' && selection.sel.id === id

/** Microphones change no map. */
function finish(isInspected: boolean): void {
  redraw.buildMics()
  redraw.renderLists()
  redraw.drawResp()
  if (isInspected) redraw.renderInsp()
  save()
}

type MicOptions = Partial<Omit<ArrayMic, 'id'>>

export function setMic(options: MicOptions & { name: string; newName?: string }): { mic: MicSummary } {
  const mic = findMic(options.name)
  // The depth before the move, read here because the assignment below may overwrite it and
  // `followEars` needs the old one.
  const { z } = mic
  const place = givenNumbers(options, 'x', 'y', 'z')
  Object.assign(mic, place, given({ name: options.newName }))
  // A height given by the caller wins. Without one, a microphone at ear height is carried to the
  // ears at its new place.
  if (place.y === undefined) followEars(mic, P.aud, { z })
  finish(isSelected(mic))
  return { mic: micSummary(mic) }
}

/** The new microphone's response is plotted; the selection stays. */
export function addMic(options: MicOptions = {}): { mic: MicSummary } {
  demandPlaces(P, 'mic')
  // Null counts as left out, so the defaults apply to it too. The usual depth is the middle of the
  // audience; `y` gets no default here because the ear height depends on the final `z`.
  const { x = 0, y, z = rounded((P.aud.z0 + P.aud.z1) / 2, 2) } = givenNumbers(options, 'x', 'y', 'z')
  const mic = {
    id: nextId(),
    name: `Mikrofon ${P.mic.length + 1}`,
    x,
    y: y ?? rounded(earAt(P.aud, z), 2),
    z,
    ...given({ name: options.name }),
  }
  P.mic.push(mic)
  selection.selMic = mic.id
  finish(false)
  return { mic: micSummary(mic) }
}

/** Deletes every microphone of that name. */
export function deleteMic(target: string | { name: string }): { deleted: string; remainingMics: string[] } {
  const name = typeof target === 'string' ? target : target.name
  const deleted = P.mic.filter(mic => mic.name === name)
  if (!deleted.length) throw new Error(`Mikrofon "${name}" tidak ditemukan.`)
  P.mic = P.mic.filter(mic => mic.name !== name)
  // The plot falls back to the first microphone left, or to null when none is.
  if (deleted.some(({ id }) => id === selection.selMic)) selection.selMic = P.mic[0]?.id ?? null
  // Must be read before `chooseObject` replaces the selection, or the inspector would keep showing
  // the deleted microphone.
  const wasSelected = deleted.some(isSelected)
  if (wasSelected) chooseObject('aud', null)
  finish(wasSelected)
  return { deleted: name, remainingMics: P.mic.map(mic => mic.name) }
}
