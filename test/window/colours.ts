import type { Page } from 'playwright-core'

export type Colour = [red: number, green: number, blue: number]

/** The colours that the page really shows, at points counted in pixels from an element's top left corner. */
export async function coloursAt(window: Page, selector: string, points: number[][]): Promise<Colour[]> {
  const picture = (await window.locator(selector).screenshot()).toString('base64')
  return window.evaluate(
    async ({ picture, points }) => {
      const bytes = Uint8Array.from(atob(picture), character => character.charCodeAt(0))
      const bitmap = await createImageBitmap(new Blob([bytes]))
      const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
      context.drawImage(bitmap, 0, 0)
      return points.map(([x, y]) => {
        const [red, green, blue] = context.getImageData(Math.round(x), Math.round(y), 1, 1).data
        return [red, green, blue] as Colour
      })
    },
    { picture, points },
  )
}
