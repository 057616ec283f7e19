/*
 * Changes fields in several views, leaves the page and comes back, and compares each field's id,
 * value and checked state with those of the fresh page. A browser may fill in former entries on
 * return, and these must not remain.
 */
import { expect, inject, test } from 'vitest'
import { hasSettled, hasStarted, openWindow } from '../open-window'

test('a tab that was left and is back has the fields of a new one', async () => {
  const { window, forgive, close } = await openWindow()
  const fields = () =>
    window
      .locator('input, select')
      .evaluateAll((all: HTMLInputElement[]) =>
        all.map(({ id, value, checked }) => `${id} ${value} ${checked}`).join('\n'),
      )
  const asNew = await fields()
  await window.locator('.a3d-item', { hasText: 'Sub kanan' }).click()
  await window.locator('#a3d-band').selectOption('63')
  await window.evaluate("switchView('simulation')")
  await window.locator('#boxVolume').fill('95')
  await window.locator('#mwEnabled').check()
  // Without a difference here the last comparison would prove nothing.
  expect(await fields()).not.toBe(asNew)

  window.on('dialog', question => question.accept())
  await window.goto(`${inject('address')}api/app-version`)
  await window.goBack()
  await hasStarted(window)
  await hasSettled(window)
  expect(await fields()).toBe(asNew)
  // The other page has no icon.
  await forgive(/404/)
  await close()
})
