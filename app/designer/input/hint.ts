let hintTimer: ReturnType<typeof setTimeout> | undefined

/** Shows one line in the toolbar for 3 s. */
export function showDesignerHint(message: string): void {
  const hint = document.getElementById('designerHint')
  if (!hint) return
  hint.textContent = message
  hint.style.opacity = '1'
  clearTimeout(hintTimer)
  hintTimer = setTimeout(() => hint.style.setProperty('opacity', '0'), 3000)
}
