/*
 * Draws each speaker as a part of its own: cabinets, fronts, outlines and, depending on its kind
 * and on the selection, rings, aiming rays and rigging. `drawnApart` decides which parts are stale
 * and calls `drawCabinets` for them before the next frame. The same call adds unseen boxes to the
 * pick lists, so what a ray can select matches what is drawn. Looks are chosen while drawing, so a
 * change of selection or muting shows only after a redraw.
 */
import {
  type Group,
  type Matrix4,
  MeshBasicMaterial,
  type MeshLambertMaterial,
  RingGeometry,
  Vector3,
} from 'three'
import { type ArraySpeaker, isSubGroup, isZoneMuted } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { P } from '../project-store'
import { provide } from '../redraw'
import { isCabinetActive, isHeld, selection } from '../selection'
import { aimRay, arrival } from './aim-rays'
import { cabinetFront } from './cabinet-front'
import * as looks from './cabinet-looks'
import { type Cabinet, cabinetsOf } from './cabinets'
import { ORDER } from './drawing-order'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { drawnApart } from './parts'
import { type PickTag, pickable } from './pickable'
import { BOX, DISC, edgesOf, placed, repeated, sized } from './shapes'

const RAY = lineLook(themeColour('ray'), { opacity: 0.35, onTop: true })
/** The rest of a ray, behind the point where it arrives. */
const SPENT_RAY = lineLook(themeColour('ray'), { opacity: 0.08, onTop: true })
const SELECTED_RAY = lineLook(themeColour('mark'), { onTop: true })
const RIG = lineLook(themeColour('rig'))

function drawCabinets(part: Group, speaker: ArraySpeaker): void {
  const model = MODELS.get(speaker.model)
  // A speaker whose model isn't in the catalogue is neither drawn nor selectable.
  if (!model) return
  const cabinets = cabinetsOf(speaker, model)
  drawSpeaker(part, speaker, model, cabinets)
  const fronts = cabinets.map(cabinet => cabinetFront(cabinet, model))
  const grilles = fronts.map(({ grille }) => grille)
  const drivers = fronts.flatMap(({ discs }) => discs)
  draw(part, BOX, looks.GRILLE, grilles)
  draw(part, DISC, looks.DRIVER, drivers)
  for (const cabinet of cabinets) makePickable(speaker, cabinet)
}

function draw(
  part: Group,
  shape: typeof BOX | typeof DISC,
  look: MeshLambertMaterial,
  poses: Matrix4[],
): void {
  // Opaque shapes go first and hide what is behind them; see-through ones stay at 0, before the
  // maps.
  if (poses.length > 0) part.add(repeated(shape, look, poses, look.opacity < 1 ? 0 : ORDER.solids))
}

function drawLines(part: Group, ends: Vector3[], look: typeof RAY, order?: number): void {
  if (ends.length > 0) part.add(lines(ends, look, order))
}

const boxesOf = (cabinets: Cabinet[]) => cabinets.map(({ box }) => box)

function drawSpeaker(part: Group, speaker: ArraySpeaker, model: LoudspeakerModel, cabinets: Cabinet[]): void {
  const isMuted = speaker.mute || isZoneMuted(P, speaker.zoneId)
  const isSelected = selection.sel.kind === 'spk' && selection.sel.id === speaker.id
  // Splits the cabinets in two: each one is in either `chosen` or `others`, so no box is drawn
  // twice.
  const isActive = ({ element: { elementIndex } }: Cabinet) =>
    isCabinetActive(speaker.id, elementIndex) || isHeld(speaker.id, elementIndex)
  const chosen = cabinets.filter(isActive)
  const others = cabinets.filter(cabinet => !isActive(cabinet))

  draw(part, BOX, looks.boxLook(model, isMuted, isSelected), boxesOf(others))
  draw(part, BOX, isMuted ? looks.SELECTED_MUTED : looks.SELECTED, boxesOf(chosen))
  // After the maps, which would hide the subwoofers under the stage.
  drawLines(
    part,
    boxesOf(cabinets).flatMap(edgesOf),
    isMuted ? looks.MUTED_OUTLINE : looks.OUTLINE,
    ORDER.overMaps,
  )
  // Chosen cabinets have the plain outline too; this one comes later and covers it.
  drawLines(part, boxesOf(chosen).flatMap(edgesOf), looks.SELECTED_OUTLINE, ORDER.selectedOutlines)
  if (isSubGroup(speaker)) for (const cabinet of chosen) part.add(ringUnder(cabinet))
  if (isSelected) drawRays(part, others, chosen)
  if (model.kind === 'array') drawRig(part, speaker)
}

function ringUnder({ element: { p }, w }: Cabinet) {
  // The minimum keeps rings of narrow cabinets visible: a width of 0.4 m gives radii of 0.22 and
  // 0.32 m, a width of 1 m gives 0.48 and 0.62 m. The turn lays the ring flat, facing up.
  const shape = new RingGeometry(Math.max(0.22, 0.48 * w), Math.max(0.32, 0.62 * w), 40).rotateX(-Math.PI / 2)
  // Lies a little above the floor's map, which is itself lifted by 0.01 m.
  const ring = placed(shape, looks.RING, sized(1, 1, 1, p[0], 0.035, p[2]))
  ring.renderOrder = ORDER.selectedRings
  return ring
}

function drawRays(part: Group, others: Cabinet[], chosen: Cabinet[]): void {
  const rays = others.map(cabinet => aimRay(cabinet, P.aud))
  const arrivals = rays.map(ray => arrival(ray, P.aud))
  const before = rays.flatMap(([from], i) => [from, arrivals[i]])
  // Compares the objects, not their coordinates: a ray whose arrival is its own end point has no
  // rest to draw.
  const behind = rays.flatMap(([, to], i) => (arrivals[i] === to ? [] : [arrivals[i], to]))
  drawLines(part, before, RAY, ORDER.rays)
  drawLines(part, behind, SPENT_RAY, ORDER.rays)
  drawLines(
    part,
    chosen.flatMap(cabinet => aimRay(cabinet, P.aud)),
    SELECTED_RAY,
    ORDER.selectedRays,
  )
}

/** What a flown array hangs by. */
function drawRig(part: Group, { x, y, z }: ArraySpeaker): void {
  // From just above the array up to the room's ceiling.
  drawLines(part, [new Vector3(x, y + 0.15, z), new Vector3(x, P.room.h, z)], RIG)
}

const UNSEEN = new MeshBasicMaterial()

function makePickable(speaker: ArraySpeaker, { element, frame, box, w, h, d }: Cabinet): void {
  const userData: PickTag = { kind: 'spk', id: speaker.id, elementIndex: element.elementIndex }
  // Belongs to no scene, so nothing would update its world matrix; `placed` has already set it.
  pickable.cabinets.push(Object.assign(placed(BOX, UNSEEN, box), { userData }))
  if (!isSubGroup(speaker)) return
  // Scaling comes after the cabinet's frame in the product, so the box grows along the cabinet's
  // own axes, also when it is turned.
  const around = frame.clone().multiply(sized(2.5 * w, 2.5 * h, 2.5 * d))
  pickable.hitBoxes.push(Object.assign(placed(BOX, UNSEEN, around), { userData }))
}

const speakers = drawnApart({
  items: () => P.spk,
  draw: drawCabinets,
  picked: ['cabinets', 'hitBoxes'],
  // Covers each way in which the selection can touch a speaker. Going from speaker 3 to 5, the
  // marks shown last hold 3 and these hold 5, so both are redrawn. Empty entries match no speaker.
  marked: () => [
    selection.sel.kind === 'spk' ? selection.sel.id : null,
    selection.selCabinet?.id,
    selection.multiSelGroupId,
    selection.held?.id,
  ],
})

/** One group for each speaker, with its id. */
export const { group } = speakers

provide({
  buildSpeakers: speakers.redrawAll,
  buildSpeaker: speakers.redrawOne,
  markSpeakers: speakers.redrawMarked,
})
