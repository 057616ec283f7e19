import {
  DoubleSide,
  LineBasicMaterial,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  NoBlending,
  NormalBlending,
  NotEqualStencilFunc,
  Plane,
  ReplaceStencilOp,
} from 'three'
import { ofMaterial } from '../../../../../contract/shell-materials'
import { keep } from '../../../../display/disposal'

const MAT_COLORS_3D = {
  mdf: { surface: 0x5a4830, edge: 0x4a3820, inner: 0x2a1e10 },
  birch: { surface: 0x7a6530, edge: 0x6a5520, inner: 0x3a2e10 },
  hdf: { surface: 0x3a2820, edge: 0x2a1810, inner: 0x180e08 },
  particle: { surface: 0x6a5848, edge: 0x5a4838, inner: 0x302820 },
  solid: { surface: 0x8a6035, edge: 0x7a5025, inner: 0x4a3015 },
}

/** Planes that cut nothing off. */
const FAR_PLANES = [0, 1, 2, 3].map(() => new Plane(undefined, 1e6))

/**
 * A lit surface's shader is dear to compile, and the library makes one for each combination of side, blending and
 * number of clipping planes. With these defaults two serve the whole cabinet: one-sided and two-sided.
 */
const surface = (
  color: number,
  roughness: number,
  metalness: number,
  more?: MeshStandardMaterialParameters,
) => {
  const alike = { blending: NoBlending, clippingPlanes: FAR_PLANES, forceSinglePass: true }
  return keep(new MeshStandardMaterial({ color, roughness, metalness, ...alike, ...more }))
}

const seeThrough = (opacity: number) => ({ transparent: true, blending: NormalBlending, opacity })
const bothSides = { side: DoubleSide }
/** For what lies around other translucent things, and must hide none of them. */
const veil = (opacity: number) => ({ ...seeThrough(opacity), ...bothSides, depthWrite: false })
/** Of two faces in one plane, the one with the lower bias is seen. */
const depthBias = (bias: number) => ({
  polygonOffset: true,
  polygonOffsetFactor: bias,
  polygonOffsetUnits: bias,
})

const stencil = { stencilWrite: true, stencilRef: 1 }
/** Unpainted wherever an opening has marked the stencil. Also for what would stick out through a cone. */
const cutOut = { ...stencil, stencilFunc: NotEqualStencilFunc }

/** Top, bottom and sides in scene units. */
export const WALL_PLANES = [new Plane(), new Plane(), new Plane(), new Plane()]
/** For parts that are sized by the front, and would pass through the walls of a box that narrows. */
const withinWalls = { clippingPlanes: WALL_PLANES }

/** They outlast a rebuild: the last material of a kind would take its compiled shader with it. */
export const MATERIALS = {
  wall: surface(0, 0.78, 0, { ...seeThrough(0.72), ...bothSides, ...depthBias(1) }),
  baffle: surface(0, 0.7, 0, { ...depthBias(1), ...cutOut }),
  bore: surface(0, 0.7, 0),
  inner: surface(0, 0.95, 0, { ...depthBias(-1), ...withinWalls }),
  massLayer: surface(0x5a4330, 0.95, 0, { ...veil(0.4), ...cutOut }),
  lining: surface(0xd8d2c0, 1, 0, {
    ...seeThrough(0.75),
    ...withinWalls,
    emissive: 0x16140e,
    emissiveIntensity: 0.15,
  }),
  divider: surface(0xc8a030, 0.4, 0.3, { ...veil(0.55), ...depthBias(-2) }),
  brace: surface(0x2a1e10, 0.85, 0, { ...seeThrough(0.9), ...withinWalls, ...cutOut }),
  diagonal: surface(0x2a1e10, 0.85, 0, { ...seeThrough(0.7), ...withinWalls, ...cutOut }),
  braceHole: surface(0x0a0d14, 0.9, 0),
  port: surface(0x1a0a30, 0.35, 0.1, { ...seeThrough(0.85), ...bothSides }),
  basket: surface(0x111122, 0.55, 0.2, bothSides),
  cone: surface(0x2a2a2a, 0.75, 0, bothSides),
  surround: surface(0x1a1a1a, 0.8, 0),
  magnet: surface(0x1a1a1a, 0.45, 0.75),
  voiceCoil: surface(0xcc6600, 0.3, 0.85),
  flare: surface(0x3a2818, 0.55, 0.1, bothSides),
  duct: surface(0x00b8a0, 0.6, 0.1, { ...seeThrough(0.55), ...cutOut }),
  opening: keep(
    new MeshBasicMaterial({
      ...stencil,
      stencilZPass: ReplaceStencilOp,
      colorWrite: false,
      depthWrite: false,
    }),
  ),
  /** Never drawn, but rays meet it. */
  unseen: keep(new MeshBasicMaterial({ visible: false, ...bothSides })),
  ductEdges: keep(new LineBasicMaterial({ color: 0x00b8a0, ...cutOut })),
  wireframe: keep(new LineBasicMaterial({ color: 0x00d4ff, toneMapped: false })),
}

/** Gives the shell the colours of its wood. */
export function stain(material: string): void {
  const colors = ofMaterial(MAT_COLORS_3D, material)
  MATERIALS.wall.color.set(colors.surface)
  MATERIALS.baffle.color.set(colors.edge)
  MATERIALS.bore.color.set(colors.surface)
  MATERIALS.inner.color.set(colors.inner)
}
