import { neighbours } from './neighbours'
import { onContentReady } from './start-up'
import { switchView } from './views'

const isPhoneBuild = document.documentElement.classList.contains('quorsel-lite-array')

/** The 3-D cabinet and the interior designer come after the first view, so that they don't hold it up. */
onContentReady(() => {
  if (!isPhoneBuild) {
    setTimeout(() => {
      neighbours.init3D?.()
      neighbours.initDesignerEditor?.()
    }, 600)
  }
  window.addEventListener('resize', () => {
    neighbours.resize3D?.()
    neighbours.resizeDesignerCanvases?.()
    neighbours.redrawAllViews?.()
  })
})

onContentReady(() => {
  switchView('array')
  document.documentElement.classList.remove('qz-boot')
})
