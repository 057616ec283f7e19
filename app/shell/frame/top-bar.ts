// The header folds away in the phone build and in the measurement workspace; `frame.css` animates it.

export const topBar = document.querySelector<HTMLElement>('body > .topbar')

export const isTopBarFolded = () => Boolean(topBar?.classList.contains('auto-hidden'))

export function foldTopBar(folded: boolean): void {
  topBar?.classList.toggle('auto-hidden', folded)
}

/** A height of "auto" can't be animated, so the style is told the height from which the bar folds. */
export function measureTopBar(): void {
  const isUnfolding = topBar?.getAnimations().length
  if (!topBar || isTopBarFolded() || isUnfolding) return
  // Under its former limit the bar couldn't show how tall it has become.
  topBar.classList.remove('autohide-ready')
  topBar.style.setProperty('--topbar-full-height', `${topBar.getBoundingClientRect().height}px`)
  topBar.classList.add('autohide-ready')
}
