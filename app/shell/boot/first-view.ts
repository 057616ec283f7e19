import { switchView } from '../frame/views'
import { page } from '../page'
import { onContentReady } from '../start-up'
import { isPhoneBuild, startPhoneBuild } from './phone-build'
import { startView } from './start-view'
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

/** Only when the first view stands the boot mark goes, so that nothing else is ever seen. */
onContentReady(() => {
  switchView(startView.name)
  document.documentElement.classList.remove('qz-boot')
  if (isPhoneBuild) startPhoneBuild()
  else askVersion()
})
