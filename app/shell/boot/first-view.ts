import { switchView } from '../frame/views'
import { page } from '../page'
import { onContentReady } from '../start-up'
import { isPhoneBuild, startPhoneBuild } from './phone-build'
import { askVersion } from './version-label'

/** The 3-D cabinet and the interior designer come after the first view, so that they don't hold it up. */
onContentReady(() => {
  if (!isPhoneBuild) {
    setTimeout(() => {
      page.init3D?.()
      page.initDesignerEditor?.()
    }, 600)
  }
  window.addEventListener('resize', () => {
    page.resize3D?.()
    page.resizeDesignerCanvases?.()
    page.redrawAllViews?.()
  })
})

/** Start-up ends on the Array view. Only then the boot mark goes, so that nothing else is ever seen. */
onContentReady(() => {
  switchView('array')
  document.documentElement.classList.remove('qz-boot')
  if (isPhoneBuild) startPhoneBuild()
  else askVersion()
})
