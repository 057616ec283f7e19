/*
 * Shows the cabinet on a canvas and redraws it as the design changes. A full rebuild reads the
 * present design, hands it to the model and asks for a frame. A divider drag takes a shorter way:
 * its moves rebuild only the chambers, and its release runs the full rebuild. The orbit belongs to
 * the module, so each view opened here is given the same object.
 */
import { ACESFilmicToneMapping, PerspectiveCamera, type Vector3 } from 'three'
import { isAcousticDivider } from '../../../../core/geometry/interior/panel-record'
import { page } from '../../../shell/page'
import { frameOf } from '../frame'
import type { Orbit } from '../orbit'
import { type ModelView, rendererOn, stage } from '../stage'
import { CabinetModel, type ModelDesign } from './model'
import { shownDivider, updateDivider3DPosition } from './parts/chambers'
import { listenForPicks } from './picking'
import { presentDesign } from './present-design'
import { studio } from './studio'

const orbit: Orbit = {
  yaw: 0.4,
  pitch: -0.3,
  distance: 100,
  steepest: Math.PI / 2,
  distances: [40, 220],
  centreY: 20,
  targetY: 20,
}

/** The Designer's 3-D panel. */
export function openCabinetView(
  canvas: HTMLCanvasElement,
  isWireframe: () => boolean,
): ModelView | undefined {
  const renderer = rendererOn(canvas)
  if (!renderer) return undefined
  renderer.toneMapping = ACESFilmicToneMapping
  renderer.toneMappingExposure = 1.1
  // Without this switch the renderer ignores clipping planes that are set on a material.
  renderer.localClippingEnabled = true

  const model = new CabinetModel()
  const scene = studio().add(model)
  const camera = new PerspectiveCamera(42, 560 / 420, 0.1, 1000)
  const { requestFrame, resize } = stage(renderer, { scene, camera, orbit })

  function rebuild(): void {
    const design = presentDesign(isWireframe())
    warnOfSeveralDividers(design)
    model.rebuild(design)
    requestFrame()
  }

  // Design and divider are looked up afresh for each move, and the divider's position is updated
  // before the chambers are rebuilt. With no divider to show, nothing is redrawn or scheduled.
  function moveTo(point: Vector3): void {
    const design = presentDesign(isWireframe())
    const frame = frameOf(design.cabinet)
    const divider = shownDivider(frame, design.elements ?? [])
    if (!divider) return
    updateDivider3DPosition(frame, divider, point)
    model.rebuildChambers(design)
    page.schedDragRedraw?.()
    page.schedSimWithElements?.()
    requestFrame()
  }

  listenForPicks(canvas, camera, model, { moveTo, release: rebuild })
  rebuild()
  return { rebuild, resize }
}

/**
 * Two dividers are enough for the warning, but a cabinet with a taper is passed over whatever
 * their count.
 */
function warnOfSeveralDividers({ cabinet, elements = [] }: ModelDesign): void {
  const count = elements.filter(isAcousticDivider).length
  if (count < 2 || cabinet.taperDeg) return
  console.warn(
    `3D view: ${count} acoustic_divider ditemukan — hanya 1 divider full-span yang didukung di sini, ` +
      'tidak digambar sebagai panel supaya tidak salah/menumpuk. Lihat Designer 2D untuk semuanya.',
  )
}
