import type { Page } from 'playwright-core'

/** What the tests of the measurement workspace ask of their window. */
export function measuring(window: Page) {
  const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
  const text = async (id: string) => (await window.locator(`#${id}`).textContent())?.trim() ?? ''
  /** What the next frame writes on a canvas. */
  const textsOn = (canvasId: string) =>
    ask<string[]>(`new Promise(done => {
        const pen = document.getElementById('${canvasId}').getContext('2d')
        const texts = []
        // Every frame begins with it.
        pen.setTransform = (...given) => {
          CanvasRenderingContext2D.prototype.setTransform.apply(pen, given)
          if (pen.hasOwnProperty('fillText')) {
            delete pen.fillText
            delete pen.setTransform
            done(texts)
          } else pen.fillText = text => texts.push(text)
        }
      })`)
  return {
    ask,
    text,
    textsOn,
    number: async (id: string) => Number(await text(id)),
    openTab: (tab: string) => window.locator(`.meas-tab[data-tab=${tab}]`).click(),
    /** Where a frequency up to 20 kHz lies in the window, at a third of a graph's height. */
    async pointAt(canvasId: string, hertz: number): Promise<[number, number]> {
      // A graph has its place and follows the mouse from its first frame on.
      await textsOn(canvasId)
      const { x, y, width, height } = (await window.locator(`#${canvasId}`).boundingBox())!
      return [x + 40 + ((width - 60) * Math.log10(hertz / 20)) / 3, y + height / 3]
    },
    /** Lets so much sound go by, on the audio clock. */
    async listen(seconds: number) {
      const until = seconds + (await ask<number>('Meas.ctx.currentTime'))
      await window.waitForFunction(until => Reflect.get(globalThis, 'Meas').ctx.currentTime >= until, until)
    },
  }
}
