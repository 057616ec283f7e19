/*
 * Checks that the language button turns texts, tooltips and a note from the server from Indonesian
 * to English, and that the choice is kept over a reload but doesn't depend on a working storage.
 * Each test has its own window, so neither the choice nor the broken storage reaches the other.
 */
import { expect, test } from 'vitest'
import { hasStarted, openWindow } from '../open-window'

test('the language button turns the whole page to English, what the server wrote too, and the choice outlives a reload', async () => {
  const { window, close } = await openWindow()
  const language = window.locator('#langToggleBtn')
  const exportEntry = window.locator('[data-i18n="file_export_array"]')
  const simulation = window.locator('.nav-btn[data-view="simulation"]')
  expect(await language.textContent()).toBe('🇮🇩 ID')
  expect(await exportEntry.textContent()).toBe('⬇ Simpan Desain Array (.qsd)')
  // The icon is inside the button whose text is translated. Writing the button's whole content
  // would wipe it out.
  expect(await simulation.locator('svg').count()).toBe(1)
  expect(await window.textContent('#alignmentNote')).toMatch(/^Butterworth B2 dengan driver ini/)

  // Serves before and after the reload. Only the note is polled, because its English text has to
  // come from the server first.
  const inEnglish = async () => {
    expect(await language.textContent()).toBe('🇬🇧 EN')
    expect(await exportEntry.textContent()).toBe('⬇ Export Array Design (.qsd)')
    expect(await window.locator('#themeToggleBtn').getAttribute('title')).toBe('Switch light/dark theme')
    await expect.poll(() => window.textContent('#alignmentNote')).toMatch(/^Butterworth B2 with this driver/)
  }
  await language.click()
  await inEnglish()
  await window.reload()
  await hasStarted(window)
  await inEnglish()
  await close()
})

test('a storage that refuses the choice does not keep the page from switching', async () => {
  const { window, close } = await openWindow({
    before: () => {
      Storage.prototype.setItem = () => {
        throw new Error('full')
      }
    },
  })
  await window.locator('#langToggleBtn').click()
  expect(await window.locator('#langToggleBtn').textContent()).toBe('🇬🇧 EN')
  await close()
})
