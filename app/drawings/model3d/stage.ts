import { PCFShadowMap, type PerspectiveCamera, type Scene, WebGLRenderer } from 'three'
import { coarsePointer } from '../../display/coarse-pointer'
import { drawUnseen } from '../../display/first-frame'
import { framesOnRequest } from '../../display/frames-on-request'
import { isLaidOut } from '../../display/surface'
import { webglOn } from '../../display/webgl'
import { eyeOf, type Orbit } from './orbit'
import { steer } from './orbit-input'

/** Null on a machine without a 3-D renderer. Asked here, because the library would complain and throw. */
export function rendererOn(canvas: HTMLCanvasElement): WebGLRenderer | null {
  const attributes: WebGLContextAttributes = { antialias: !coarsePointer, stencil: true }
  const context = webglOn(canvas, attributes)
  if (!context) return null
  const renderer = new WebGLRenderer({ canvas, context, ...attributes })
  renderer.shadowMap.enabled = true
  renderer.shadowMap.type = PCFShadowMap
  return renderer
}

interface Staging {
  scene: Scene
  camera: PerspectiveCamera
  orbit: Orbit
}

/** A 3-D view of the cabinet once it is open. */
export interface ModelView {
  rebuild(): void
  resize(): void
}

/** Shows a scene from an orbit that the user steers, as large as the style makes the canvas. */
export function stage(renderer: WebGLRenderer, { scene, camera, orbit }: Staging) {
  const canvas = renderer.domElement
  let fitted = ''

  function placeCamera(): void {
    camera.position.copy(eyeOf(orbit))
    camera.lookAt(0, orbit.targetY, 0)
    camera.updateMatrixWorld()
  }

  let isWarm = false
  let isWarming = false

  /** Left until the canvas is first shown: most sessions begin in another view. */
  async function warmUp(): Promise<void> {
    isWarm = isWarming = true
    canvas.style.opacity = '0'
    await drawUnseen(renderer, scene, camera)
    canvas.style.opacity = ''
    isWarming = false
    requestFrame()
  }

  function draw(): void {
    if (isWarming || renderer.getContext().isContextLost()) return
    if (isWarm) renderer.render(scene, camera)
    else warmUp()
  }
  canvas.addEventListener('webglcontextlost', () => {
    isWarm = false
  })
  const requestFrame = framesOnRequest(canvas, () => isLaidOut(canvas), draw)

  function resize(): void {
    if (!isLaidOut(canvas)) return
    const { clientWidth: width, clientHeight: height } = canvas
    const ratio = Math.min(coarsePointer ? 1 : 2, devicePixelRatio || 1)
    // Setting a size empties the canvas, even the size that it has.
    if (fitted !== `${width} ${height} ${ratio}`) renderer.setDrawingBufferSize(width, height, ratio)
    fitted = `${width} ${height} ${ratio}`
    camera.aspect = width / height
    camera.updateProjectionMatrix()
    requestFrame()
  }

  placeCamera()
  steer(canvas, orbit, () => {
    placeCamera()
    requestFrame()
  })
  // It also reports that a hidden canvas is shown.
  new ResizeObserver(resize).observe(canvas)
  return { requestFrame, resize }
}
