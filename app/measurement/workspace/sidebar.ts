/*
 * Shows or hides the measurement sidebar and keeps its button in step.
 */
import { show } from '../../shell/page-helpers'
import { isShown, setPressed } from '../form'

export function measToggleSidebar(): void {
  // Read before the switch: a sidebar that is shown now will be hidden afterwards.
  const hidden = isShown('meas-sidebar')
  show('meas-sidebar', !hidden)
  document.getElementById('meas-layout')?.classList.toggle('meas-sidebar-hidden', hidden)
  setPressed('measToggleSidebarBtn', hidden)
  const button = document.getElementById('measToggleSidebarBtn')
  if (button) {
    button.textContent = hidden ? '◀' : '▶'
    button.title = `${hidden ? 'Tampilkan' : 'Sembunyikan'} pengaturan live`
  }
}
