import { publish } from '../../../shell/page'
import { syncA3dBoardHeight } from './board-height'

/** The Array view has one mode, design, as long as no measurement workspace stands beside it. */
function setArrayMode(mode: 'design' | 'meas'): void {
  if (mode === 'design') requestAnimationFrame(syncA3dBoardHeight)
}

document.getElementById('a3d-modeMeas')?.setAttribute('disabled', '')

const published = publish({ setArrayMode })
type Published = typeof published
declare module '../../../shell/page' {
  interface Page extends Published {}
}
