import { MOUSE, OrthographicCamera, PerspectiveCamera, TOUCH } from 'three'
import { OrbitControls } from 'three/addons/controls/OrbitControls.js'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { P } from '../project-store'
import { provide, redraw } from '../redraw'
import { viewportCanvas } from '../viewport-canvas'
import { arrayFrameParams, FIELD_OF_VIEW, heightOverVenue, overview, sideExtent } from './framing'
import { lastView } from './named-views'

const { viewport, canvas } = viewportCanvas!

/** m. An upright phone sees the largest venue from a kilometre away, and may step back from there. */
const FAR = 5000

const camera = new PerspectiveCamera(FIELD_OF_VIEW, 1, 0.1, FAR)
/** The side view is a true elevation: no perspective. In a wide venue it stands inside, so it looks behind itself too. */
const orthoCamera = new OrthographicCamera(-10, 10, 10, -10, -FAR, FAR)

/** The camera that is shown and that rays start from. */
export let activeCamera: PerspectiveCamera | OrthographicCamera = camera

const controls = new OrbitControls(camera, canvas)
controls.mouseButtons = { LEFT: MOUSE.PAN, MIDDLE: MOUSE.DOLLY, RIGHT: MOUSE.ROTATE }
controls.touches = { ONE: TOUCH.PAN, TWO: TOUCH.DOLLY_ROTATE }

const controlsOrtho = new OrbitControls(orthoCamera, canvas)
controlsOrtho.enableRotate = false
controlsOrtho.mouseButtons = { LEFT: MOUSE.PAN, MIDDLE: MOUSE.DOLLY, RIGHT: MOUSE.PAN }
controlsOrtho.touches = { ONE: TOUCH.PAN, TWO: TOUCH.DOLLY_PAN }
controlsOrtho.enabled = false

for (const control of [controls, controlsOrtho]) {
  control.enableDamping = true
  control.addEventListener('change', () => redraw.requestRender())
}

const activeControls = () => (activeCamera === camera ? controls : controlsOrtho)

/** Lets a released camera coast on; it asks for the next frame itself while it moves. */
export const moveCamera = () => activeControls().update()

/**
 * While something is dragged in the view, the camera stays where it is. Call this from a `pointerdown` listener in
 * the capture phase: the camera's own listener comes right after.
 */
export function holdCamera(held: boolean): void {
  controls.enabled = controlsOrtho.enabled = false
  if (!held) activeControls().enabled = true
}

const aspect = () => (viewport.clientWidth || 800) / (viewport.clientHeight || 600)

/** Forgets what is left of the last gesture, which would carry the camera on from its new place. */
function stopCoasting(control: OrbitControls): void {
  control.enableDamping = false
  control.update()
  control.enableDamping = true
}

function frameView(): void {
  activeCamera = lastView === 'side' ? orthoCamera : camera
  holdCamera(false)
  stopCoasting(activeControls())
  if (lastView === 'side') frameSide()
  else frameAround()
  redraw.requestRender()
}

function frameAround(): void {
  const framing = arrayFrameParams(P, MODELS)
  const { midZ } = framing
  if (lastView === 'top') {
    const height = heightOverVenue(framing, P.aud.w, aspect())
    controls.target.set(0, 0, midZ)
    // A hair toward −x: that puts +x up on the screen, and turning goes on from there like in the 3-D view.
    camera.position.set(-1e-4 * height, height, midZ)
  } else {
    const { target, position } = overview(framing, P, aspect())
    controls.target.set(...target)
    camera.position.set(...position)
  }
  controls.update()
}

function frameSide(): void {
  const framing = arrayFrameParams(P, MODELS)
  const { targetX, midY, midZ } = framing
  const { halfW, halfH } = sideExtent(framing, aspect())
  Object.assign(orthoCamera, { left: -halfW, right: halfW, top: halfH, bottom: -halfH, zoom: 1 })
  orthoCamera.updateProjectionMatrix()
  orthoCamera.position.set(targetX - 100, midY, midZ)
  controlsOrtho.target.set(targetX, midY, midZ)
  controlsOrtho.update()
}

/** For a viewport of another size. The side view is framed anew, the others keep their place. */
export function fitCameras(): void {
  camera.aspect = aspect()
  camera.updateProjectionMatrix()
  if (activeCamera === orthoCamera) frameSide()
}

provide({ frameView })
