/*
 * Exercises the frame around the views: the main menu, the title, the rails at the sides, the
 * header menus and the side panels of the Array board. The first four tests share one window and
 * run in order. The last one opens its own, because a narrow window starts with its rails closed.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

test('a view brings its title, its layout and its mark, and leaves the collapsed rail as it was', async () => {
  // Gathers all that a change of view touches into one record, so that a mark or a title that lags
  // behind its view shows at once. `checkVisibility` asks whether a view is rendered, not which
  // class it has.
  const shown = async () => ({
    views: await window
      .locator('.view')
      .evaluateAll(all => all.filter(v => v.checkVisibility()).map(v => v.id)),
    marked: await window
      .locator('.nav-btn.active')
      .evaluateAll(all => all.map(b => b.getAttribute('data-view'))),
    title: await window.locator('#currentViewName').textContent(),
    rails: [await window.locator('#leftPanel').isVisible(), await window.locator('#rightPanel').isVisible()],
  })
  const open = async (view: string) => {
    await window.locator('#mainMenuDropdown > summary').click()
    await window.locator(`#mainMenuDropdown [data-view="${view}"]`).click()
    // Choosing an entry has to close the menu too. `getAttribute` gives null only when the
    // attribute is absent.
    expect(await window.locator('#mainMenuDropdown').getAttribute('open')).toBeNull()
  }

  await open('simulation')
  expect(await shown()).toEqual({
    views: ['view-simulation'],
    marked: ['simulation'],
    title: 'Simulation',
    rails: [true, true],
  })
  // The left rail is collapsed by hand before a walk through views that hide both rails. Back in
  // the designer the right rail must return and the left one stay closed, so hiding by a view may
  // not overwrite the user's choice.
  await window.locator('#toggleLeftPanelBtn').click()
  expect(await window.locator('#toggleLeftPanelBtn').textContent()).toBe('▶')
  for (const view of ['array', 'livecontrol', 'reverse']) {
    await open(view)
    expect((await shown()).rails).toEqual([false, false])
  }
  await open('designer')
  expect(await shown()).toEqual({
    views: ['view-designer'],
    marked: ['designer'],
    title: 'Interactive Designer',
    rails: [false, true],
  })
  // An unknown name is no error: no view and no mark remain, and the title shows the bare text
  // key.
  await window.evaluate("switchView('nowhere')")
  expect(await shown()).toMatchObject({ views: [], marked: [], title: 'view_title_nowhere' })
})

test('one header menu is open at a time; Escape and a press elsewhere close it', async () => {
  const open = () => window.locator('.menu[open]').evaluateAll(all => all.map(menu => menu.id))
  await window.locator('#fileMenuDropdown > summary').click()
  expect(await open()).toEqual(['fileMenuDropdown'])
  // The first menu is still open here, so this press has to close it as well as open the second.
  await window.locator('#mainMenuDropdown > summary').click()
  expect(await open()).toEqual(['mainMenuDropdown'])
  await window.keyboard.press('Escape')
  expect(await open()).toEqual([])
  await window.locator('#fileMenuDropdown > summary').click()
  await window.locator('#currentViewName').click()
  expect(await open()).toEqual([])
})

test('a menu entry looks its operation up when it is pressed, and closes the menu', async () => {
  const entry = window.locator('#presentationBtn')
  const trigger = window.locator('#fileMenuDropdown > summary')
  // Replaced after the page has started. An entry that had kept the function from then would call
  // the old one, and the title would not change.
  await window.evaluate('globalThis.generatePresentationSheet = () => { document.title = "sheet" }')
  await trigger.click()
  await entry.click()
  expect(await window.title()).toBe('sheet')
  expect(await window.locator('#fileMenuDropdown').getAttribute('open')).toBeNull()
})

test("the Array board's side panels hide and come back, and every resize listener hears of it", async () => {
  await window.evaluate("switchView('array')")
  // The toggle can't know this late listener, so it hears something only if a real `resize` event
  // is sent to the window.
  await window.evaluate("addEventListener('resize', () => { document.title = 'resized' })")
  const toggle = window.locator('#a3dToggleVenueBtn')
  // Four signs of one state, which have to change together. The last is a count that is 1 only
  // when both the board and its scroll area carry their class.
  const state = async () => [
    await toggle.getAttribute('aria-pressed'),
    await toggle.textContent(),
    await toggle.getAttribute('title'),
    await window.locator('#a3d-boardScroll.a3d-left-is-hidden #a3d-board.a3d-left-hidden').count(),
  ]
  await toggle.click()
  expect(await state()).toEqual(['true', '▶', 'Tampilkan panel venue dan perangkat', 1])
  await window.waitForFunction(() => document.title === 'resized')
  await toggle.click()
  expect(await state()).toEqual(['false', '◀', 'Sembunyikan panel venue dan perangkat', 0])
})

test('a narrow window shows its workspace first, one rail at a time, and gives the rails back when it is wide', async () => {
  // These names shadow the shared window and its `close`, so closing this window leaves the other
  // one to `afterAll`.
  const { window, close } = await openWindow({ viewport: { width: 390, height: 844 } })
  await window.evaluate("switchView('simulation')")
  const rails = async () => [
    await window.locator('#leftPanel').isVisible(),
    await window.locator('#rightPanel').isVisible(),
  ]
  expect(await rails()).toEqual([false, false])
  await window.evaluate('scrollTo(0, document.body.scrollHeight)')
  const edgeOf = (id: string, edge: string) =>
    `document.getElementById('${id}').getBoundingClientRect().${edge}`
  // Both edges are measured in one go. A positive difference means that the rail's button lies
  // below the view, so the workspace comes first.
  expect(
    await window.evaluate(`${edgeOf('toggleLeftPanelBtn', 'top')} - ${edgeOf('view-simulation', 'bottom')}`),
  ).toBeGreaterThan(0)
  await window.locator('#toggleLeftPanelBtn').click()
  expect(await rails()).toEqual([true, false])
  await window.locator('#toggleRightPanelBtn').click()
  // Opening the right rail has closed the left one without a press on its button.
  expect(await rails()).toEqual([false, true])
  expect(await window.evaluate('document.documentElement.scrollWidth <= innerWidth')).toBe(true)
  // No button is pressed here: the width alone has to bring both rails back, the one closed last
  // included.
  await window.setViewportSize({ width: 1200, height: 800 })
  await expect.poll(rails).toEqual([true, true])
  await close()
})
