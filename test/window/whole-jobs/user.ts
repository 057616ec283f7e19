import { buffer } from 'node:stream/consumers'
import type { Dialog, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Point } from '../../../core/geometry/outline'

/** For a test that passes through most views and makes a PDF, on a busy machine. */
export const WHOLE_JOB_MS = 180_000

/** For a condition that a busy machine may be slow to meet. */
export const PATIENT = { timeout: 30_000 }

/** For a window's `before`: projects then leave as downloads and come through a file input, which a test can work. */
export function withoutFilePickers(): void {
  for (const name of ['showSaveFilePicker', 'showOpenFilePicker']) Reflect.deleteProperty(globalThis, name)
}

/** What a user does and sees on the way from one view to the next. */
export function userOf(window: Page) {
  const read = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)

  async function fileMenu(entry: string): Promise<void> {
    await window.click('#fileMenuDropdown > summary')
    await window.click(`[data-i18n="${entry}"]`)
  }

  return {
    read,
    fileMenu,
    soon: (expression: string) => expect.poll(() => read(expression), PATIENT),
    sees: (selector: string) => expect.poll(() => window.locator(selector).textContent(), PATIENT),
    press: (name: string) => window.getByRole('button', { name, exact: true }).click(),
    groupCard: (index: number) => window.locator('.mw-group-card').nth(index),

    async show(view: string): Promise<void> {
      if (view !== 'ai') await window.click('#mainMenuDropdown > summary')
      await window.click(`.nav-btn[data-view="${view}"]`)
    },

    async drag(from: Point, to: Point): Promise<void> {
      await window.mouse.move(from.x, from.y)
      await window.mouse.down()
      await window.mouse.move(to.x, to.y, { steps: 3 })
      await window.mouse.up()
    },

    async download(start: () => Promise<unknown>): Promise<Buffer> {
      const [file] = await Promise.all([window.waitForEvent('download', { timeout: 60_000 }), start()])
      return buffer(await file.createReadStream())
    },

    /** Also in place of an unsaved design, which is asked about. */
    async openProject(content: Buffer): Promise<void> {
      const agree = (question: Dialog) => question.accept()
      window.on('dialog', agree)
      const [chooser] = await Promise.all([window.waitForEvent('filechooser'), fileMenu('file_load')])
      await chooser.setFiles({ name: 'project.json', mimeType: 'application/json', buffer: content })
      await window.locator('#toast', { hasText: 'Project dimuat' }).waitFor({ state: 'attached' })
      window.off('dialog', agree)
    },
  }
}
