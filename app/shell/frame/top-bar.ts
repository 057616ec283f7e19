// The header folds away in the phone build and in the measurement workspace; `frame.css` animates it.

export const topBar = document.querySelector<HTMLElement>('body > .topbar')

export const isTopBarFolded = () => Boolean(topBar?.classList.contains('auto-hidden'))

export function foldTopBar(folded: boolean): void {
  topBar?.classList.toggle('auto-hidden', folded)
}

/** A height of "auto" can't be animated, so the style is told the height from which the bar folds. */
export function measureTopBar(): void {
  if (!topBar || isTopBarFolded()) return
  const borders = topBar.offsetHeight - topBar.clientHeight
  const height = Math.max(topBar.scrollHeight + borders, topBar.getBoundingClientRect().height)
  topBar.style.setProperty('--topbar-full-height', `${height}px`)
  topBar.classList.add('autohide-ready')
}
