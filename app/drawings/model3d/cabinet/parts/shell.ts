import { BoxGeometry, type Material, type Mesh, Plane, Vector3 } from 'three'
import { keep } from '../../../../display/disposal'
import type { Frame } from '../../frame'
import { box, buildQuadPrism, insideOut, SIDES, shadowed, solid, type Triple } from '../../solids'
import { MATERIALS } from './materials'

const { wall, baffle, inner, massLayer, lining } = MATERIALS

/** cm, whatever the layer weighs. */
const LAYER = 0.3

/** The walls of the box's shape with the cavity's shading, and the mass layer around them unless the box tapers. */
export function buildShell(frame: Frame, hasMassLayer: boolean): Mesh[] {
  const { hb, wb } = frame
  if (wb !== undefined) return buildTaperedShell(frame, wb)
  if (hb !== undefined) return [...buildWedgeShell(frame, hb), ...(hasMassLayer ? wedgeLayer(frame, hb) : [])]
  return [...buildFlatShell(frame), ...(hasMassLayer ? flatLayer(frame) : [])]
}

const CAVITY = keep(insideOut(new BoxGeometry()))

const panel = (size: Triple, centre: Triple, material: Material = wall) =>
  shadowed(box(size, centre, material))

/** Baffle, back and the shading between them, for a back of these outer sizes. */
function ends({ W, H, D, T, d }: Frame, backW = W, backH = H): Mesh[] {
  const clear = (outer: number) => Math.max(1, outer - 2 * T)
  return [
    panel([W - 2 * T, H - 2 * T, T], [0, 0, d - T / 2], baffle),
    panel([clear(backW), clear(backH), T], [0, 0, -(d - T / 2)]),
    solid(CAVITY, [clear((W + backW) / 2), clear((H + backH) / 2), D - 2 * T], [0, 0, 0], inner),
  ]
}

function buildFlatShell(frame: Frame): Mesh[] {
  const { W, H, D, T, w, h } = frame
  return [
    ...ends(frame),
    ...SIDES.map(up => panel([W, T, D], [0, up * (h - T / 2), 0])),
    ...SIDES.map(right => panel([T, H - 2 * T, D], [right * (w - T / 2), 0, 0])),
  ]
}

const flatLayer = ({ W, H, D, w, h, d }: Frame): Mesh[] =>
  SIDES.flatMap(side => [
    box([W + 2 * LAYER, LAYER, D + 2 * LAYER], [0, side * (h + LAYER / 2), 0], massLayer),
    box([LAYER, H, D + 2 * LAYER], [side * (w + LAYER / 2), 0, 0], massLayer),
    box([W, H, LAYER], [0, 0, side * (d + LAYER / 2)], massLayer),
  ])

/** The slice of a wedge's side outline between two places across the width. */
export const wedgeSlice = (across: number[], h: number, hb: number, d: number, material: Material): Mesh =>
  buildQuadPrism(
    across.flatMap((x): Triple[] => [
      [x, -h, d],
      [x, h, d],
      [x, hb, -d],
      [x, -hb, -d],
    ]),
    material,
  )

/** Top and bottom of a wedge, their middle planes from the front's edge to the back's and `overhang` beyond. */
const slopes = ({ W, D, h }: Frame, hb: number, thickness: number, overhang: number, material: Material) =>
  SIDES.map(up => {
    const size: Triple = [W + 2 * overhang, thickness, Math.hypot(D, h - hb) + 2 * overhang]
    return panel(size, [0, (up * (h + hb)) / 2, 0], material).rotateX(-up * Math.atan2(h - hb, D))
  })

function buildWedgeShell(frame: Frame, hb: number): Mesh[] {
  const { W, T, w, h, d } = frame
  return [
    ...ends(frame, W, 2 * hb),
    ...slopes(frame, hb, T, 0, wall),
    ...SIDES.map(right => wedgeSlice([right * w, right * (w - T)], h, hb, d, wall)),
  ]
}

function wedgeLayer(frame: Frame, hb: number): Mesh[] {
  const { W, H, w, h, d } = frame
  return [
    box([W + 2 * LAYER, H, LAYER], [0, 0, d + LAYER / 2], massLayer),
    box([W + 2 * LAYER, Math.max(1, 2 * hb), LAYER], [0, 0, -(d + LAYER / 2)], massLayer),
    ...slopes(frame, hb, LAYER, LAYER, massLayer),
    ...SIDES.map(right =>
      wedgeSlice([right * (w + LAYER), right * w], h + LAYER, hb + LAYER, d + LAYER, massLayer),
    ),
  ]
}

function buildTaperedShell(frame: Frame, wb: number): Mesh[] {
  const { H, D, T, w, h, d } = frame
  const footprint = (y: number): Triple[] => [
    [-w, y, d],
    [w, y, d],
    [wb, y, -d],
    [-wb, y, -d],
  ]
  const side = (right: number) =>
    panel([T, H, Math.hypot(D, w - wb)], [(right * (w + wb)) / 2, 0, 0]).rotateY(
      right * Math.atan2(w - wb, D),
    )
  return [
    ...ends(frame, 2 * wb),
    ...SIDES.map(side),
    ...SIDES.map(up => buildQuadPrism([up * h, up * (h - T)].flatMap(footprint), wall)),
  ]
}

/** The planes halfway into top, bottom and sides, facing the cavity. */
export function wallPlanes({ D, T, w, h, d, hb = h, wb = w }: Frame): Plane[] {
  const through = (inward: Triple, atFront: Triple) =>
    new Plane().setFromNormalAndCoplanarPoint(new Vector3(...inward).normalize(), new Vector3(...atFront))
  return SIDES.flatMap(side => [
    through([0, -side * D, h - hb], [0, side * (h - T / 2), d]),
    through([-side * D, 0, w - wb], [side * (w - T / 2), 0, d]),
  ])
}

/** Boxes of which one face is drawn: that toward +x, −x, +y or −y. */
const [RIGHTWARD, LEFTWARD, UPWARD, DOWNWARD] = [0, 1, 2, 3].map(face => {
  const shape = keep(new BoxGeometry())
  shape.setDrawRange(6 * face, 6)
  return shape
})

/** Only the face toward the cavity is drawn, so the lining of a near wall doesn't hide the interior. */
export function buildLining({ W, H, D, T, w, h }: Frame): Mesh[] {
  const f = 0.4 * T
  const level: Triple = [W - 2 * T, f, D - 2 * T]
  const upright: Triple = [f, H - 2 * T - 2 * f, D - 2 * T]
  const [x, y] = [w - T - f / 2, h - T - f / 2]
  return [
    solid(DOWNWARD, level, [0, y, 0], lining),
    solid(UPWARD, level, [0, -y, 0], lining),
    solid(RIGHTWARD, upright, [-x, 0, 0], lining),
    solid(LEFTWARD, upright, [x, 0, 0], lining),
  ]
}
