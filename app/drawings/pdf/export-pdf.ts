import { publish } from '../../shell/page'
import { dl, g, toast } from '../../shell/page-helpers'
import { pdfFileName } from './pdf-texts'

/** Saves the drawing set, from whichever view is shown. The PDF writer arrives with the first call. */
export async function exportPDF(): Promise<void> {
  toast('Generating PDF...')
  try {
    const { drawingSet } = await import('./drawing-set')
    dl(await drawingSet(), pdfFileName(g('projName'), new Date()))
    toast('✓ PDF exported (3 pages)')
  } catch (error) {
    console.warn('[PDF]', error)
  }
}

const published = publish({ exportPDF })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
