import { Group, LineBasicMaterial, type Mesh, MeshPhongMaterial, Vector3 } from 'three'
import { ofMaterial } from '../../../../contract/shell-materials'
import { keep } from '../../../display/disposal'
import type { DrawnCabinet } from '../../drawn-cabinet'
import { type Frame, frameOf } from '../frame'
import { box, outliner, SIDES, shadowed, type Triple } from '../solids'

const EX_MAT_COLORS = {
  mdf: { surface: 0xc9a876, edge: 0x9c7a4a },
  birch: { surface: 0xe0c07a, edge: 0xb89a48 },
  hdf: { surface: 0x9a7050, edge: 0x6e4a30 },
  particle: { surface: 0xbfae94, edge: 0x93805e },
  solid: { surface: 0xd9a860, edge: 0xac7a38 },
}

/** `bias` sets a face back behind its outline, and behind a face of less bias in the same plane. */
const wood = (bias: number, shininess = 18, color = 0) =>
  keep(
    new MeshPhongMaterial({
      color,
      shininess,
      specular: 0x222222,
      polygonOffset: true,
      polygonOffsetFactor: bias,
      polygonOffsetUnits: bias,
    }),
  )

const PANEL = wood(1)
const EDGE = wood(2)
const BRACE = wood(1, 30, 0x9a7030)
const GROOVE = wood(3, 18, 0x18130c)

const outlineOf = outliner(keep(new LineBasicMaterial({ color: 0x1a1712 })), 20)

/** `geometry` is the shape whose edges are drawn. */
export const addOutline = (mesh: Mesh, geometry = mesh.geometry): Mesh => mesh.add(outlineOf({ geometry }))

const piece = (size: Triple, material: MeshPhongMaterial, centre: Triple = [0, 0, 0]): Mesh =>
  addOutline(shadowed(box(size, centre, material)))

/** A dado is left along the outer face at both ends, and marked dark where no panel fills it. */
function side({ H, D, T, h }: Frame, joint: string, right: number): Mesh[] {
  if (joint !== 'dado') return [piece([T, H, D], PANEL)]
  return [
    piece([T, Math.max(1, H - 2 * T), D], PANEL),
    ...SIDES.flatMap(up => [
      piece([(2 * T) / 3, T, D], EDGE, [(-right * T) / 6, up * (h - T / 2), 0]),
      box([0.25, 0.92 * T, 0.97 * D], [right * (T / 2 - 0.15), up * (h - T / 2), 0], GROOVE),
    ]),
  ]
}

/** Baffle or back. A rabbet leaves a lip on the inner half of the thickness. */
function end({ W, H, T }: Frame, joint: string, front: number): Mesh[] {
  if (joint !== 'rabbet') return [piece([W - 2 * T, H - 2 * T, T], front > 0 ? EDGE : PANEL)]
  return [
    piece([W - 2 * T, H - 2 * T, T / 2], EDGE, [0, 0, (-front * T) / 4]),
    piece([Math.max(1, W - 3 * T), Math.max(1, H - 3 * T), T / 2], PANEL, [0, 0, (front * T) / 4]),
  ]
}

/** The panels in centimetres, each named by its label. `explode` runs from 0, the assembled box, to 1. */
export function buildAssembly(cabinet: DrawnCabinet, explode: number): Group[] {
  const frame = frameOf(cabinet)
  const { W, H, D, T, w, h, d } = frame
  const colors = ofMaterial(EX_MAT_COLORS, cabinet.material)
  PANEL.color.set(colors.surface)
  EDGE.color.set(colors.edge)

  /** `seat` is how far from the centre the assembled part lies in its direction. */
  function part(name: string, direction: Triple, seat: number, pieces: Mesh[]): Group {
    const group = Object.assign(new Group(), { name }).add(...pieces)
    return group.translateOnAxis(
      new Vector3(...direction).normalize(),
      seat + explode * 0.85 * Math.max(W, H, D),
    )
  }
  const brace = () => piece([Math.max(1, W - 2 * T - 2), 0.75 * T, Math.max(1, D - 2 * T - 2)], BRACE)
  return [
    part('TOP', [0, 1, 0], h - T / 2, [piece([W, T, D], PANEL)]),
    part('BOTTOM', [0, -1, 0], h - T / 2, [piece([W, T, D], PANEL)]),
    part('R SIDE', [1, 0, 0], w - T / 2, side(frame, cabinet.joint, 1)),
    part('L SIDE', [-1, 0, 0], w - T / 2, side(frame, cabinet.joint, -1)),
    part('FRONT (BAFFLE)', [0, 0, 1], d - T / 2, end(frame, cabinet.joint, 1)),
    part('BACK', [0, 0, -1], d - T / 2, end(frame, cabinet.joint, -1)),
    ...(cabinet.bracing === 'none' ? [] : [part('H-BRACE', [0, 0.6, -0.5], 0, [brace()])]),
  ]
}
