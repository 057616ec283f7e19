/*
 * Drives the settings with their AI key and step limit, a dialog that can be dragged, the one-time
 * notices and the update banner. Where a test needs a failure or a certain release, a route
 * answers in place of the server. One window serves all tests, so the failing route is removed and
 * the window gets its width of 1440 back for those that follow.
 */
import { afterAll, expect, test } from 'vitest'
import { hasStarted, openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)
const notice = () => window.locator('#toast').textContent()

test('the AI key goes to the server and never comes back', async () => {
  await window.locator('#fileMenuDropdown > summary').click()
  await window.locator('[data-i18n="file_settings"]').click()
  const field = window.locator('#settingsApiKeyInput')
  const status = window.locator('#settingsApiKeyStatus')
  const save = window.locator('[data-press="saveApiKey"]')
  await expect.poll(() => status.textContent()).toContain('○ Belum ada API key')

  // Ten characters as typed, but seven without the blanks, and that is too short. The eight of the
  // next key are enough.
  await field.fill('  1234567 ')
  await save.click()
  expect(await notice()).toBe('API key terlalu pendek')
  await field.fill(' 12345678 ')
  await save.click()
  await expect.poll(() => status.textContent()).toContain('✓ API key sudah terkonfigurasi')
  expect(await field.inputValue()).toBe('')
  // Reads the raw reply and not the page, so the key would be found under whatever name it came
  // back.
  const settings = await window.evaluate("fetch('/api/settings').then(reply => reply.text())")
  expect(settings).not.toContain('12345678')

  await window.locator('[data-press="clearApiKey"]').click()
  await expect.poll(() => notice()).toBe('API key dihapus — kembali ke mode offline')
  await expect.poll(() => status.textContent()).toContain('○ Belum ada API key')
})

test('a key that the server could not delete is not called deleted', async () => {
  // Three kinds of failure: a refusal with a reason, one without, and a body that isn't JSON. Only
  // the first has a text to show; the others get the general message. Each request takes the next
  // answer, so the order must match the texts in the loop.
  const answers = [{ success: false, error: 'The disk is full.' }, { success: false }, 'no record']
  await window.route('**/api/settings/api-key', route => {
    const answer = answers.shift()
    return typeof answer === 'string' ? route.fulfill({ body: answer }) : route.fulfill({ json: answer })
  })
  const failed = 'Gagal menghapus (server tidak merespons)'
  for (const text of ['The disk is full.', failed, failed]) {
    // The old notice is emptied first, because the last two texts are equal and a stale one would
    // pass for the new one.
    await window.evaluate("toast(''), clearApiKey()")
    expect(await notice()).toBe(text)
  }
  await window.unroute('**/api/settings/api-key')
})

test('the step limit is kept as typed and read as a whole number above 0', async () => {
  const read = (text: string) =>
    window.evaluate(`localStorage.setItem('quorsel_ai_max_rounds', '${text}'), getAiMaxRounds()`)
  const limits = []
  for (const text of ['0', '-3', 'many', '7.9', '50']) limits.push(await read(text))
  // Zero, a negative number and a word fall back to 12. 7.9 is cut to 7, not rounded to 8.
  expect(limits).toEqual([12, 12, 12, 7, 50])
  await window.evaluate('openSettings()')
  expect(await window.locator('#settingsAiMaxRounds').inputValue()).toBe('50')
  await window.locator('#settingsAiMaxRounds').fill('20')
  // No save button is pressed: closing and opening again has to be enough to keep the 20.
  await window.evaluate('closeSettings(), openSettings()')
  expect(await window.locator('#settingsAiMaxRounds').inputValue()).toBe('20')
})

test('a dialog moves by its head, keeps its place, and never leaves the window', async () => {
  await window.evaluate('openSettings()')
  const box = window.locator('#settingsModal .modal-box')
  // `boundingBox` gives null for a box that isn't shown. The zeros stand for that case.
  const place = async () => (await box.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  const start = await place()
  const drag = async (x: number, y: number) => {
    // The place is read anew for each drag, since the one before may have moved the box. The grip
    // is 60 to the right of its corner and 20 below it.
    const { x: left, y: top } = await place()
    await window.mouse.move(left + 60, top + 20)
    await window.mouse.down()
    await window.mouse.move(left + 60 + x, top + 20 + y, { steps: 3 })
    await window.mouse.up()
  }
  await drag(40, 30)
  await window.evaluate('closeSettings(), openSettings()')
  expect(await place()).toMatchObject({ x: start.x + 40, y: start.y + 30 })
  await drag(3000, 0)
  await drag(3000, 0)
  // However far it is pushed, the left edge stops 24 pixels before the window's right edge, at
  // 1416, so a strip of the head stays in reach.
  expect((await place()).x).toBe(1440 - 24)
  await window.setViewportSize({ width: 1000, height: 900 })
  // In a window of 1000 pixels the place 1416 would lie outside, so the box returns to the middle:
  // half of the space that its width leaves free.
  await expect.poll(async () => (await place()).x).toBe((1000 - start.width) / 2)
  await window.setViewportSize({ width: 1440, height: 900 })
})

test('a one-time notice shows once per page, and never again once it was ticked', async () => {
  const show = () => window.evaluate("showCaveatOnce('example', 'Title', 'Body <b>text</b>')")
  const dialog = window.locator('.modal-box', { hasText: 'Body text' })
  const reload = async () => {
    await window.reload()
    await hasStarted(window)
  }
  await show()
  await dialog.getByText('Mengerti').click()
  await show()
  // The first dialog was closed without the tick, so this silence holds for the loaded page only.
  // After the reload the notice has to come again.
  expect(await dialog.count()).toBe(0)

  await reload()
  await show()
  await dialog.getByRole('checkbox').check()
  // A press outside the box closes the dialog as well, and the tick must count without the button.
  await window.mouse.click(5, 5)
  expect(await dialog.count()).toBe(0)
  await reload()
  await show()
  expect(await dialog.count()).toBe(0)
})

test('the update banner names a newer release and links only to the web', async () => {
  const banner = window.locator('#appUpdateBanner')
  // The address is no web address, so no banner appears, however high the version.
  await window.evaluate("showAppUpdateBanner('9.9.9', 'javascript:alert(1)')")
  expect(await banner.count()).toBe(0)

  // The settings tell the page where to ask for the latest release. This address leads to the
  // route below.
  await window.route('**/api/settings', route =>
    route.fulfill({ json: { releaseService: '/latest-release' } }),
  )
  // The `.apk` is neither the first asset nor the release page, so the link is right only if the
  // assets are searched for it.
  const release = {
    tag_name: 'v2.0.10',
    html_url: 'https://releases.example/page',
    assets: [
      { name: 'notes.txt', browser_download_url: 'https://releases.example/notes' },
      { name: 'app.apk', browser_download_url: 'https://releases.example/app' },
    ],
  }
  await window.route('**/latest-release', route => route.fulfill({ json: release }))
  // The host is there for this call only: start-up's own check may still be due, and would bring the banner back.
  const check = (installed: string) =>
    window.evaluate(`{
      globalThis.AndroidBridge = { getAppVersion: () => '${installed}' }
      const checked = checkForAppUpdate()
      delete globalThis.AndroidBridge
      checked
    }`)
  await check('2.0.10')
  expect(await banner.count()).toBe(0)
  // Compared as numbers, 10 is above 3. As text, 2.0.10 would sort before 2.0.3 and no banner
  // would come.
  await check('2.0.3')
  expect(await banner.textContent()).toContain('Update 2.0.10 tersedia')
  expect(await banner.getByRole('link').getAttribute('href')).toBe('https://releases.example/app')
  await banner.getByText('Nanti').click()
  expect(await banner.count()).toBe(0)
})
