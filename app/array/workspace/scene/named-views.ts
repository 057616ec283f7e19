import { provide, redraw } from '../redraw'

export type ViewName = '3d' | 'top' | 'side'

/** The view that was chosen last, also before there is anything to see. */
export let lastView: ViewName = '3d'

const buttons = document.querySelectorAll<HTMLElement>('#a3d-viewToggle > [data-v]')

function setView(view: ViewName): void {
  lastView = view
  for (const button of buttons) button.setAttribute('aria-pressed', String(button.dataset.v === view))
  redraw.frameView()
}

/** Undoes all panning, zooming and turning. */
export const centerView = () => setView(lastView)

provide({ setView })

for (const button of buttons) button.addEventListener('click', () => setView(button.dataset.v as ViewName))
document.getElementById('a3d-centerViewBtn')?.addEventListener('click', centerView)
