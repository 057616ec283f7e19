import { cssVar } from './css-var'
import { page, publish } from './page'
import { readStored, store } from './storage/local-storage'
import { oncePerFrame } from './timing/once-per-frame'

const icon = (shapes: string) => `<svg class="icon" viewBox="0 0 24 24" aria-hidden="true">${shapes}</svg>`
const ICON_MOON = icon('<path d="M20.5 14.2A8.6 8.6 0 0 1 9.8 3.5a8.6 8.6 0 1 0 10.7 10.7z"/>')
const ICON_SUN = icon(
  '<circle cx="12" cy="12" r="4.2"/>' +
    '<path d="M12 2v2.4M12 19.6V22M2 12h2.4M19.6 12H22M4.9 4.9l1.7 1.7M17.4 17.4l1.7 1.7M4.9 19.1l1.7-1.7M17.4 6.6l1.7-1.7"/>',
)

const root = document.documentElement
export const isLight = () => root.dataset.theme === 'light'

function toggleTheme(): void {
  if (isLight()) delete root.dataset.theme
  else root.dataset.theme = 'light'
  store('quorsel_theme', isLight() ? 'light' : 'dark')
  applyThemeButtonLabel()
  updateAllChartGridColors()
}

/** A canvas keeps the colours and text sizes that it was drawn with, so its owner has to hear of a change. */
export function onLookChange(redraw: () => void): void {
  new MutationObserver(redraw).observe(root, { attributeFilter: ['data-theme', 'data-font-size'] })
}

export function applyThemeButtonLabel(): void {
  const button = document.getElementById('themeToggleBtn')
  if (button) button.innerHTML = isLight() ? ICON_SUN : ICON_MOON
}

/** Colour of a chart's grid lines. Read it whenever a chart is built. */
export const chartGridColor = () => (isLight() ? 'rgba(10,14,22,0.14)' : 'rgba(255,255,255,0.12)')

export const chartLabelColor = () => cssVar('--t2')

/** Recolours the grids and labels of the charts that exist, without waiting for their next data. */
function updateAllChartGridColors(): void {
  const [color, labelColor] = [chartGridColor(), chartLabelColor()]
  const { charts = {}, mwChart, mwDirectionalChart, mwDirChart } = page
  for (const chart of [...Object.values(charts), mwChart, mwDirectionalChart, mwDirChart]) {
    if (!chart) continue
    const { scales = {}, plugins } = chart.options
    for (const axis of Object.values(scales)) {
      if (axis?.grid) axis.grid.color = color
      if (axis?.ticks) axis.ticks.color = labelColor
      if (axis?.title) axis.title.color = labelColor
    }
    if (plugins?.legend?.labels) plugins.legend.labels.color = labelColor
    chart.update('none')
  }
}

/** A sheet asks once for each of its texts, and asking the style sheet is slow. */
let lastRead: { size: string | null; style: string | null; scale: number } | undefined

/** The user's text-size factor. Whatever writes on a canvas multiplies its size in px by it when it draws. */
export function fontScale(): number {
  const [size, style] = [root.getAttribute('data-font-size'), root.getAttribute('style')]
  if (lastRead?.size === size && lastRead.style === style) return lastRead.scale
  const scale = Number.parseFloat(getComputedStyle(root).getPropertyValue('--font-scale'))
  if (!(scale > 0 && Number.isFinite(scale))) return 1
  lastRead = { size, style, scale }
  return scale
}

/** @param size "sm", "md" or "lg" */
function setAppFontSize(size: string): void {
  if (size === 'md') delete root.dataset.fontSize
  else root.dataset.fontSize = size
  store('quorsel_font_size', size)
  for (const button of document.querySelectorAll<HTMLElement>('#settingsFontSizeGroup [data-font-size]')) {
    button.classList.toggle('btn-accent', button.dataset.fontSize === size)
  }
}

export function applyFontSizeOnLoad(): void {
  setAppFontSize(readStored('quorsel_font_size') ?? 'md')
}

/** Writes the text size anew, though it stays: whoever draws in 2-D watches for that. Charts don't. */
function redrawAll(): void {
  const { fontSize } = root.dataset
  root.dataset.fontSize = ''
  if (fontSize) root.dataset.fontSize = fontSize
  else delete root.dataset.fontSize
  updateAllChartGridColors()
}

// A display driver that starts anew, as after some sleeps, leaves every canvas empty. Each one tells, without bubbling.
document.addEventListener('contextrestored', oncePerFrame(redrawAll), true)

const published = publish({
  ICON_MOON,
  ICON_SUN,
  toggleTheme,
  applyThemeButtonLabel,
  chartGridColor,
  updateAllChartGridColors,
  fontScale,
  setAppFontSize,
  applyFontSizeOnLoad,
})
declare module './page' {
  interface Page extends MembersOf<typeof published> {}
}
