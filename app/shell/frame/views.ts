import { tr } from '../i18n/tr'
import { page, publish } from '../page'
import { t } from '../page-helpers'
import { stopWaitingForFirstPicture } from '../timing/first-picture'
import { closeHeaderMenus } from './header-menus'

/** What a view does 80 ms after it is shown, when its panel has taken its size. */
const REFRESH: Record<string, () => void> = {
  designer() {
    page.init3D?.()
    page.update3D?.()
    page.redrawAllViews?.()
  },
  simulation: () => page.returnMultiwayChart?.(),
  internal: () => page.drawInternal?.(),
  drawings: () => page.redrawTechDrawing?.(),
  audio: () => page.renderMeasurementChartControls?.(),
  array() {
    page.updateArray?.()
    page.Array3D?.ensureMap()
  },
  ai: () => page.showMissedRows?.(),
  reverse: () => page.initReverseDesigner?.(),
}

/** Shows the view `name`; `button` is the view button to mark, none at start-up. */
export function switchView(name: string, button?: Element | null): void {
  closeHeaderMenus()
  t('currentViewName', tr(`view_title_${name}`))
  lay(name)
  for (const view of document.querySelectorAll('.view')) {
    view.classList.toggle('active', view.id === `view-${name}`)
  }
  for (const other of document.querySelectorAll('.nav-btn'))
    other.classList.toggle('active', other === button)

  if (name === 'array') {
    const designing = document.getElementById('a3d-modeDesign')?.getAttribute('aria-pressed') === 'true'
    page.setArrayMode?.(designing ? 'design' : 'meas')
  } else stopWaitingForFirstPicture()
  setTimeout(() => REFRESH[name]?.(), 80)
}

/** For a change that no result brings to the shown view: another project, another text size. */
export function refreshShownView(): void {
  const view = document.querySelector('.view.active')
  if (view) REFRESH[view.id.replace('view-', '')]?.()
}

new MutationObserver(refreshShownView).observe(document.documentElement, {
  attributeFilter: ['data-font-size'],
})

/** The active view's layout. It hides the rails over the user's own collapse states and leaves those alone. */
function lay(name: string): void {
  const controls = document.getElementById('arrayHeaderControls')
  if (controls) controls.hidden = name !== 'array'
  document.body.classList.toggle('array-view-active', name === 'array')
  const root = document.getElementById('appRoot')
  root?.classList.toggle('livecontrol-active', name === 'livecontrol')
  root?.classList.toggle('array-workspace-active', name === 'array')
  root?.classList.toggle('panels-hidden-active', name === 'ai' || name === 'reverse')
}

export const viewButton = (name: string) => document.querySelector(`.nav-btn[data-view="${name}"]`)

/** Opens the multi-way group editor, also when the user has folded it. */
function jumpToMultiWayEditor(): void {
  switchView('simulation', viewButton('simulation'))
  for (const id of ['mwEditorBody', 'mwEditorHeader']) {
    const element = document.getElementById(id)
    if (!element) continue
    element.hidden = false
    element.style.display = ''
  }
  setTimeout(() => {
    document.getElementById('mwGroupList')?.scrollIntoView({ behavior: 'smooth', block: 'start' })
  }, 80)
}

const published = publish({ switchView, jumpToMultiWayEditor })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
