import { emptySize } from '../../design/box-dims'
import { designFailure } from '../../multiway/simulation'
import { isEnglish } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { publish } from '../../shell/page'
import { dl, g, toast } from '../../shell/page-helpers'
import { codeForLater } from '../../shell/server/fetched-code'
import { wait } from '../../shell/timing/wait'
import { pdfFileName } from './pdf-texts'

/** The PDF writer arrives with the first call. */
const writer = codeForLater(() => import('./drawing-set'))

/** Saves the drawing set, from whichever view is shown. */
async function exportPDF(): Promise<void> {
  const missing = emptySize()
  if (missing) return toast(`✗ PDF: ${missing}`)
  toast('Generating PDF...')
  try {
    // The notice is painted before the first picture keeps the page busy.
    const [{ drawingSet }] = await Promise.all([writer(), wait(200)])
    dl(await drawingSet(), pdfFileName(g('projName'), new Date()))
    const failure = designFailure()
    toast(
      failure
        ? `⚠ PDF ${isEnglish() ? 'exported without results' : 'diekspor tanpa hasil simulasi'}: ${failure}`
        : '✓ PDF exported (3 pages)',
    )
  } catch (error) {
    console.warn('[PDF]', error)
    toast(`✗ PDF: ${messageOf(error)}`)
  }
}

const published = publish({ exportPDF })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
