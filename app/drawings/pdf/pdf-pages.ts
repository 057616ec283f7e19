import { jsPDF } from 'jspdf'
import type { Rect } from '../../../core/geometry/outline'

/** What the standard text face lacks. Given one of these, the writer garbles the whole line. */
const UNPRINTABLE = /[^ -~\u00a0-\u00ff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu

/** A3 pages in landscape. Places are mm from the top left corner, text sizes points. */
export function newDocument() {
  const pdf = new jsPDF({ orientation: 'landscape', unit: 'mm', format: 'a3' })

  /** Returns the width of what it wrote. */
  function run(face: string, text: string, x: number, y: number): number {
    pdf.setFont(face).text(text, x, y)
    return pdf.getTextWidth(text)
  }

  return {
    addPage: () => void pdf.addPage(),
    asBlob: () => pdf.output('blob'),

    addPicture(canvas: HTMLCanvasElement, quality: number, { x, y, w, h }: Rect): void {
      pdf.addImage(canvas.toDataURL('image/jpeg', quality), 'JPEG', x, y, w, h)
    },

    /** `grey` runs from 0, black, to 255. */
    addText(text: string, x: number, y: number, size: number, grey: number): void {
      pdf.setFontSize(size).setTextColor(grey)
      let left = x
      for (const [i, words] of text.split('Ω').entries()) {
        // Every reader has the symbol face, where the ohm sign stands in the place of W.
        if (i > 0) left += run('symbol', 'W', left, y)
        if (words) left += run('helvetica', words.replace(UNPRINTABLE, '?'), left, y)
      }
    },
  }
}

export type PdfDocument = ReturnType<typeof newDocument>
