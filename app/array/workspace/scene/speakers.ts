import {
  Color,
  DoubleSide,
  Group,
  type Matrix4,
  MeshBasicMaterial,
  MeshLambertMaterial,
  RingGeometry,
  Vector3,
} from 'three'
import { type ArraySpeaker, isSubGroup, isZoneMuted } from '../../model/array-project'
import { MODELS } from '../../model/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeaker-model'
import { along } from '../../model/vectors'
import { P } from '../project-store'
import { provide } from '../redraw'
import { isCabinetActive, selection } from '../selection'
import { cabinetFront } from './cabinet-front'
import { type Cabinet, cabinetsOf } from './cabinets'
import { clearGroupResources, keep } from './disposal'
import { rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { type PickTag, pickable } from './pickable'
import { BOX, DISC, edgesOf, placed, repeated, sized } from './shapes'

const group = new Group()
scene.add(group)

// Drawn in this order over everything else.
const [RAY_ORDER, OUTLINE_ORDER, RING_ORDER, SELECTED_RAY_ORDER] = [10, 20, 21, 30]

const mark = themeColour('mark')
const OUTLINE = lineLook(mark, { opacity: 0.4 })
const MUTED_OUTLINE = lineLook(mark, { opacity: 0.15 })
const SELECTED_OUTLINE = lineLook(mark, { onTop: true, width: 1.6 })
const RAY = lineLook(themeColour('ray'), { opacity: 0.35, onTop: true })
const SELECTED_RAY = lineLook(mark, { onTop: true })
const RIG = lineLook(themeColour('rig'))

const GRILLE = keep(new MeshLambertMaterial({ color: '#14161d' }))
const DRIVER = keep(new MeshLambertMaterial({ color: '#05060a' }))
const RING = keep(
  new MeshBasicMaterial({ side: DoubleSide, transparent: true, opacity: 0.95, depthTest: false }),
)
RING.color = mark

const selectedBox = (opacity: number) =>
  keep(
    new MeshLambertMaterial({
      color: '#00e5ff',
      emissive: '#007b8c',
      emissiveIntensity: 0.9,
      transparent: opacity < 1,
      opacity,
    }),
  )
const SELECTED = selectedBox(1)
const SELECTED_MUTED = selectedBox(0.45)

const boxLooks = new Map<string, MeshLambertMaterial>()

/** See-through, so that the outlines carry the shape and the colour only tells the models apart. */
function boxLook({ color }: LoudspeakerModel, isMuted: boolean, isSelected: boolean): MeshLambertMaterial {
  const key = `${color} ${isMuted} ${isSelected}`
  let look = boxLooks.get(key)
  if (!look) {
    look = keep(new MeshLambertMaterial({ color, transparent: true, opacity: isMuted ? 0.18 : 0.42 }))
    if (isSelected) look.emissive = new Color(color).multiplyScalar(0.45)
    boxLooks.set(key, look)
  }
  return look
}

function fill(): void {
  clearGroupResources(group)
  pickable.cabinets = []
  pickable.hitBoxes = []
  const fronts: ReturnType<typeof cabinetFront>[] = []
  for (const speaker of P.spk) {
    const model = MODELS.get(speaker.model)
    if (!model) continue
    const cabinets = cabinetsOf(speaker, model)
    drawBoxes(speaker, model, cabinets)
    if (model.kind === 'array') drawRig(speaker)
    for (const cabinet of cabinets) {
      fronts.push(cabinetFront(cabinet, model))
      makePickable(speaker, cabinet)
    }
  }
  draw(
    BOX,
    GRILLE,
    fronts.map(({ grille }) => grille),
  )
  draw(
    DISC,
    DRIVER,
    fronts.flatMap(({ discs }) => discs),
  )
}

function draw(shape: typeof BOX | typeof DISC, look: MeshLambertMaterial, poses: Matrix4[]): void {
  if (poses.length > 0) group.add(repeated(shape, look, poses))
}

function drawBoxes(speaker: ArraySpeaker, model: LoudspeakerModel, cabinets: Cabinet[]): void {
  const isMuted = speaker.mute || isZoneMuted(P, speaker.zoneId)
  const isSelected = selection.sel.kind === 'spk' && selection.sel.id === speaker.id
  const isActive = ({ element }: Cabinet) => isCabinetActive(speaker.id, element.elementIndex)
  const chosen = cabinets.filter(isActive)
  const others = cabinets.filter(cabinet => !isActive(cabinet))
  draw(
    BOX,
    boxLook(model, isMuted, isSelected),
    others.map(({ box }) => box),
  )
  draw(
    BOX,
    isMuted ? SELECTED_MUTED : SELECTED,
    chosen.map(({ box }) => box),
  )
  drawOutlines(cabinets, isMuted ? MUTED_OUTLINE : OUTLINE)
  drawOutlines(chosen, SELECTED_OUTLINE, OUTLINE_ORDER)
  if (isSubGroup(speaker)) for (const cabinet of chosen) drawRing(cabinet)
  if (isSelected) {
    drawRays(others, RAY, RAY_ORDER)
    drawRays(chosen, SELECTED_RAY, SELECTED_RAY_ORDER)
  }
}

function drawOutlines(cabinets: Cabinet[], look: typeof OUTLINE, order = 0): void {
  if (cabinets.length > 0)
    group.add(
      lines(
        cabinets.flatMap(({ box }) => edgesOf(box)),
        look,
        order,
      ),
    )
}

/** On the floor under a selected cabinet of a sub group. */
function drawRing({ element: { p }, w }: Cabinet): void {
  const shape = new RingGeometry(Math.max(0.22, 0.48 * w), Math.max(0.32, 0.62 * w), 40).rotateX(-Math.PI / 2)
  const ring = placed(shape, RING, sized(1, 1, 1, p[0], 0.035, p[2]))
  ring.renderOrder = RING_ORDER
  group.add(ring)
}

/** Where the cabinets aim: as far as the last row, when they aim at the audience at all. */
function drawRays(cabinets: Cabinet[], look: typeof RAY, order: number): void {
  const ends = cabinets.flatMap(({ element: { p, b } }) => {
    const length = Math.max(10, (P.aud.z1 - p[2]) / Math.max(0.2, b.f[2]))
    return [new Vector3(...p), new Vector3(...along(p, b.f, length))]
  })
  if (ends.length > 0) group.add(lines(ends, look, order))
}

/** What a flown array hangs by. */
function drawRig({ x, y, z }: ArraySpeaker): void {
  group.add(lines([new Vector3(x, y + 0.15, z), new Vector3(x, P.room.h, z)], RIG))
}

const UNSEEN = new MeshBasicMaterial()

function makePickable(speaker: ArraySpeaker, { element, frame, box, w, h, d }: Cabinet): void {
  const tag: PickTag = { kind: 'spk', id: speaker.id, elementIndex: element.elementIndex }
  pickable.cabinets.push(Object.assign(placed(BOX, UNSEEN, box), { userData: tag }))
  if (!isSubGroup(speaker)) return
  const around = frame.clone().multiply(sized(2.5 * w, 2.5 * h, 2.5 * d))
  pickable.hitBoxes.push(Object.assign(placed(BOX, UNSEEN, around), { userData: tag }))
}

provide({ buildSpeakers: () => rebuildBeforeFrame(fill) })
