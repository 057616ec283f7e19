import { jsPDF } from 'jspdf'
import type { Rect } from '../../../core/geometry/outline'

/** What the standard text face lacks. Given one of these, the writer garbles the whole line. */
const UNPRINTABLE = /[^ -~\u00a0-\u00ff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu

/** mm for each point of text size. The writer has no widths of the symbol face. */
const OHM_WIDTH = (0.768 * 25.4) / 72

/** A3 pages in landscape. Places are mm from the top left corner, text sizes points. */
export function newDocument() {
  const pdf = new jsPDF({ orientation: 'landscape', unit: 'mm', format: 'a3' })

  return {
    addPage: () => void pdf.addPage(),
    asBlob: () => pdf.output('blob'),

    addPicture(canvas: HTMLCanvasElement, quality: number, { x, y, w, h }: Rect): void {
      pdf.addImage(canvas.toDataURL('image/jpeg', quality), 'JPEG', x, y, w, h)
    },

    /** Breaks the text into lines that fit the page. */
    addParagraph(text: string, x: number, y: number, size: number, grey: number): void {
      const lines: string[] = pdf
        .setFont('helvetica')
        .setFontSize(size)
        .splitTextToSize(text, 415 - x)
      for (const [i, line] of lines.entries()) this.addText(line, x, y + 0.5 * size * i, size, grey)
    },

    /** `grey` runs from 0, black, to 255. */
    addText(text: string, x: number, y: number, size: number, grey: number): void {
      pdf.setFontSize(size).setTextColor(grey)
      let left = x
      for (const [i, words] of text.split('Ω').entries()) {
        // Every reader has the symbol face, where the ohm sign stands in the place of W.
        if (i > 0) {
          pdf.setFont('symbol').text('W', left, y)
          left += OHM_WIDTH * size
        }
        const printable = words.replace(UNPRINTABLE, '?')
        pdf.setFont('helvetica').text(printable, left, y)
        left += pdf.getTextWidth(printable)
      }
    },
  }
}

export type PdfDocument = ReturnType<typeof newDocument>
