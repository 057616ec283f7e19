import type { Page } from 'playwright-core'

/** What the tests of the measurement workspace ask of their window. */
export function measuring(window: Page) {
  const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
  const text = async (id: string) => (await window.locator(`#${id}`).textContent())?.trim() ?? ''
  return {
    ask,
    text,
    number: async (id: string) => Number(await text(id)),
    openTab: (tab: string) => window.locator(`.meas-tab[data-tab=${tab}]`).click(),
    /** Lets so much sound go by, on the audio clock. */
    async listen(seconds: number) {
      const until = seconds + (await ask<number>('Meas.ctx.currentTime'))
      await window.waitForFunction(until => Reflect.get(globalThis, 'Meas').ctx.currentTime >= until, until)
    },
  }
}
