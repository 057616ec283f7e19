// The two 3-D views of the cabinet. Their names are on the page at once; the library comes with the first call.
import './model3d.css'
import { facesLoaded } from '../../display/text/faces'
import { messageOf } from '../../shell/message-of'
import { publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import { codeForLater, fetchedCode } from '../../shell/server/fetched-code'
import { afterFirstPicture } from '../../shell/timing/first-picture'
import type { ModelView } from './stage'

/** A view that is opened once. It shows the design of that moment, so no call made while it was on its way is missed. */
function lazyView(canvasId: string, open: (canvas: HTMLCanvasElement) => Promise<ModelView | undefined>) {
  let isAskedFor = false
  const lazy = {
    /** Absent for good on a machine without a 3-D renderer. */
    view: undefined as ModelView | undefined,
    async open(): Promise<void> {
      const canvas = document.getElementById(canvasId)
      if (isAskedFor || !(canvas instanceof HTMLCanvasElement)) return
      isAskedFor = true
      try {
        lazy.view = await open(canvas)
      } catch (error) {
        console.warn('[3D view]', error)
        isAskedFor = false
        toast(`✗ 3D: ${messageOf(error)}`)
      }
    },
  }
  return lazy
}

let wireframeMode3d = false

const cabinet = lazyView('canvas3d', async canvas => {
  const { openCabinetView } = await fetchedCode(import('./cabinet/view'), cabinet.open)
  return openCabinetView(canvas, () => wireframeMode3d)
})

const explodedView = codeForLater(() => import('./exploded/view'))
const exploded = lazyView('explodedCanvas', async canvas => {
  const [{ openExplodedView }] = await Promise.all([explodedView(exploded.open), facesLoaded()])
  return openExplodedView(canvas)
})

const update3D = (): void => cabinet.view?.rebuild()
const resize3D = (): void => cabinet.view?.resize()

function init3D(): void {
  afterFirstPicture(cabinet.open)
  resize3D()
}

function toggleWireframe3d(button?: HTMLElement): void {
  wireframeMode3d = !wireframeMode3d
  if (button) {
    button.textContent = wireframeMode3d ? '◻ Wireframe' : '◼ Shaded'
    button.classList.toggle('active', wireframeMode3d)
  }
  update3D()
}

export const initExploded3D = (): void => void exploded.open()
export const updateExploded3D = (): void => exploded.view?.rebuild()
export const resizeExploded3D = (): void => exploded.view?.resize()

const published = publish({
  init3D,
  update3D,
  resize3D,
  toggleWireframe3d,
  initExploded3D,
  updateExploded3D,
  resizeExploded3D,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
