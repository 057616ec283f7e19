/**
 * Which cabinet the speakers of the project's own model play: the open design, or the one that came with the venue,
 * until someone changes the design.
 */

import { page } from '../../shell/page'
import type { ArrayProject, OwnCabinet } from '../model/array-project'
import { PROJECT_CABINET } from '../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../model/loudspeakers/loudspeaker-model'

const newDesignName = () => Math.random().toString(36).slice(2)
/** No two windows have the same one, nor has a window after a reload or for another project. */
let openDesign = newDesignName()

/** The cabinet that is being designed in this window, as it was last simulated. */
export let designed: OwnCabinet | undefined

/** The last simulated design. Every window begins with the start design, which nobody has made. */
let last = { sound: '', isStart: true, isMultiway: false }

/** What the solver is asked for as the design stands: its answer may be long in coming. */
const presentDesign = () => `${page.presentRequest?.()} ${page.__mwGeneration}`
/** The design over which a design file has brought a cabinet of its own. */
let openedOver = ''

/** A cabinet without what only tells of it, in one language. */
const soundOf = ({ directivityStatus, ...cabinet }: LoudspeakerModel) => JSON.stringify(cabinet)

/** Whether the groups that multi-way mode begins with, which are no design yet, would take a cabinet's place. */
export const isMereLook = (project: ArrayProject) => !last.isMultiway && playsOwnCabinet(project)

/** Takes the cabinet that has just been simulated. Returns whether someone has changed the design. */
export function takeSimulated(model: LoudspeakerModel, isStart = false, isMultiway = false): boolean {
  const sound = soundOf(model)
  const isChanged = sound !== last.sound && !(isStart && last.isStart) && presentDesign() !== openedOver
  if (isChanged) openedOver = ''
  designed = { design: openDesign, model }
  last = { sound, isStart, isMultiway }
  return isChanged
}

/** For a cabinet project that is being opened or begun: its first result counts as a change, whatever it is. */
export function expectCabinet(): void {
  // A project may begin with those groups.
  last = { sound: '', isStart: false, isMultiway: true }
  openedOver = ''
}

/** For a cabinet that a design file brings. */
export function openedCabinet(model: LoudspeakerModel): OwnCabinet {
  openedOver = presentDesign()
  return { design: newDesignName(), model }
}

/** For another project that is being opened: what was designed until now, which no longer changes. */
export function finishedDesign(): OwnCabinet | undefined {
  openDesign = newDesignName()
  return designed
}

export const playsOwnCabinet = ({ spk }: ArrayProject) => spk.some(({ model }) => model === PROJECT_CABINET)

/** Whether a project's cabinet is another one than the open design. */
export const hasOtherCabinet = ({ cabinet }: ArrayProject) =>
  Boolean(cabinet && designed && soundOf(cabinet.model) !== soundOf(designed.model))

/** The cabinet that is stored with a project: what its speakers of that model are, if it has any. */
export const cabinetToStore = (project: ArrayProject) =>
  playsOwnCabinet(project) ? (project.cabinet ?? designed) : undefined

/** What another window has stored as a project's cabinet, in place of the `present` one. */
export function cabinetFromElsewhere(
  stored: OwnCabinet | undefined,
  present: OwnCabinet | undefined,
): OwnCabinet | undefined {
  if (stored?.design === openDesign) return undefined
  return present && stored?.design === present.design ? Object.assign(present, stored) : stored
}
