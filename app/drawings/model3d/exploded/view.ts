/*
 * Draws the cabinet's panels apart from each other, each with its name beside it. One group stays
 * in the scene for the life of the view; a rebuild empties it, scales it to the present cabinet,
 * fills it with newly built parts and asks for a frame. The label and outline helpers are
 * published to the page once the first rebuild is done, and not at all if the canvas yields no
 * renderer.
 */
import { AmbientLight, Color, Group, PerspectiveCamera, Scene } from 'three'
import { storedNumber } from '../../../../core/numbers'
import { clearGroupResources } from '../../../display/disposal'
import { publish } from '../../../shell/page'
import { g } from '../../../shell/page-helpers'
import { drawnCabinet } from '../../drawn-cabinet'
import { floorGrid } from '../floor-grid'
import { frameOf, scaleToSpan } from '../frame'
import { keyLight, lightFrom } from '../lights'
import type { Orbit } from '../orbit'
import { type ModelView, rendererOn, stage } from '../stage'
import { addOutline, buildAssembly } from './assembly'
import { makeLabelSprite } from './label-sprite'

const orbit: Orbit = {
  yaw: 0.55,
  pitch: -0.32,
  distance: 130,
  steepest: Math.PI / 2 - 0.05,
  distances: [50, 400],
  centreY: 15,
  // Any higher, and the bottom panel starts outside the picture.
  targetY: 0,
}

/** Drafting paper. */
function room(): Scene {
  const scene = new Scene()
  scene.background = new Color(0xf4f1e8)
  return scene.add(
    new AmbientLight(0xffffff, 1),
    keyLight([80, 130, 70], 1, 60),
    lightFrom([-70, 40, -50], 0xccccdd, 0.5),
    floorGrid(-40, 0xd8d2c0, 0xe8e4d8),
  )
}

/** The Internal tab's panels, pulled apart. */
export function openExplodedView(canvas: HTMLCanvasElement): ModelView | undefined {
  const renderer = rendererOn(canvas)
  if (!renderer) return undefined
  const assembly = new Group()
  const camera = new PerspectiveCamera(35, 640 / 480, 0.1, 2000)
  const { requestFrame, resize } = stage(renderer, { scene: room().add(assembly), camera, orbit })

  function rebuild(): void {
    const cabinet = drawnCabinet()
    const scale = scaleToSpan(frameOf(cabinet), 34)
    clearGroupResources(assembly)
    assembly.scale.setScalar(scale)
    // A stored 55 becomes 0.55, which moves the panels of a cabinet 60 cm high, its largest size,
    // 0.55 · 0.85 · 60 = 28.05 cm outward.
    for (const part of buildAssembly(cabinet, storedNumber(g('explodeAmount'), 55) / 100)) {
      // The 5 is in the cabinet's centimetres and shrinks or grows with the group, unlike the
      // label's size: at a scale of 0.5 its width of 16 becomes 32 here, and 16 again in the
      // scene.
      const label = makeLabelSprite(part.name, '#2a2a2a').translateY(5)
      // As legible on a large cabinet as on a small one.
      label.scale.divideScalar(scale)
      assembly.add(part.add(label))
    }
    requestFrame()
  }

  rebuild()
  // `animateExploded3D` only asks for a frame; a changed cabinet or slider needs `rebuild`.
  publish<Published>({ makeLabelSprite, addOutline, animateExploded3D: requestFrame })
  return { rebuild, resize }
}

/** These need the 3-D library, so they come with the view. */
interface Published {
  makeLabelSprite: typeof makeLabelSprite
  addOutline: typeof addOutline
  animateExploded3D(): void
}
/**
 * This merges the names into the page's type only: the values are there once a view has opened.
 */
declare module '../../../shell/page' {
  interface Page extends Published {}
}
