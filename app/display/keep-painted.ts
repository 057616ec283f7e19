const paintings = new Map<Element, () => void>()

const resizes = new ResizeObserver(entries => {
  for (const { target } of entries) paintings.get(target)?.()
})

function repaintAll(): void {
  for (const paint of paintings.values()) paint()
}

new MutationObserver(repaintAll).observe(document.documentElement, {
  attributeFilter: ['data-theme', 'data-font-size'],
})
// A face arrives only after its first use.
document.fonts.addEventListener('loadingdone', repaintAll)

/**
 * Paints now, and again when the canvas is shown or resized, or the theme or text size changes, until the next
 * painting takes its place. For canvases that last as long as the window, and whose size comes from their style.
 */
export function keepPainted(canvas: HTMLCanvasElement, paint: () => void): void {
  if (!paintings.has(canvas)) resizes.observe(canvas)
  paintings.set(canvas, paint)
  paint()
}
