import { page, publish } from '../../shell/page'
import { oncePerFrame } from '../../shell/timing/once-per-frame'
import { redrawAllViews } from './repaint'
import { canvasOf, VIEW_NAMES, VIEWS } from './views'

/** "all", "3d" or the one sheet that is shown. */
let currentSheet = 'all'

function setDesignerSheet(sheet: string, button?: Element | null): void {
  currentSheet = sheet
  for (const other of document.querySelectorAll('.mv-sheet-btn'))
    other.classList.toggle('active', other === button)
  document
    .getElementById('sheetDxfBtn')
    ?.setAttribute('data-with', Object.hasOwn(VIEWS, sheet) ? sheet : 'plan')

  const grid = document.getElementById('mvViewGrid')
  if (!grid) return
  grid.classList.toggle('mv-focused', sheet !== 'all')
  for (const panel of grid.querySelectorAll<HTMLElement>('.mv-panel')) {
    panel.classList.toggle('mv-panel-focus', panel.dataset.panel === sheet)
  }
  schedFit()
}

/** Gives each canvas its displayed size, at most two pixels for one. That clears it, so a repaint has to follow. */
function resizeDesignerCanvases(): void {
  const ratio = Math.min(2, devicePixelRatio || 1)
  for (const canvas of VIEW_NAMES.map(canvasOf)) {
    if (!canvas) continue
    const shown = canvas.getBoundingClientRect()
    const [width, height] = [Math.round(shown.width * ratio), Math.round(shown.height * ratio)]
    const isHidden = width === 0 || height === 0
    if (!isHidden && (canvas.width !== width || canvas.height !== height))
      Object.assign(canvas, { width, height })
  }
}

/** Sizes and repaints the panels in the next frame, when the layout has settled. */
export const schedFit = oncePerFrame(() => {
  resizeDesignerCanvases()
  redrawAllViews()
  page.resize3D?.()
})

export function observeDesignerGridResize(): void {
  const grid = document.getElementById('mvViewGrid')
  if (grid) gridWatcher.observe(grid)
}

const gridWatcher = new ResizeObserver(schedFit)

const published = publish({
  get currentSheet() {
    return currentSheet
  },
  set currentSheet(sheet) {
    setDesignerSheet(sheet, document.querySelector(`.mv-sheet-btn[data-sheet="${CSS.escape(sheet)}"]`))
  },
  setDesignerSheet,
  resizeDesignerCanvases,
  observeDesignerGridResize,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
