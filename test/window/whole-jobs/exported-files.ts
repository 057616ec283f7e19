import type { Page } from 'playwright-core'

/** Width and height of each outline in a DXF file, mm. */
export function outlineSizes(dxf: string): number[][] {
  const outlines = dxf.split('\nLWPOLYLINE\n').slice(1)
  return outlines.map(outline => {
    const lines = outline.split('\n')
    const pairs = lines.flatMap((code, i) => (i % 2 ? [] : { code, value: Number(lines[i + 1]) }))
    const nextEntity = pairs.findIndex(({ code }) => code === '0')
    return ['10', '20'].map(axis => {
      const places = pairs.slice(0, nextEntity).flatMap(({ code, value }) => (code === axis ? value : []))
      return Math.max(...places) - Math.min(...places)
    })
  })
}

/** From now on notes what is written on every canvas. Gives the reader of the texts in a PDF's pictures. */
export async function watchLettering(window: Page) {
  const pictures = await window.evaluateHandle(() => {
    const written = new WeakMap<HTMLCanvasElement, string[]>()
    const encoded: { address: string; texts: string[] }[] = []
    const { fillText } = CanvasRenderingContext2D.prototype
    const { toDataURL } = HTMLCanvasElement.prototype
    CanvasRenderingContext2D.prototype.fillText = function (text, ...place) {
      written.set(this.canvas, [...(written.get(this.canvas) ?? []), text])
      fillText.call(this, text, ...place)
    }
    HTMLCanvasElement.prototype.toDataURL = function (...format) {
      const address = toDataURL.apply(this, format)
      encoded.push({ address, texts: written.get(this) ?? [] })
      return address
    }
    return encoded
  })
  // A PDF holds a JPEG picture byte for byte.
  return async (pdf: Buffer) =>
    (await pictures.jsonValue())
      .filter(({ address }) => pdf.includes(Buffer.from(address.split(',')[1], 'base64')))
      .map(({ texts }) => texts.join('\n'))
}
