import { page, publish } from '../page'
import { onContentReady } from '../start-up'

export type Side = 'left' | 'right'

const SIDES: Side[] = ['left', 'right']
const BUTTONS = { left: 'toggleLeftPanelBtn', right: 'toggleRightPanelBtn' }

/** The arrow points where the panel will go. */
export const arrowOf = (side: Side, hidden: boolean) => ((side === 'left') === hidden ? '▶' : '◀')

const frame = () => document.getElementById('appRoot')
const isCollapsed = (side: Side) => frame()?.classList.contains(`${side}-hidden`) ?? false

function collapse(side: Side, hidden: boolean): void {
  frame()?.classList.toggle(`${side}-hidden`, hidden)
  const button = document.getElementById(BUTTONS[side])
  if (button) button.textContent = arrowOf(side, hidden)
}

/** Collapses or restores a rail. */
function togglePanel(side: Side): void {
  if (!frame()) return
  const hidden = !isCollapsed(side)
  collapse(side, hidden)
  // In a narrow window a rail lies over the workspace, and a second one would lie over the first.
  if (!hidden && narrow.matches) collapse(side === 'left' ? 'right' : 'left', true)
  setTimeout(() => {
    page.redrawAllViews?.()
    page.resize3D?.()
    page.resizeExploded3D?.()
  }, 80)
}

const narrow = matchMedia('(max-width: 700px)')
const collapsedWhenWide = { left: false, right: false }

/** A window that becomes narrow shows its workspace, not the rails over it; made wide again it has them back. */
function fitRailsToWindow(): void {
  for (const side of SIDES) {
    if (narrow.matches) collapsedWhenWide[side] = isCollapsed(side)
    collapse(side, narrow.matches || collapsedWhenWide[side])
  }
}

onContentReady(() => {
  if (narrow.matches) fitRailsToWindow()
  narrow.addEventListener('change', fitRailsToWindow)
})

const published = publish({ togglePanel })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
