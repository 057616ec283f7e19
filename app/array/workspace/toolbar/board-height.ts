import { publish } from '../../../shell/page'

/** What stays free below the board, and the height at which it ends to follow a low window. Pixels. */
const MARGIN = 16
const LEAST = 200

/** Lets the board of lists, viewport and inspector end at the window's lower edge. */
function syncA3dBoardHeight(): void {
  const board = document.getElementById('a3d-board')
  if (!board?.getClientRects().length) return
  const available = innerHeight - board.getBoundingClientRect().top - MARGIN
  if (available > LEAST) board.style.setProperty('height', `${available}px`, 'important')
}

const published = publish({ __a3dSyncBoardHeight: syncA3dBoardHeight })
declare module '../../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

window.addEventListener('resize', syncA3dBoardHeight, { passive: true })
// The Sub Designer opens above the board and takes of the room that both share.
const room = document.getElementById('a3d-boardScroll')
if (room) new ResizeObserver(syncA3dBoardHeight).observe(room)
