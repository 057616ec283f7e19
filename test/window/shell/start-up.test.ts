/*
 * Checks how the application opens: what the server answers and to whom, which view and theme come
 * up first, and how the page copes with missing array methods, unusable storage and the query of
 * the phone build. The tests that need a window open their own and close it at the end, so none
 * depends on what another left behind. Their `before` functions act in the page ahead of its own
 * scripts, to plant a probe or a handicap. What a probe finds is left on globalThis or on the html
 * element, where the test reads it later.
 */
import { networkInterfaces } from 'node:os'
import { expect, inject, test } from 'vitest'
import { framesPass, openWindow } from '../open-window'

test('the server answers this machine alone, and a browser asks for the page anew each time', async () => {
  const page = await fetch(inject('address'))
  // With `no-cache` a browser may keep the page but has to ask the server before it uses it again,
  // so a changed page shows up at the next visit.
  expect(page.headers.get('cache-control')).toBe('no-cache')

  const inNetwork = Object.values(networkInterfaces())
    .flatMap(addresses => addresses ?? [])
    .find(({ family, internal }) => family === 'IPv4' && !internal)
  // Without a network: another address of the machine's own, which only a server of all addresses would answer.
  const elsewhere = new URL(inject('address'))
  // The host alone is exchanged. Port and path stay as they were, so a refusal is owed to the
  // address and not to a wrong port.
  elsewhere.hostname = inNetwork?.address ?? '127.0.0.2'
  // Node's fetch rejects with this message when no connection comes about. An answer with an error
  // status would resolve, and so fail the test.
  await expect(fetch(elsewhere)).rejects.toThrow('fetch failed')
})

test('opens on the Array view without ever showing the Designer, and marks no view button', async () => {
  const { window, close } = await openWindow({
    before: () => {
      // The set keeps an id once it has been seen, so a view that flashes up for a single frame is
      // still in it at the end.
      const seen = new Set<string>()
      const look = () => {
        // Before the body has been parsed this finds nothing, so the earliest frames add no id.
        for (const view of document.querySelectorAll('.view')) {
          if (getComputedStyle(view).display !== 'none') seen.add(view.id)
        }
        requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
      Object.assign(globalThis, { seen })
    },
  })
  // More frames go by after opening, so that a late switch of views is recorded too.
  await framesPass(window, 12)
  expect(await window.evaluate('[...seen]')).toEqual(['view-array'])
  expect(await window.locator('.nav-btn.active').count()).toBe(0)
  expect(await window.locator('#currentViewName').textContent()).toBe('Array Designer')
  expect(await window.locator('#arrayHeaderControls').isVisible()).toBe(true)
  expect(await window.locator('#brandVersion').textContent()).toMatch(/^V\d+\.\d+\.\d+$/)
  await close()
})

test('a stored light theme is there before the first paint', async () => {
  const { window, close } = await openWindow({
    before: () => {
      localStorage.setItem('quorsel_theme', 'light')
      const themes = new Set<unknown>()
      const look = () => {
        // A frame without a theme would add undefined, and the list would no longer be just
        // 'light'.
        themes.add(document.documentElement.dataset.theme)
        // The theme is noted ahead of this check, so the first frame after the class has gone is
        // still recorded before the loop ends.
        if (document.documentElement.classList.contains('qz-boot')) requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
      Object.assign(globalThis, { themes })
    },
  })
  expect(await window.evaluate('[...themes]')).toEqual(['light'])
  await close()
})

test("starts in a browser that lacks the newer methods of arrays, and doesn't find them in a loop over one", async () => {
  const { window, close } = await openWindow({
    before: () => {
      // The methods go before the page's scripts run, so a script that calls one has to bring its
      // own.
      for (const name of ['toSorted', 'toReversed', 'toSpliced', 'with'])
        Reflect.deleteProperty(Array.prototype, name)
    },
  })
  // The given array is listed again after the four results, to show that none of the calls changed
  // it. `with(-1, 9)` counts from the end, which turns [3, 1, 2] into [3, 1, 9].
  expect(
    await window.evaluate(`(given => {
      const made = [given.toSorted((a, b) => a - b), given.toReversed(), given.toSpliced(1, 1, 7, 8), given.with(-1, 9)]
      return [...made, given, Object.keys(made[0])]
    })([3, 1, 2])`),
  ).toEqual([
    [1, 2, 3],
    [2, 1, 3],
    [3, 7, 8, 2],
    [3, 1, 9],
    [3, 1, 2],
    ['0', '1', '2'],
  ])
  expect(await window.evaluate('simData.metrics.f3')).toBeGreaterThan(0)
  await close()
})

test('starts with a storage that is forbidden, and with one full of rubbish', async () => {
  const forbidden = await openWindow({
    before: () => {
      // Even reading the property throws, as in a browser that blocks storage. A check such as `if
      // (localStorage)` would fail as well.
      Object.defineProperty(globalThis, 'localStorage', {
        get: () => {
          throw new DOMException('forbidden', 'SecurityError')
        },
      })
    },
  })
  // Changing the theme has to work although the choice can't be stored.
  await forbidden.window.evaluate('toggleTheme()')
  expect(await forbidden.window.locator('html').getAttribute('data-theme')).toBe('light')
  await forbidden.close()

  const rubbish = await openWindow({
    before: () => {
      const keys = ['quorsel_theme', 'quorsel_lang', 'quorsel_font_size', 'quorsel_ai_max_rounds']
      for (const key of [...keys, 'quorsel_system_sync_v1', 'quorsel.array3d.project']) {
        // The text breaks off in the middle, so it is neither valid JSON nor a number nor the name
        // of a theme or language.
        localStorage.setItem(key, '{"a":[null')
      }
    },
  })
  // Values that can't be read give way to the defaults: a scale of 1 and 12 rounds.
  expect(await rubbish.window.evaluate('[fontScale(), getAiMaxRounds()]')).toEqual([1, 12])
  expect(await rubbish.window.locator('#view-array').isVisible()).toBe(true)
  await rubbish.close()
})

test('the phone build shows the Array workspace alone, on a coarser grid, under a header that hides', async () => {
  const { window, close } = await openWindow({
    query: '?host=phone&quorsel=zade-array',
    viewport: { width: 390, height: 844 },
    before: () => {
      // The event bubbles up to the document, so the listener can be set before the field exists.
      // The mark is an attribute because a selector can wait for it.
      document.addEventListener('change', event => {
        if ((event.target as Element).id === 'a3d-res') document.documentElement.dataset.gridChanges = '1'
      })
    },
  })
  expect(await window.title()).toBe('Quorsel Zade · Array')
  expect(await window.locator('#brandName').textContent()).toBe('QUORSEL ZADE')
  expect(await window.locator('.header-menus').isVisible()).toBe(false)
  // Setting the field's value from a script fires no event by itself. This wait shows that the
  // coarser grid is also announced to whatever listens for a change.
  await window.waitForSelector('html[data-grid-changes="1"]')
  expect(await window.locator('#a3d-res').inputValue()).toBe('0.6')

  const header = window.locator('.topbar')
  const reveal = window.getByRole('button', { name: 'Tampilkan header' })
  // The second round shows that the header hides again by itself after it has been called back.
  for (let time = 0; time < 2; time++) {
    // A search by role passes over hidden elements, so this waits until the header has gone and
    // its button is offered.
    await reveal.waitFor()
    expect(await header.getAttribute('class')).toContain('auto-hidden')
    await reveal.click()
    expect(await header.getAttribute('class')).not.toContain('auto-hidden')
    expect(await reveal.isVisible()).toBe(false)
  }
  await close()
})

test('the phone build leaves a grid that the user has chosen, and other values of the query open the whole window', async () => {
  const phone = await openWindow({
    query: '?quorsel=zade-array',
    before: () => {
      // After the workspace has taken its stored choice, before the phone build looks at it.
      addEventListener('DOMContentLoaded', () =>
        setTimeout(() => {
          ;(document.getElementById('a3d-res') as HTMLSelectElement).value = '0.25'
        }, 100),
      )
    },
  })
  // A value that has to stay the same gives no event to wait for, so a fixed time goes by, well
  // past the 100 ms above.
  await phone.window.waitForTimeout(500)
  expect(await phone.window.locator('#a3d-res').inputValue()).toBe('0.25')
  await phone.close()

  // The value differs in its capitals alone, which shows that it is compared exactly.
  const whole = await openWindow({ query: '?quorsel=Zade-Array' })
  expect(await whole.window.locator('.header-menus').isVisible()).toBe(true)
  await whole.close()
})
