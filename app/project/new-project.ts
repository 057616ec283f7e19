/*
 * Starts a new project by reloading the page. The dialog's choice is put in session storage, which
 * outlives the reload, and the content-ready handler of the fresh page takes it out and sets up
 * the view and mode.
 */
import { startView } from '../shell/boot/start-view'
import { tr } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { reloadAsAgreed } from '../shell/reload'
import { onContentReady } from '../shell/start-up'

/** Carries the chosen mode across the reload that a new project is. */
const MODE_KEY = 'quorsel_newProjectMode'

function showDialog(shown: boolean): void {
  const dialog = document.getElementById('newProjectModal')
  if (dialog) dialog.hidden = !shown
}

function newProject(): void {
  if (confirm(tr('confirm_new_project'))) showDialog(true)
}

const closeNewProjectModal = (): void => showDialog(false)

function startNewProject(mode: 'single' | 'multi'): void {
  try {
    sessionStorage.setItem(MODE_KEY, mode)
  } catch {
    // The new project starts with a single driver then.
  }
  reloadAsAgreed()
}

function takeMode(): string | null {
  try {
    const mode = sessionStorage.getItem(MODE_KEY)
    // Taken only once: a later reload by hand finds no mode and is an ordinary start.
    sessionStorage.removeItem(MODE_KEY)
    return mode
  } catch {
    return null
  }
}

onContentReady(() => {
  const mode = takeMode()
  if (mode) {
    startView.name = 'designer'
    page.Array3D?.expectCabinet()
  }
  // An ordinary load, with null, ends here too, as does 'single', which needs no switching.
  if (mode !== 'multi') return
  page.tickMultiWay?.(true)
  page.toggleMultiWayMode?.()
})

const published = publish({ newProject, closeNewProjectModal, startNewProject })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
