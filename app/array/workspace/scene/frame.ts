import { AmbientLight, DirectionalLight, Scene, WebGLRenderer } from 'three'
import { coarsePointer } from '../../../display/coarse-pointer'
import { drawUnseen } from '../../../display/first-frame'
import { framesOnRequest } from '../../../display/frames-on-request'
import { painted } from '../../../shell/timing/wait'
import { provide } from '../redraw'
import { viewportCanvas } from '../viewport-canvas'
import { activeCamera, fitCameras, moveCamera } from './cameras'
import { themeColour } from './inks'

const { viewport, canvas, context } = viewportCanvas!

export const scene = new Scene()
scene.background = themeColour('background')
// A matt surface sends back 1/π of the light that falls on it.
const sun = new DirectionalLight('#fff', 0.6 * Math.PI)
sun.position.set(20, 40, 10)
scene.add(new AmbientLight('#fff', 0.75 * Math.PI), sun)

const renderer = new WebGLRenderer({ canvas, context, antialias: !coarsePointer })

/** Rebuilds that wait for the next frame: however many edits come before it, each costs one. */
const stale = new Set<() => void>()

/** Runs a rebuild once, right before the next frame. */
export function rebuildBeforeFrame(rebuild: () => void): void {
  stale.add(rebuild)
  requestRender()
}

/** For rays that meet the scene between two frames. */
export function bringUpToDate(): void {
  for (const rebuild of stale) {
    stale.delete(rebuild)
    rebuild()
  }
}

let hasSize = false

const requestRender = framesOnRequest(
  canvas,
  () => hasSize && document.body.classList.contains('array-view-active'),
  () => {
    moveCamera()
    draw()
  },
)

function draw(): void {
  bringUpToDate()
  renderer.render(scene, activeCamera)
}

function resize(): void {
  const { clientWidth, clientHeight } = viewport
  if (!clientWidth || !clientHeight) return
  renderer.setPixelRatio(Math.min(coarsePointer ? 1 : 2, devicePixelRatio || 1))
  renderer.setSize(clientWidth, clientHeight)
  hasSize = true
  fitCameras()
  // A new size empties the canvas: drawn in the next frame only, it would flicker.
  draw()
}

provide({ requestRender })

/**
 * Shows the venue. A driver finishes a shader when it first draws, and a visible frame would hold the page up for that
 * long. So the first one is drawn unseen, while the page goes on and the maps are computed.
 */
export async function showVenue(): Promise<void> {
  bringUpToDate()
  await drawUnseen(renderer, scene, activeCamera)
  canvas.hidden = false
  // Its first call, with the viewport's present size, draws the first visible frame.
  new ResizeObserver(resize).observe(viewport)
  await painted()
}
