// Every control is worked against the stand-in controller, and what that then holds is compared with the view.
import { text as textOf } from 'node:stream/consumers'
import type { Locator } from 'playwright-core'
import { afterAll, beforeEach, describe, expect, test } from 'vitest'
import type { Page } from '../../app/shell/page'
import { DENIED, HELLO, INVALID, READ, WRITE } from '../stand-in/controller'
import { startValues } from '../stand-in/parameters'
import { fingerOn } from './finger'
import { hasStarted, openWindow } from './open-window'
import { startWithController } from './with-controller'

/** In the window: its published members, with their types. */
declare const studio: Page

/**
 * Parameter ids. A family starts at its constant and the tests add an index that counts from 0:
 * CROSSOVER + 1 is 0x1001, the second group's crossover. The EQ bands start at 0, so band 3 has id
 * 2 and band 5 has id 4. The limiter has a single id.
 */
const [BAND_3, CROSSOVER, DELAY, DYNAMICS, LIMITER] = [2, 0x1000, 0x2000, 0x3000, 0x4000]
/**
 * One controller and one window serve the whole file, so a test starts with whatever the one
 * before left, apart from what beforeEach puts back.
 */
const { device, address, stop } = await startWithController()
const { window, forgive, close } = await openWindow({
  address,
  hasTouch: true,
  // Gives the window's global object a second name, so that the typed callbacks below can say
  // studio.x for what the page publishes globally.
  before: () => Object.assign(globalThis, { studio: globalThis }),
})
afterAll(async () => {
  // The device holds a value before its reply is back, so the next test's Disconnect may cut that write short.
  await forgive(/sendParamWrite failed: Error: connection closed.*disconnectDevice/s)
  // The controller stops even if closing the window fails; otherwise its server would outlive the
  // run.
  await close().finally(stop)
})

/**
 * Returns a polling expectation, not the text: the matcher that follows is tried again until it
 * holds or time runs out. It has to be awaited, or nothing is checked.
 */
const text = (selector: string) => expect.poll(() => window.locator(selector).textContent())
/**
 * Polls what the controller itself holds, independent of what the view claims about it.
 */
const held = (paramId: number) => expect.poll(() => device.values.get(paramId))
/** On a busy machine an answer may come so late that the window sends its request again: that is one write. */
const writes = () => {
  // A repeated request keeps its id, while two edits of one parameter have different ids. Ids 7,
  // 8, 7 for DELAY, LIMITER, DELAY therefore count as DELAY, LIMITER, in the order of first
  // arrival.
  const all = device.heard.filter(({ type }) => type === WRITE)
  const isFirst = ({ id }: (typeof all)[number], i: number) => all.findIndex(each => each.id === id) === i
  return all.filter(isFirst).map(({ paramId }) => paramId)
}
const press = (name: string) =>
  window.locator('#view-livecontrol').getByRole('button', { name, exact: true }).click()
/**
 * The index counts from 0 like the parameter ids, so row(1) is the row of "Group 2" and belongs to
 * CROSSOVER + 1 and DELAY + 1.
 */
const row = (index: number, part = '.lc-status') => `.xo-rows tr[data-group="${index}"] ${part}`
const [EQ_STATE, BAND_STATUS, LIMITER_STATUS] = [
  '#eq-preview-state',
  '.dyn-bar .lc-status',
  '.dyn-limiter .lc-status',
]

async function enter(selector: string, value: string): Promise<void> {
  // Filling alone leaves the number half typed. Leaving the field is what enters it, and several
  // tests below depend on that difference by filling without the blur.
  await window.locator(selector).fill(value)
  await window.locator(selector).blur()
}

async function connect(): Promise<void> {
  await press('Connect (FACTORY)')
  // The list of EQ bands tells that the view is mounted, not that the crossover rows have been
  // read or the design pushed. Tests that depend on those wait for a row's status as well.
  await window.locator('.eq-bands').waitFor()
}

/**
 * A multi-way design, or a single driver without any group.
 *
 * @param corners of each group: high-pass and low-pass
 */
const design = (...corners: (number | null)[][]) =>
  window.evaluate(all => {
    // Replaces the whole list directly. The labels carry an unclosed tag: a view that inserted a
    // label as HTML would swallow it, and the comparisons with "<b>Way 1" would fail.
    studio.driverGroups = all.map(([crossoverLow, crossoverHigh], i) => ({
      ...studio.newDriverGroup(),
      label: `<b>Way ${i + 1}`,
      crossoverLow,
      crossoverHigh,
    }))
    studio.renderDriverGroups()
    const mode = document.getElementById('mwEnabled') as HTMLInputElement
    // Clicks only when the box differs from what is wanted, since a click toggles: groups need the
    // mode on, an empty list needs it off. A real click also runs the page's own handler, which
    // setting the property would not.
    if (mode.checked !== all.length > 0) mode.click()
  }, corners)
/** Counts the changes after which the groups are simulated anew. */
const changes = () => window.evaluate(() => studio.__mwGeneration)
/**
 * Low and high corner of the groups in their order. A missing corner is null here, whereas the
 * controller holds 0 for it, so the two sides are not compared directly.
 */
const cornersInDesign = () =>
  window.evaluate(() => studio.driverGroups.map(group => [group.crossoverLow, group.crossoverHigh]))

async function centreOf(handle: Locator) {
  // The mouse works in viewport coordinates, so the handle must be on screen before it is
  // measured. A handle that is not visible has no box, and the test fails on the next line.
  await handle.evaluate(circle => circle.scrollIntoView({ block: 'center' }))
  const { x, y, width, height } = (await handle.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Leaves the button down. */
async function drag(selector: string, right: number, down: number) {
  // Callers release the button themselves, which lets them look at the state in the middle of a
  // drag or move on from the returned end point.
  const { x, y } = await centreOf(window.locator(selector))
  await window.mouse.move(x, y)
  await window.mouse.down()
  // Eight steps give the page a run of move events, as a hand would, instead of one leap to the
  // end.
  await window.mouse.move(x + right, y + down, { steps: 8 })
  return { x: x + right, y: y + down }
}

async function pickFile(button: string, name: string, content: string | Buffer): Promise<void> {
  // The wait is set up before the press; a chooser that opened in between would be missed.
  const [chooser] = await Promise.all([window.waitForEvent('filechooser'), press(button)])
  await chooser.setFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.from(content) })
}

beforeEach(async () => {
  // Ends the previous test's connection from the view it belongs to. The steps after it build on
  // this: the design is emptied with the link going down, so emptying it reaches no controller.
  await window.evaluate(() => {
    studio.switchView('livecontrol')
    studio.vizLiveDisconnect()
  })
  await design()
  // The new values go in only after the link is gone, so a late write of the previous test can't
  // land in them.
  await expect.poll(device.links).toBe(0)
  // The map and the list are replaced, not cleared, so a reference taken in one test is stale in
  // the next. A mishap that returns undefined or false leaves the controller's answer as it is.
  Object.assign(device, { values: startValues(), heard: [], mishap: () => undefined })
})

describe('the connection', () => {
  test('two presses open one link, which reads and writes nothing of its own; Disconnect leaves nothing', async () => {
    // Digits that a rounding in the view would alter: the fields must give back 2133.3, 16777.215
    // and 0.61 exactly. Index 3 is shown as Group 4.
    device.values.get(DELAY + 3)!.delay = 0.61
    Object.assign(device.values.get(CROSSOVER + 3)!, { low: 2133.3, high: 16_777.215 })
    // Both calls start in the same turn of the window, before the first can have finished.
    await window.evaluate(() => Promise.all([studio.vizLiveConnect(), studio.vizLiveConnect()]))
    // Waits until the three sections have read their values; an empty list of writes would prove
    // little while they were still starting.
    for (const status of [row(3), BAND_STATUS, LIMITER_STATUS]) await text(status).toBe('synced')
    await text('#lc_rta_label').toBe('Audio Sim tab has no file/noise loaded yet')
    await text(row(3, 'td:nth-child(2)')).toBe('Group 4 (no Simulation project loaded)')
    const shown = await window
      .locator(row(3, 'input'))
      .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))
    expect(shown).toEqual(['2133.3', '16777.215', '0.61'])
    expect([device.links(), writes()]).toEqual([1, []])

    await press('Disconnect')
    await text('#lc_status').toBe('DISCONNECTED')
    expect(await window.locator('[id^="lc_"][id$="_mount"] *, #lc_test_signal_card:visible').count()).toBe(0)
    // Looks for the names themselves, so a hook that is set to undefined but not deleted would
    // still be found.
    const hooks = () =>
      ['__liveControlSyncGroupCrossover', '__onMultiwayDataUpdated'].filter(name => name in studio)
    expect(await window.evaluate(hooks)).toEqual([])
  })

  test('a failure says why, and a cancelled Connect says nothing', async () => {
    // Answers one request with a refusal and then steps aside, so the second Connect gets past the
    // secret and fails at the greeting instead.
    await window.route(
      '**/viz/secret',
      route => route.fulfill({ json: { success: false, error: 'not set' } }),
      { times: 1 },
    )
    await press('Connect (FACTORY)')
    await text('#lc_status').toBe('FAILED: not set')
    device.mishap = ({ type }) => type === HELLO && { answer: INVALID }
    await press('Connect (FACTORY)')
    await text('#lc_status').toBe('FAILED: authentication failed')

    // From here requests are heard but get no reply, so a connection can't complete and has to be
    // ended by Disconnect.
    device.mishap = () => 'lose request'
    await window.evaluate(() => Promise.all([studio.vizLiveConnect(), studio.vizLiveDisconnect()]))
    // The one message is the greeting that was refused above. The Connect that was cancelled at
    // once has sent none.
    expect(device.heard.length).toBe(1)
    const connecting = window.evaluate(() => studio.vizLiveConnect())
    // Now the cancel comes later, when the greeting has been heard and the window is waiting for
    // an answer that will not come.
    await expect.poll(() => device.heard.length).toBeGreaterThan(1)
    await Promise.all([window.evaluate(() => studio.vizLiveDisconnect()), connecting])
    await text('#lc_status').toBe('DISCONNECTED')
    await expect.poll(device.links).toBe(0)
  })

  test('a second window of this browser is refused until the first one lets go', async () => {
    await connect()
    // A page of the same context, so it shares the browser's storage and locks with the first
    // window, as a second tab would.
    const second = await window.context().newPage()
    await second.addInitScript(() => Object.assign(globalThis, { studio: globalThis }))
    await second.goto(address)
    await hasStarted(second)
    const connectSecond = async () => {
      await second.evaluate(() => studio.vizLiveConnect())
      return second.locator('#lc_status').textContent()
    }
    expect(await connectSecond()).toMatch(/^FAILED: jendela lain dari browser ini sedang terhubung/)
    expect(device.links()).toBe(1)
    await press('Disconnect')
    // The same call that was refused a moment ago now succeeds, with nothing reloaded in the
    // second window.
    expect(await connectSecond()).toBe('CONNECTED (FACTORY)')
    await second.close()
    // The browser takes a moment to release what a closed window held.
    await expect
      .poll(async () => {
        await window.evaluate(() => studio.vizLiveConnect())
        return window.locator('#lc_status').textContent()
      })
      .toBe('CONNECTED (FACTORY)')
  })

  test('an outage fails what is tried in it; after it nothing is written, and no status vouches for a value', async () => {
    const badges = () => window.locator('.lc-badge').allTextContents()
    const doubts = () => window.locator('#view-livecontrol [role=alert]').count()
    const inDoubt = 'belum pasti sejak link terputus'
    await connect()
    for (const status of [row(3), BAND_STATUS, LIMITER_STATUS]) await text(status).toBe('synced')
    // Refusing the greeting keeps the outage open: the window's attempts to reconnect fail until
    // the mishap is taken away.
    device.mishap = ({ type }) => type === HELLO && { answer: INVALID }
    device.dropLinks()
    await text('#lc_status').toBe('RECONNECTING…')
    expect(await badges()).toEqual(Array(3).fill('○ NO LINK — FACTORY (CABINET_OWNED)'))
    await enter('.dyn-limiter [name=thresholdDb]', '-9')
    // Connect's own greeting, and two attempts since: the first of them has failed, which is no news.
    await expect.poll(() => device.heard.filter(({ type }) => type === HELLO).length).toBeGreaterThan(2)
    await text(LIMITER_STATUS).toBe('write failed: connection closed')
    device.mishap = () => undefined
    await text('#lc_status').toBe('CONNECTED (FACTORY)')
    // The -9 that was entered during the outage was reported as failed, and coming back must not
    // send it after all.
    expect(writes()).toEqual([])
    for (const status of [row(3), BAND_STATUS, EQ_STATE]) await text(status).toBe(inDoubt)
    expect([await badges(), await doubts()]).toEqual([Array(3).fill('● LIVE — FACTORY (CABINET_OWNED)'), 3])

    // One row is entered anew and vouched for again, while its neighbour stays in doubt: the doubt
    // is kept for single rows, not for the link.
    await enter(row(3, '[name=crossoverLow]'), '90')
    await text(row(3)).toBe('APPLIED')
    await text(row(2)).toBe(inDoubt)
    // Row 3 is settled above. With rows 0 to 2 applied too, the crossover's alert goes, and two of
    // the three remain.
    for (const index of [0, 1, 2]) await enter(row(index, '[name=crossoverLow]'), '80')
    await expect.poll(doubts).toBe(2)
    // A fresh Connect reads the values again, so no doubt is left over from the outage, unlike
    // after a mere reconnection.
    await press('Disconnect')
    await connect()
    expect(await doubts()).toBe(0)
  })

  test('what is entered during an outage, or was sent before it, stays in the header until Send or Disconnect', async () => {
    await design([45, 1900], [1900, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    await text('#statusPill').toBe('● Ready')
    device.mishap = ({ type }) => type === HELLO && { answer: INVALID }
    device.dropLinks()
    await text('#lc_status').toBe('RECONNECTING…')
    // Enters the corner through the design and not through the row, while there is no link to
    // carry it.
    await window.evaluate(() => studio.updateDriverGroupField(1, 'crossoverLow', '2500', true))
    await text(row(1)).toBe('write failed: connection closed')
    device.mishap = () => undefined
    await text('#lc_status').toBe('CONNECTED (FACTORY)')
    // The header names the first waiting group and counts the others. Both groups wait, though
    // only the second was edited: what was sent before the outage is no longer certain either.
    const reminder = '● <b>Way 1 +1 menunggu: Live Control → Send'
    await text('#statusPill').toBe(reminder)
    await press('Send')
    // The group has no low-pass, and the null of the design is written as 0.
    await held(CROSSOVER + 1).toEqual({ low: 2500, high: 0, order: 4 })
    await text('#statusPill').toBe('● Ready')

    // A drop without any edit brings the reminder back, and Disconnect takes it away, since there
    // is no controller left to wait for.
    device.dropLinks()
    await text('#statusPill').toBe(reminder)
    await press('Disconnect')
    await text('#statusPill').toBe('● Ready')
  })

  test('what could not be read stays locked, also when an earlier connection had read it', async () => {
    // A first connection reads everything well. The second must not fall back on those values when
    // its own reads are refused.
    await connect()
    await press('Disconnect')
    // One parameter from each section. Band 3 is the EQ band that is selected at the start, so its
    // detail fields are the ones on show.
    const unreadable = [BAND_3, DELAY + 1, DYNAMICS, LIMITER]
    device.mishap = ({ type, paramId }) =>
      type === READ && unreadable.includes(paramId!) && { answer: INVALID }
    await connect()
    const failure = 'read failed: PARAM_READ failed, status=4'
    for (const status of [row(1), LIMITER_STATUS]) await text(status).toBe(failure)
    await text(BAND_STATUS).toBe(`band 1 ${failure}`)
    await text('.eq-bands .selected').toContain('Loading…')
    // The fields of the unread row, the dynamics and the selected EQ band in one selector;
    // counting the enabled ones must give 0.
    const controls = `${row(1, ':is(input, select)')}, :is(.dyn-view, .eq-detail) input`
    expect(await window.locator(`:is(${controls}):enabled`).count()).toBe(0)
    // A handle on a graph is no form control and can't be disabled like one, so the lock is tried
    // with real drags.
    for (const handle of ['[data-group="1"][data-handle=low]', '.dyn-view [data-band="0"]']) {
      await drag(handle, 40, 0)
      await window.mouse.up()
    }
    // Copying skips the unread band and says 5. Saving refuses altogether, for a file must contain
    // all six bands to be loaded again.
    await press('Copy settings')
    await text('.eq-message').toBe('Copied all 5 EQ bands.')
    await press('Save to disk')
    await text('.eq-message').toMatch(/^Tidak disimpan: band EQ 3 /)
    expect(writes().filter(paramId => unreadable.includes(paramId!))).toEqual([])
    await forgive(/sendParamRead failed/)
  })
})

describe('what nobody chose is not sent', () => {
  beforeEach(async () => {
    // A value between the knob's steps. A drag that ends where it began therefore leaves -30 and
    // not -30.25, and the view and the controller have to agree on it.
    device.values.get(DYNAMICS)!.threshold = -30.25
    await design([40, 500], [900, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    // Connect has pushed the design by now, as the status says. Its writes are forgotten, so that
    // what is heard later comes from the test.
    device.heard.length = 0
  })

  /** Replies come in order: once this write is through, every earlier one has been heard. */
  async function writesBeforeAnother() {
    // The write of EQ band 1, whose id is 0, marks the end of the wait. It is cut off the result,
    // which leaves what came before it.
    await window.getByLabel('Band 1 enabled').click()
    await expect.poll(writes).toContain(0)
    return writes().slice(0, -1)
  }

  test('the wheel over a focused field scrolls the page, and a shaky click only selects', async () => {
    for (const field of ['.dyn-limiter [name=thresholdDb]', row(1, '[name=crossoverLow]')]) {
      // The wheel turns upward, so the page scrolls back and the field must move down the screen.
      // Had the field taken the wheel, it would stay in place and change its number.
      const { y } = await centreOf(window.locator(field))
      await window.locator(field).click({ position: { x: 9, y: 9 } })
      await window.mouse.wheel(0, -100)
      await expect.poll(async () => (await window.locator(field).boundingBox())!.y).toBeGreaterThan(y + 50)
    }
    for (const handle of ['[data-group="1"][data-handle=high]', '[data-band=cabinet_eq_band_5].lc-hit']) {
      // One pixel each way is the tremble of a click: it may select the band but must not count as
      // a drag.
      await drag(handle, -1, 1)
      await window.mouse.up()
    }
    await text('.eq-detail h4').toBe('Band 5')
    expect(await writesBeforeAnother()).toEqual([])
  })

  test("a half-typed number goes out neither with a drag's last write nor with Disconnect", async () => {
    const low = window.locator(row(1, '[name=crossoverLow]'))
    // Without replies the drag's write stays open, so there is still something to send when the
    // number is being typed.
    device.mishap = () => 'lose reply'
    await drag('[data-group="1"][data-handle=low]', 60, 0)
    await window.mouse.up()
    // The corner stood at 900 Hz, so a value above 1200 shows that the drag has reached the field
    // before the 3 is typed over it.
    await expect.poll(async () => Number(await low.inputValue())).toBeGreaterThan(1200)
    await low.fill('3')
    device.mishap = () => undefined
    // The open write is through at last. Had it picked up the text of the field, the corner would
    // have become 3 Hz.
    await text(row(1)).toBe('APPLIED')
    // Gives up the half-typed 3, so that it can't be entered when the focus moves to the limiter.
    await low.press('Escape')
    device.heard.length = 0
    // The limiter's fields are written at once; a crossover is read first, and Disconnect would overtake that.
    await window.locator('.dyn-limiter [name=thresholdDb]').fill('-1')
    await press('Disconnect')
    await expect.poll(device.links).toBe(0)
    expect(writes()).toEqual([])
  })

  test('a knob that comes back to where it was leaves no value in the view that the device lacks', async () => {
    const { x, y } = await drag('.dyn-knobs [name=thresholdDb]', 30, 0)
    // Returns to the x at which the knob was pressed, with the button still down.
    await window.mouse.move(x - 30, y)
    await window.mouse.up()
    await held(DYNAMICS).toMatchObject({ threshold: -30 })
    // One write, although the knob moved away and back: it is the -30 on which the knob came to
    // rest.
    expect(await writesBeforeAnother()).toEqual([DYNAMICS])
  })
})

describe('the cabinet EQ', () => {
  const field = (name: string) => `.eq-detail [name=${name}]`
  // Runs after the reset for the whole file, so the connection finds start values and no design.
  // Band 3 is selected, which is why the fields below write to BAND_3.
  beforeEach(connect)

  test('quick edits on a slow device all arrive; a refused, clamped or empty one shows what is held', async () => {
    // Replies take longer than the edits, so the second and third are made before the first is
    // confirmed. Each must build on the one before; building on the confirmed values would undo
    // it.
    device.mishap = () => ({ delayMs: 400 })
    await enter(field('freq_hz'), '630')
    await enter(field('q'), '2.5')
    await window.locator(field('type')).selectOption('High Shelf')
    await text('.eq-bands .selected').toMatch(/High Shelf\s*630 Hz\s*\+0.0 dB\s*2.5/)
    // The controller keeps the type as a number, and High Shelf arrives as 2.
    const chosen = { type: 2, hz: 630, gain: 0, q: 2.5, enabled: 1 }
    await held(BAND_3).toEqual(chosen)

    // Refused edits must not linger in the view: the gain goes back to 0, and the band that was
    // switched off shows as enabled again.
    device.mishap = () => ({ answer: DENIED })
    await enter(field('gain_db'), '7')
    await text(EQ_STATE).toBe('PROTECTED')
    await window.getByLabel('Band 3 enabled').click()
    await expect.poll(() => window.getByLabel('Band 3 enabled').isChecked()).toBe(true)
    expect(await window.locator(field('gain_db')).inputValue()).toBe('0')

    device.mishap = () => undefined
    // The controller limits 23 to 18 and holds that, so the field has to show 18 and not what was
    // typed.
    await enter(field('gain_db'), '23')
    await text(EQ_STATE).toBe('OUT_OF_RANGE')
    expect(await window.locator(field('gain_db')).inputValue()).toBe('18')
    // An emptied field is no number to send, so the held 2.5 returns. A frequency of 0 is stopped
    // in the window with a message, and the controller keeps 630.
    await enter(field('q'), '')
    expect(await window.locator(field('q')).inputValue()).toBe('2.5')
    await enter(field('freq_hz'), '0')
    await text(EQ_STATE).toBe('tidak dikirim: Frequency (Hz) harus lebih dari 0')
    await held(BAND_3).toEqual({ ...chosen, gain: 18 })
    // The cabinet's bands offer no pass filters. The preview editor in a later test shares the
    // view and does offer them.
    expect(await window.locator('.eq-editor :is(button, option):disabled').allTextContents()).toEqual([
      '+ HPF',
      '+ LPF',
      'HPF',
      'LPF',
    ])
  })

  test('a drag writes as it goes and ends on its last place; what was being typed stays with its own band', async () => {
    // Typed into band 3 but not entered. The drag selects band 5 next, and the 4 has to end up in
    // band 3 and not in the band that is selected by then.
    await window.locator(field('q')).fill('4')
    device.mishap = () => ({ delayMs: 150 })
    await drag('[data-band=cabinet_eq_band_5].lc-hit', 0, -45)
    // Band 5 has id 4. The button is still down here, so this write comes from the middle of the
    // drag.
    await expect.poll(writes).toContain(4)
    await window.mouse.up()
    await text('.eq-bands .selected').toMatch(/5\s*Peak.*\+8.0 dB\s*1.0/s)
    await text(EQ_STATE).toBe('APPLIED')
    // The 45 pixels upward make 8 dB for band 5, and the number typed earlier has reached band 3.
    expect([device.values.get(4)?.gain, device.values.get(BAND_3)?.q]).toEqual([8, 4])
  })

  test('a saved file loads back into the device; a bad one writes nothing; only what was applied is claimed', async () => {
    device.mishap = () => ({ delayMs: 300 })
    // Left unentered on purpose: pressing Save takes the focus away, and the edit's reply is slow
    // when the file is being made.
    await window.locator(field('gain_db')).fill('-4.3')
    const [download] = await Promise.all([window.waitForEvent('download'), press('Save to disk')])
    device.mishap = () => undefined
    // A deep copy, since the controller's own entries change with the reset. Loading the file has
    // to bring back exactly this state.
    const before = structuredClone(device.values)
    expect(download.suggestedFilename()).toMatch(/^quorsel-eq-\d{4}-\d\d-\d\d\.json$/)
    const saved = await textOf(await download.createReadStream())
    // The copy outlives the reset and the failed loads, and is pasted at the end of the test.
    await press('Copy settings')
    await press('Reset to Flat')
    await text('.eq-message').toBe('')
    await held(BAND_3).toMatchObject({ gain: 0 })

    device.heard.length = 0
    // Each case spoils one spot of the good file: a number turned into text, an unknown band id
    // that leaves five bands, a type the cabinet can't take, and a frequency in quotes. The
    // replacement hits the first match alone.
    for (const [from, to, message] of [
      ['"version": 1', '"version": "1"', 'This file is not a compatible QUORSEL settings file.'],
      ['cabinet_eq_band_2', 'eq_band_2', 'The file must contain all 6 EQ bands.'],
      ['High Shelf', 'LPF', 'Band 6 di file: Type'],
      ['4000', '"4000"', 'Band 5 di file: Frequency'],
    ]) {
      await pickFile('Load from disk', 'eq.json', saved.replace(from, to))
      await text('.eq-message').toContain(message)
    }
    // The file is checked as a whole before the first write. Otherwise the good bands ahead of the
    // bad one would have been sent.
    expect(writes()).toEqual([])
    await pickFile('Load from disk', 'eq.json', saved)
    await text('.eq-message').toBe('Loaded all 6 EQ bands from disk.')
    expect(device.values).toEqual(before)

    // Id 1 is band 2. The other five are applied, and the message has to count those and not the
    // six that were tried.
    device.mishap = ({ paramId }) => paramId === 1 && { answer: DENIED }
    await press('Paste settings')
    await text('.eq-message').toBe('Hanya 5 dari 6 band EQ yang diterapkan.')
  })
})

describe('the crossover', () => {
  test("Connect pushes every group over the rows' reads; one without a row fails in a notice", async () => {
    // Group 1 runs from no high-pass to 100 Hz, group 2 from 100 to 200, group 10 from 900 to
    // 1000. There are eight rows, so groups 9 and 10 have none.
    await design(...Array.from({ length: 10 }, (_, i) => [i ? 100 * i : null, 100 * i + 100]))
    device.mishap = ({ type, paramId }) =>
      type === READ ? { delayMs: 100 } : paramId === DELAY + 9 && { answer: DENIED }
    await connect()
    await text('#toast').toBe(
      '✗ <b>Way 1: tidak ada lagi high-pass di kontroler · <b>Way 10: FAILED (xo=OK, delay=DENIED)',
    )
    // By now the slow reads are through as well, so a late reading would have had its chance to
    // cover the pushed status or values of the rows.
    await text(LIMITER_STATUS).toBe('synced')
    expect(await window.locator('.xo-rows .lc-status').allTextContents()).toEqual(Array(8).fill('APPLIED'))
    expect(await window.locator(row(7, '[name=crossoverLow]')).inputValue()).toBe('700')
    await held(CROSSOVER).toEqual({ low: 0, high: 100, order: 4 })
    // Group 9 has no row to show it, yet its crossover has been written.
    await held(CROSSOVER + 8).toEqual({ low: 800, high: 900, order: 4 })
  })

  test('only an applied edit goes back into the design, and only into its own group', async () => {
    await design([40, 500], [500, 2000], [2000, 18_000])
    // The push at Connect confirms what the design already says. It must not count as a change, or
    // the groups would be simulated again for nothing.
    const before = await changes()
    await connect()
    for (const index of [0, 1, 2]) await text(row(index)).toBe('APPLIED')
    expect(await changes()).toBe(before)
    device.heard.length = 0
    await enter(row(0, '[name=crossoverLow]'), '')
    expect(await window.locator(row(0, '[name=crossoverLow]')).inputValue()).toBe('40')
    // Unlike an emptied field, a typed 0 is a value: it is applied and means no high-pass.
    await enter(row(0, '[name=crossoverLow]'), '0')
    await text(row(0)).toBe('APPLIED')
    // The controller limits 30000 to 20000, so the row shows 20000. The design keeps its 18000,
    // because the edit was not applied as entered.
    await enter(row(2, '[name=crossoverHigh]'), '30000')
    await text(row(2)).toBe('FAILED (xo=CLAMPED, delay=OK)')
    expect(await window.locator(row(2, '[name=crossoverHigh]')).inputValue()).toBe('20000')
    // An edit of either field writes the crossover and the delay of its group, so two edits make
    // four writes. The emptied field made none.
    expect(writes()).toEqual([CROSSOVER, DELAY, CROSSOVER + 2, DELAY + 2])
    await enter(row(2, '[name=delayMs]'), '2')
    await text(row(2)).toBe('APPLIED')
    await held(CROSSOVER + 2).toMatchObject({ high: 20_000 })

    // The third group moves up to index 1, but output 1 still holds the removed group's 500 to
    // 2000 Hz. Choosing an order there changes the output with its own corners, and the group that
    // now has that index keeps 2000 to 18000.
    await window.evaluate(() => studio.removeDriverGroup(1))
    await window.locator(row(1, 'select')).selectOption('2')
    await held(CROSSOVER + 1).toEqual({ low: 500, high: 2000, order: 2 })
    await text(row(1)).toBe('APPLIED')
    expect(await cornersInDesign()).toEqual([
      [0, 500],
      [2000, 18_000],
    ])
  })

  test("a corner that a neighbour's handle reaches over is the one that a press on its dot moves", async () => {
    // 1180 and 1320 Hz lie so close on the graph that the two handles overlap, and the one drawn
    // later could take the press.
    await design([45, 1180], [1320, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    await drag('[data-group="0"][data-handle=high]', -40, 0)
    await window.mouse.up()
    await expect.poll(() => device.values.get(CROSSOVER)?.high).toBeLessThan(1000)
    // The neighbour's corner must not have moved along.
    await held(CROSSOVER + 1).toMatchObject({ low: 1320 })
  })

  test('a group that the assistant or another project has moved is held back, until it stands at its own output', async () => {
    await design([45, 1800], [1800, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    // Replaces the groups the way the assistant does. Each gets a high-pass at 1000 Hz, so a
    // wrongly sent group would show in its output.
    const send = (...labels: string[]) =>
      window.evaluate(async labels => {
        const groups = labels.map(label => ({
          label,
          driver: studio.newDriverGroup().driver,
          crossoverLow: 1000,
        }))
        await studio.applyDriverGroups(groups)
        return studio.driverGroups.length
      }, labels)
    device.heard.length = 0
    // A new first group pushes the others down by one. Sent by position, the corners of Way 1
    // would go to the output that feeds Way 2's driver.
    await send('SUB', '<b>Way 1', '<b>Way 2')
    await text('#toast').toMatch(
      /^✗ SUB, <b>Way 1, <b>Way 2: tidak dikirim\. Kontroler masih memakai urutan grup yang lama/,
    )
    // The row keeps the name of the group that its output was set for, and tells where that group
    // stands now.
    await text(row(1, 'td:nth-child(2)')).toBe('<b>Way 2 ⚠ sekarang grup 3 di desain')
    expect(writes()).toEqual([])
    // Without SUB both groups are back at their own outputs, so the same call now writes.
    await send('<b>Way 1', '<b>Way 2')
    await held(CROSSOVER + 1).toEqual({ low: 1000, high: 0, order: 4 })
    await text(row(1)).toBe('APPLIED')

    device.heard.length = 0
    // The ids of the two present groups and a spare one for a third.
    const ids = await window.evaluate(() => [...studio.driverGroups.map(({ id }) => id), 'another'])
    for (const labels of [
      ['SUB', '<b>Way 1', '<b>Way 2'],
      ['SUB', '<b>Way 1'],
    ]) {
      // Another project has the same ids, for other drivers.
      await window.evaluate(
        ([labels, ids]) => {
          // Ids are dealt out by position, so SUB carries the id that Way 1 had. Matching by id
          // alone would take these for the known groups and send them.
          studio.driverGroups = labels.map((label, i) => ({ ...studio.newDriverGroup(label), id: ids[i] }))
          studio.sendGroupCrossovers()
        },
        [labels, ids],
      )
      await text('#toast').toContain(`✗ ${labels.join(', ')}: tidak dikirim`)
    }
    expect(writes()).toEqual([])
  })

  test('what the device refuses is told where it was entered, also for an opened project', async () => {
    await design([45, 1800], [1800, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    device.mishap = () => ({ answer: DENIED })
    // The view is left, so a refusal shown in the row alone would go unseen. The notice has to
    // carry it.
    await window.evaluate(() => studio.switchView('reverse'))
    const low = window.locator('#revCrossoverList').getByLabel('XO Low').nth(1)
    await low.fill('2500')
    await low.press('Enter')
    await text('#toast').toBe('✗ <b>Way 2: FAILED (xo=DENIED, delay=DENIED)')
    const project = () => new File([JSON.stringify(studio.serializeProjectState())], 'project.json')
    // The function is put into the script as its source text, so it runs in the window. Called
    // here, it would find no studio, which is merely declared in this file.
    await window.evaluate(`applyLoadedProject((${project})())`)
    await text('#toast').toBe('✗ <b>Way 1, <b>Way 2: FAILED (xo=DENIED, delay=DENIED)')

    device.mishap = () => undefined
    // The refused 2500 left nothing behind that blocks a second try, which is confirmed and
    // reaches the output.
    await low.fill('2600')
    await low.press('Enter')
    await text('#toast').toBe('✓ <b>Way 2 XO Low: 2600Hz')
    await held(CROSSOVER + 1).toEqual({ low: 2600, high: 0, order: 4 })
  })

  test('no corner below 10 Hz is sent, and the notice appears where it was entered', async () => {
    await design([45, 1900], [1900, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    device.heard.length = 0
    // A dot meant for thousands reads as a decimal point, so 1.800 is 1.8 Hz. Sent as it stands,
    // it would all but remove the high-pass. A negative number is held back by the same rule.
    for (const [typed, stored] of [
      ['1.800', '1.8'],
      ['-1900', '-1900'],
    ]) {
      await window.evaluate(() => studio.switchView('simulation'))
      const low = window.getByLabel('XO Low(Hz)').nth(1)
      await low.fill(typed)
      await low.press('Enter')
      await text('#toast').toContain(`XO Low (Hz) berisi ${stored}`)
      await window.evaluate(() => studio.switchView('livecontrol'))
      // The row reads 3.000 as 3 and refuses it too, with its message in the row itself and not in
      // the notice.
      await enter(row(1, '[name=crossoverLow]'), '3.000')
      await text(row(1)).toMatch(/^tidak dikirim: XO Low \(Hz\) berisi 3,/)
    }
    expect(writes()).toEqual([])
  })

  test('groups of a mode that is switched off, or that no simulation takes, are not sent, though their rows still write', async () => {
    await design([45, 500], [500, null])
    const mode = window.locator('#mwEnabled')
    await mode.evaluate((box: HTMLInputElement) => box.click())
    await connect()
    // The status is "synced" and not "APPLIED": the row has been read, and nothing was pushed
    // because the mode is off.
    await text(row(1)).toBe('synced')
    // Opening a project sends its groups when they count. With the mode off it must stay silent as
    // well.
    await window.evaluate(() => {
      const file = new Blob([JSON.stringify(studio.serializeProjectState())])
      return studio.applyLoadedProject(file)
    })
    await mode.evaluate((box: HTMLInputElement) => box.click())
    await enter(row(1, '[name=delayMs]'), '3')
    await text(row(1)).toBe('APPLIED')
    expect(writes()).toEqual([CROSSOVER + 1, DELAY + 1])
    // The row sends the crossover that its output had, 30 Hz, along with the new delay. The 500 Hz
    // of the design must not slip in with it.
    await held(CROSSOVER + 1).toEqual({ low: 30, high: 0, order: 4 })
    expect((await cornersInDesign())[1]).toEqual([500, null])

    device.heard.length = 0
    await window.evaluate(() => {
      const project = studio.serializeProjectState()
      // Without this value the driver can't be simulated, so the opened project's groups are not
      // pushed, though the mode is on.
      Object.assign(project.multiWay!.groups![0].driver, { Sd: null })
      return studio.applyLoadedProject(new Blob([JSON.stringify(project)]))
    })
    await text('#mwStatus').toContain('driver-nya kurang field: Sd')
    await enter(row(1, '[name=delayMs]'), '4')
    await held(DELAY + 1).toEqual({ delay: 4 })
    // The two writes belong to the row's edit; the opened project added none.
    expect(writes()).toEqual([CROSSOVER + 1, DELAY + 1])
  })

  test('Connect leaves an empty corner empty, and an added group begins with a high-pass', async () => {
    await design([null, 500], [500, null])
    await connect()
    for (const index of [0, 1]) await text(row(index)).toBe('APPLIED')
    const corners = [
      [null, 500],
      [500, null],
    ]
    // The controller holds 0 for a missing corner, but what comes back must not turn the null of
    // the design into a 0.
    expect(await cornersInDesign()).toEqual(corners)
    // The last group has no low-pass, told once by null and once by 0. In both cases the added
    // group must start at 5000 Hz and not without a high-pass.
    for (const none of [null, 0]) {
      await design([null, 500], [500, none])
      await window.evaluate(() => studio.addDriverGroup())
      expect((await cornersInDesign()).at(-1)).toEqual([5000, null])
    }
  })

  test('the mode sends nothing when it is ticked, and says so until Send; a group that is added then is sent', async () => {
    // There is no design at Connect, so the controller keeps its own crossovers. What follows is
    // about groups that turn up afterwards.
    await connect()
    await text(row(3)).toBe('synced')
    // The controller holds the first one's crossover already.
    await design([30, 0], [500, 1900])
    await text('#toast').toMatch(/^⚠ Kontroler tetap memakai crossover-nya sendiri/)
    await text(row(1, 'td:nth-child(2)')).toBe('<b>Way 2')
    // The first output already agrees with its group, so the second one alone is waiting.
    await text('#statusPill').toBe('● <b>Way 2 menunggu: Live Control → Send')
    const tick = () => window.evaluate(() => document.getElementById('mwEnabled')!.click())
    // Switching the mode off ends the waiting, and switching it on again must not send either.
    await tick()
    await text('#statusPill').toBe('● Ready')
    await tick()
    expect(writes()).toEqual([])
    // The fifth has no row yet.
    for (const output of [2, 3, 4]) {
      await window.evaluate(() => document.getElementById('mwAddGroup')!.click())
      await text(row(output)).toBe('APPLIED')
    }
    await text(row(2, 'td:nth-child(2)')).toBe('HF')
    // The new group begins where the one before it ends, at 1900 Hz.
    await held(CROSSOVER + 2).toEqual({ low: 1900, high: 0, order: 4 })
    // Compared as a set, because the order and number of writes don't matter here. Outputs 0 and 1
    // must be missing: adding a group doesn't send the ones that wait.
    expect(new Set(writes())).toEqual(
      new Set([2, 3, 4].flatMap(output => [CROSSOVER + output, DELAY + output])),
    )
    await press('Send')
    await held(CROSSOVER + 1).toEqual({ low: 500, high: 1900, order: 4 })
    await text('#statusPill').toBe('● Ready')
  })

  test('groups in which nobody has entered anything are neither sent nor waiting; then all are', async () => {
    const tick = () => window.evaluate(() => document.getElementById('mwEnabled')!.click())
    // Ticked with an empty list, the mode brings groups of its own, LF and HF, which nobody has
    // chosen.
    await tick()
    await connect()
    for (const index of [0, 1]) await text(row(index)).toBe('synced')
    await tick()
    // Clears the notice, so that the check below can't be decided by an old text.
    await window.evaluate(() => (document.getElementById('toast')!.textContent = ''))
    await tick()
    await text('#toast').not.toContain('Kontroler')
    await text('#statusPill').toBe('● Ready')

    // One entered value turns the untouched groups into a design, and then both wait, not just the
    // edited one.
    await window.evaluate(() => studio.updateDriverGroupField(1, 'driver.Fs', 60, true))
    await text('#statusPill').toBe('● LF +1 menunggu: Live Control → Send')
    // The woofer's output must not get the horn's corners.
    await window.evaluate(() => {
      // HF moves from output 1 to output 0 and then gets a new high-pass. Until the outputs are
      // assigned anew, sending it would reach the woofer's output.
      studio.removeDriverGroup(0)
      studio.addDriverGroup()
      studio.updateDriverGroupField(0, 'crossoverLow', 1600, true)
    })
    await text('#toast').toContain('urutan grup yang lama')
    expect(writes()).toEqual([])
    // A new connection assigns the outputs in the present order, and now the groups are sent.
    await press('Disconnect')
    await connect()
    await held(CROSSOVER).toEqual({ low: 1600, high: 5000, order: 4 })
    await held(CROSSOVER + 1).toEqual({ low: 5000, high: 5000, order: 4 })
  })

  test('groups that could not be simulated yet have their outputs too when the assistant reverses them', async () => {
    await window.evaluate(() => document.getElementById('mwEnabled')!.click())
    await connect()
    for (const index of [0, 1]) await text(row(index)).toBe('synced')
    await window.evaluate(() => {
      // A Vas of 0 keeps the groups from being simulated. Their places at the outputs must be
      // known all the same, or the reversed order would pass for a new design.
      studio.updateDriverGroupField(0, 'driver.Vas', 0, true)
      return studio.applyDriverGroups(studio.driverGroups.toReversed())
    })
    await text('#toast').toContain('urutan grup yang lama')
    expect(writes()).toEqual([])
  })

  test('the first value that is tuned makes a design of untouched groups, as their outputs hold it', async () => {
    for (const [output, low, high] of [
      [0, 45, 1700],
      [1, 1700, 6000],
      [2, 6000, 0],
    ])
      Object.assign(device.values.get(CROSSOVER + output)!, { low, high })
    const tick = () => window.evaluate(() => document.getElementById('mwEnabled')!.click())
    const reconnect = async () => {
      await press('Disconnect')
      await connect()
    }
    // The corners with which untouched groups begin. They differ from what the outputs hold, so it
    // shows which of the two the design has.
    const start = [
      [null, 500],
      [500, 5000],
      [5000, null],
    ]
    await tick()
    await connect()
    // Another visit begins with as many.
    await window.evaluate(() => document.getElementById('mwAddGroup')!.click())
    // Switches the mode off with three untouched groups in the list. The ticks and the loading
    // that follow must not make them count as chosen.
    await tick()
    // So does one from a file that was saved without it.
    await window.evaluate(() => {
      const file = new Blob([JSON.stringify(studio.serializeProjectState())])
      return studio.applyLoadedProject(file)
    })
    await tick()
    await text(row(2)).toBe('synced')
    await reconnect()
    await text(row(2)).toBe('synced')
    // Refused, in part and whole.
    device.mishap = ({ type, paramId }) => type === WRITE && paramId === CROSSOVER + 2 && { answer: DENIED }
    // The crossover is refused and the delay is accepted. An edit applied by half makes no design,
    // so the start corners stay.
    await enter(row(2, '[name=crossoverLow]'), '7000')
    await text(row(2)).toBe('FAILED (xo=DENIED, delay=OK)')
    expect(await cornersInDesign()).toEqual(start)
    // One that can't be read keeps its start value from being sent.
    device.mishap = ({ type, paramId }) => type === READ && paramId === DELAY + 1 && { answer: DENIED }
    // The row is applied, but the delay of output 1 can't be read at this moment, so the outputs
    // can't be taken over as a whole.
    await enter(row(0, '[name=crossoverHigh]'), '1800')
    await text(row(0)).toBe('APPLIED')
    device.mishap = () => undefined
    const before = await changes()
    await enter(row(1, '[name=delayMs]'), '0.35')
    // Taken from the outputs: 45, 1700 and 6000 were set at the top and 1800 came from the row.
    // The third output's high corner of 0 becomes null.
    const tuned = [
      [45, 1800],
      [1700, 6000],
      [6000, null],
    ]
    await expect.poll(cornersInDesign).toEqual(tuned)
    // Unlike the push at Connect in an earlier test, this one does change the design, so the
    // groups have to be simulated anew.
    expect(await changes()).toBeGreaterThan(before)
    expect(await window.evaluate(() => studio.driverGroups.map(({ delayMs }) => delayMs))).toEqual([
      0, 0.35, 0,
    ])
    await text('#statusPill').toBe('● HF menunggu: Live Control → Send')
    device.heard.length = 0
    await reconnect()
    await text(row(2)).toBe('APPLIED')
    // The controller's side of the same corners, with null turned back into 0.
    expect([0, 1, 2].map(output => device.values.get(CROSSOVER + output))).toMatchObject(
      tuned.map(([low, high]) => ({ low: low ?? 0, high: high ?? 0 })),
    )
    await text('#statusPill').toBe('● Ready')
    // The venue's cabinet gives way to a design from a file, in this window as in a new one, but to no undone step.
    expect(
      await window.evaluate(async () => {
        // The file is made first, from the tuned design. The undo step must leave the groups as
        // they are, and loading the file must end their time as first drivers.
        const file = new Blob([JSON.stringify(studio.serializeProjectState())])
        studio.pushAiUndoSnapshot()
        await studio.restoreAiUndoSnapshot()
        const isStillFirst = studio.areFirstDrivers()
        await studio.applyLoadedProject(file)
        return [isStillFirst, studio.areFirstDrivers()]
      }),
    ).toEqual([true, false])
  })

  test.each([
    ['was tuned to the start values', ['1', '0'], 0],
    ['was sent at its limit', ['140'], 100],
  ])('what %s is a design too, which the next controller gets', async (_, entries, delayMs) => {
    // The outputs already hold the start corners, so the values alone can't tell the design from
    // untouched groups. What counts is that somebody has entered something.
    Object.assign(device.values.get(CROSSOVER)!, { low: 0, high: 500 })
    Object.assign(device.values.get(CROSSOVER + 1)!, { low: 500, high: 5000 })
    await window.evaluate(() => document.getElementById('mwEnabled')!.click())
    await connect()
    await text(row(1)).toBe('synced')
    // In the first case 1 is followed by 0, which ends on the start value. In the second, 140 is
    // more than the controller takes.
    for (const entry of entries) await enter(row(1, '[name=delayMs]'), entry)
    // The limited value was not applied as entered, so this case presses Send before the design is
    // expected to hold 100.
    if (delayMs) await press('Send')
    const designed = () => window.evaluate(() => studio.designedGroups().map(group => group.delayMs))
    await expect.poll(designed).toEqual([0, delayMs])
    await press('Disconnect')
    // Fresh values play the next controller. Its output 1 starts at 30 Hz with no low-pass, so 500
    // to 5000 can only come from the design.
    device.values = startValues()
    await connect()
    await held(CROSSOVER + 1).toMatchObject({ low: 500, high: 5000 })
  })

  test('groups that the assistant replaces take no half-typed number', async () => {
    await design([45, 1800], [1800, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    // Hands the groups over as the assistant does, with nothing changed but the second one's
    // high-pass.
    const resend = (crossoverLow: number) =>
      window.evaluate(async crossoverLow => {
        const [woofer, horn] = studio.driverGroups
        await studio.applyDriverGroups([woofer, { ...horn, crossoverLow }])
      }, crossoverLow)
    await resend(1800)
    await window.evaluate(() => studio.switchView('simulation'))
    // Half typed in the card when the groups are replaced. As the card goes, the 2 must not be
    // entered into the new group.
    await window.getByLabel('XO Low(Hz)').nth(1).fill('2')
    await resend(1900)
    await held(CROSSOVER + 1).toEqual({ low: 1900, high: 0, order: 4 })
    expect(await cornersInDesign()).toEqual([
      [45, 1800],
      [1900, null],
    ])

    // Typed as it stood, which the browser calls no change.
    await window.evaluate(() => studio.switchView('livecontrol'))
    const low = window.locator(row(1, '[name=crossoverLow]'))
    // After this the field must no longer count as being typed in, or the next value from outside
    // would be kept out of it.
    await low.fill('1900')
    await low.press('Enter')
    await resend(2000)
    await expect.poll(() => low.inputValue()).toBe('2000')
    // Typed and left focused this time. The group is replaced meanwhile, so leaving the field must
    // show 2100 and not enter the old 2000.
    await low.fill('2000')
    await resend(2100)
    await text(row(1)).toBe('APPLIED')
    await low.blur()
    expect(await low.inputValue()).toBe('2100')
  })

  test('the edit of a group that has left during the reading is not sent, and changes no other group', async () => {
    await design([45, 1800], [1800, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    // An edit reads the output before it writes, and this delay holds the reading open long enough
    // for the groups to be exchanged.
    device.mishap = () => ({ delayMs: 300 })
    await window.evaluate(() => {
      // A copy from before the edit: the same ids, but different objects. When the reading is
      // done, the edited group is no longer in the design, although one with its id is.
      const opened = structuredClone(studio.driverGroups)
      studio.updateDriverGroupField(1, 'crossoverLow', '900', true)
      studio.driverGroups = opened
      studio.renderDriverGroups()
    })
    await text(row(1)).toBe('synced')
    expect([device.values.get(CROSSOVER + 1)?.low, await cornersInDesign()]).toEqual([
      1800,
      [
        [45, 1800],
        [1800, null],
      ],
    ])
  })

  test('on a wide screen a handle stays under the pointer, and its last place is written', async () => {
    // A graph that is scaled to a wide screen has to convert pointer pixels into its own units,
    // and a mistake there would let the handle run away from the pointer.
    await window.setViewportSize({ width: 1900, height: 900 })
    await design([40, 500], [900, null])
    await connect()
    device.mishap = () => ({ delayMs: 60 })
    const handle = '[data-group="1"][data-handle=high]'
    const pointer = await drag(handle, -150, 30)
    await window.mouse.up()
    await text(row(1)).toBe('APPLIED')
    // With a precision of 0, the centre may be off by less than half a pixel.
    await expect.poll(async () => (await centreOf(window.locator(handle))).x).toBeCloseTo(pointer.x, 0)
    // The field gives the corner as the view rounds it. The design and the controller must hold
    // the same number.
    const shown = Number(await window.locator(row(1, '[name=crossoverHigh]')).inputValue())
    await expect.poll(async () => (await cornersInDesign())[1]).toEqual([900, shown])
    await held(CROSSOVER + 1).toEqual({ low: 900, high: shown, order: 4 })
    await window.setViewportSize({ width: 1440, height: 900 })
  })

  test("an edit in a group's card reaches the device, and its copy-back leaves the typing alone", async () => {
    await design([40, 500], [500, null])
    await connect()
    await window.evaluate(() => studio.switchView('simulation'))
    const [low, high] = ['XO Low(Hz)', 'XO High(Hz)'].map(label => window.getByLabel(label).first())
    device.mishap = () => ({ delayMs: 500 })
    // Moving on to the next field enters the 55, and its slow reply arrives while that field is
    // being typed in.
    await low.fill('55')
    await high.fill('4')
    // The half-typed 4 is not taken along: the high corner goes out as the 500 that the design
    // holds.
    await held(CROSSOVER).toEqual({ low: 55, high: 500, order: 4 })
    await text(row(0)).toBe('APPLIED')
    // Continues the 4 to 450. This works only if the copy-back left the text, the focus and the
    // caret in the field.
    await window.keyboard.type('50')
    await window.keyboard.press('Enter')
    await held(CROSSOVER).toEqual({ low: 55, high: 450, order: 4 })
    await text('.xo-legend > span').toBe(
      'Sum (actual — Simulation combinedSPL, includes delay/polarity/position)',
    )
  })
})

describe("a tweeter's output keeps its high-pass until someone presses Send", () => {
  // Makes a way of entering the second group's corner in the given view. Enter submits it while
  // the view stays open, so the notice has to appear there.
  const corner = (view: 'simulation' | 'reverse', label: string) => async (hertz: string) => {
    await window.evaluate(view => {
      studio.switchView(view)
      // Reverse fills its fields 80 ms after it is shown, and would do so in the middle of the typing.
      return new Promise(filled => setTimeout(filled, 100))
    }, view)
    const field = window.locator(`#view-${view}`).getByLabel(label).nth(1)
    await field.fill(hertz)
    await field.press('Enter')
  }
  const resend = (hertz: string) =>
    window.evaluate(async crossoverLow => {
      const [woofer, horn] = studio.driverGroups
      await studio.applyDriverGroups([woofer, { ...horn, crossoverLow }])
    }, Number(hertz))
  // Yields a handle to a project that stays in the window. The state is cloned first, so that
  // changing the corner leaves the running design alone.
  const saved = (hertz: string) =>
    window.evaluateHandle(hertz => {
      const project = structuredClone(studio.serializeProjectState())
      project.multiWay!.groups![1].crossoverLow = Number(hertz)
      return project
    }, hertz)

  // The ways in which the second group's high-pass can change. The table test below runs once for
  // each and expects the same protection.
  const HANDS: Record<string, (hertz: string) => Promise<unknown>> = {
    "the group's card": corner('simulation', 'XO Low(Hz)'),
    'the chart': async hertz => {
      // The evaluation returns the promise of the simulation, so the chart has its lines before
      // the pixels are asked for.
      await window.evaluate(() => {
        studio.switchView('simulation')
        return studio.simulateMultiway()
      })
      await window.locator('#mwXoDragToggle').check()
      const chart = window.locator('#cMultiwaySPL')
      await chart.scrollIntoViewIfNeeded()
      const { x, y, height } = (await chart.boundingBox())!
      // Two stops: the button goes down on the line at 1900 Hz and is released at the new
      // frequency. The chart's own scale turns hertz into pixels.
      for (const line of [1900, Number(hertz)]) {
        const right = await window.evaluate(`mwChart.scales.x.getPixelForValue(${line})`)
        await window.mouse.move(x + Number(right), y + height / 2)
        if (line === 1900) await window.mouse.down()
      }
      await window.mouse.up()
      await window.locator('#mwXoDragToggle').uncheck()
    },
    Reverse: corner('reverse', 'XO Low'),
    "Live Control's field": hertz => enter(row(1, '[name=crossoverLow]'), hertz),
    'the assistant': resend,
    "the assistant's undo": async hertz => {
      // Puts the changed project on the undo stack as if it were the earlier state, so that
      // undoing it moves the corner.
      const before = await saved(hertz)
      await window.evaluate(project => {
        studio.__aiUndoStack = [project]
        return studio.restoreAiUndoSnapshot()
      }, before)
    },
    'a project': async hertz => {
      const file = await saved(hertz)
      await window.evaluate(project => studio.applyLoadedProject(new Blob([JSON.stringify(project)])), file)
    },
    Connect: async hertz => {
      // The output still holds 1900 Hz from the connection before, and this Connect brings a
      // design with another corner.
      await press('Disconnect')
      await design([45, 1900], [Number(hertz), null])
      await connect()
    },
  }

  test.each(Object.entries(HANDS))('%s', async (hand, set) => {
    await design([45, 1900], [1900, null])
    await connect()
    await text(row(1)).toBe('APPLIED')
    const before = { low: 1900, high: 0, order: 4 }
    // A line on the chart can't be dragged to 0.
    const corners = hand === 'the chart' ? ['500'] : ['500', '0']
    for (const hertz of corners) {
      // Empties the notice, so that the message of the previous round can't satisfy this one.
      await window.evaluate(() => studio.toast(''))
      await set(hertz)
      // The message must name the held corner and the wanted one. The word boundary keeps "0 Hz"
      // from being found inside "1900 Hz".
      const bothCorners = new RegExp(`1900 Hz.*\\b${hertz} Hz`)
      await text('#toast').toMatch(bothCorners)
      await text(row(1)).toMatch(bothCorners)
      // Read at once and not polled: the warning is up, and the output must be unchanged at that
      // moment.
      expect(device.values.get(CROSSOVER + 1)).toEqual(before)
      await text('#statusPill').toBe('● <b>Way 2 menunggu: Live Control → Send')
    }
    await window.evaluate(() => studio.switchView('livecontrol'))
    await press('Send')
    await text(row(1)).toBe('APPLIED')
    // Send is the consent: the last corner goes out, which is 0 for the hands that can enter it.
    // Then the button goes.
    expect(device.values.get(CROSSOVER + 1)).toEqual({ ...before, low: Number(corners.at(-1)) })
    expect(await window.getByRole('button', { name: 'Send', exact: true }).count()).toBe(0)
    await text('#statusPill').toBe('● Ready')
  })
})

describe('dynamics and limiter', () => {
  test('a knob writes its own field alone, and a node once at the end of its drag', async () => {
    // Odd values in fields that the test doesn't touch. The comparison with the whole band shows
    // that writing one knob brings none of them into line.
    const band = Object.assign(device.values.get(DYNAMICS + 1)!, { hz: 503, range: -9.25 })
    const before = { ...band }
    await connect()
    await press('Band 2')
    await window.getByLabel('ATTACK').fill('20.5')
    await window.getByLabel('Band Active').check()
    // "Band Active" is the reverse of what the controller keeps, so ticking it writes a bypassed
    // of 0.
    await held(DYNAMICS + 1).toEqual({ ...before, attack: 20.5, bypassed: 0 })

    // The drag goes far past the corner of the graph, so the node stops at its limits, 16 Hz and
    // 18 dB.
    await drag('.dyn-view [data-band="0"]', -400, -350)
    await text('.dyn-knobs [name=gainDb] + output').toBe('18.0dB')
    // The knob shows the new gain with the button still down, and nothing has been sent. An EQ
    // handle, by contrast, writes as it moves.
    expect(writes()).not.toContain(DYNAMICS)
    await window.mouse.up()
    await text(BAND_STATUS).toBe('band 1 APPLIED')
    await held(DYNAMICS).toMatchObject({ hz: 16, gain: 18 })
    expect(writes()).toEqual([DYNAMICS + 1, DYNAMICS + 1, DYNAMICS])
  })

  test("a band's failure stays in the status until that band is applied", async () => {
    await connect()
    device.mishap = ({ type, paramId }) => type === WRITE && paramId === DYNAMICS && { answer: DENIED }
    await window.getByLabel('Band Active').check()
    await text(BAND_STATUS).toBe('band 1 FAILED (DENIED)')
    await press('Band 2')
    await window.getByLabel('Band Active').check()
    // Band 2's success is added to band 1's failure and doesn't cover it.
    await text(BAND_STATUS).toBe('band 1 FAILED (DENIED) · band 2 APPLIED')
    device.mishap = () => undefined
    await press('Band 1')
    await window.getByLabel('Band Active').uncheck()
    // With band 1 applied, the failure is gone, and so is the older message of band 2.
    await text(BAND_STATUS).toBe('band 1 APPLIED')
  })

  test("the limiter's newest edit decides its status, an emptied field is no 0, and a refused value goes", async () => {
    await connect()
    // Both edits of the limiter are made before the first reply, so the status has two results to
    // choose from.
    device.mishap = () => ({ delayMs: 600 })
    await enter('.dyn-limiter [name=thresholdDb]', '-6')
    await enter('.dyn-limiter [name=releaseMs]', '')
    // Its reply comes after that of the limiter.
    await window.getByLabel('Band Active').check()
    await text(BAND_STATUS).toBe('band 1 APPLIED')
    await text(LIMITER_STATUS).toBe('APPLIED')
    expect(await window.locator('.dyn-limiter [name=releaseMs]').inputValue()).toBe('80')
    // The emptied release field wrote no 0: the limiter keeps 80 and has taken the -6.
    await held(LIMITER).toEqual({ threshold: -6, release: 80, bypassed: 0 })

    device.mishap = ({ type }) => type === WRITE && { answer: DENIED }
    await enter('.dyn-limiter [name=thresholdDb]', '-2')
    await text(LIMITER_STATUS).toBe('FAILED (DENIED)')
    // The refused -2 gives way to the value that the controller still holds.
    expect(await window.locator('.dyn-limiter [name=thresholdDb]').inputValue()).toBe('-6')
  })

  test("the Audio Sim's noise draws both traces and moves a meter", async () => {
    // Far below the level of the noise, so the second band works without pause and its meter
    // settles on a steady figure.
    Object.assign(device.values.get(DYNAMICS + 1)!, { bypassed: 0, threshold: -200 })
    await connect()
    await window.evaluate(() => studio.playNoise('pink'))
    await text('#lc_rta_label').toMatch(/^playing: Pink Noise/)
    await text('.dyn-meter.active .num').toBe('-6.0 dB')
    // The points are separated by spaces, so a space in the attribute means that a trace has more
    // than one point.
    expect(await window.locator('.lc-trace[points*=" "]').count()).toBe(2)
    await window.evaluate(() => studio.stopAllAudio())
    await text('#lc_rta_label').toBe('loaded, not playing -- press Play in the Audio Sim tab')
  })
})

test('on a phone all three graphs fit and follow a finger that has rested', async () => {
  await window.setViewportSize({ width: 390, height: 844 })
  await connect()
  // As wide as the viewport: nothing sticks out to the side, which would make the page scroll
  // sideways.
  expect(await window.evaluate(() => document.documentElement.scrollWidth)).toBe(390)
  const { swipe } = await fingerOn(window)
  for (const [handle, paramId] of [
    ['[data-band=cabinet_eq_band_3].lc-hit', BAND_3],
    ['[data-group="3"][data-handle=low]', CROSSOVER + 3],
    ['.dyn-view [data-band="2"]', DYNAMICS + 2],
  ] as const) {
    // A finger that moves on at once belongs to the page. It scrolls, and the handle under it must
    // keep its value.
    await swipe(await centreOf(window.locator(handle)), 20, -90)
    // Measured again, because the swipe has scrolled the page.
    const { x, y } = await centreOf(window.locator(handle))
    expect(device.values.get(paramId)).toEqual(startValues().get(paramId))
    // The finger lands 9 pixels beside the centre and rests 400 ms before it moves. The handle
    // must follow by 40 pixels and not jump under the finger, which would make it 49.
    await swipe({ x: x + 9, y }, 40, -40, 400)
    // A precision of -0.5 allows a difference below about 1.6 pixels, half of 10 to the power 0.5.
    await expect.poll(async () => (await centreOf(window.locator(handle))).x - x).toBeCloseTo(40, -0.5)
    await held(paramId).not.toEqual(startValues().get(paramId))
  }
  await window.setViewportSize({ width: 1440, height: 900 })
})

/** A second of 1 kHz as 8-bit WAV. */
function toneFile(): Buffer {
  const header = '52494646641f000057415645666d74201000000001000100401f0000401f00000100080064617461401f0000'
  // A cycle takes 8 samples. They swing between 28 and 228, so they fit a byte without wrapping
  // around.
  const samples = Uint8Array.from({ length: 8000 }, (_, i) => 128 + 100 * Math.sin((Math.PI * i) / 4))
  return Buffer.concat([Buffer.from(header, 'hex'), samples])
}

test('the preview editor has pass filters and a test signal of its own', async () => {
  // The call returns a function that ends the view. A function can't leave the window, so a handle
  // is kept and called at the end.
  const unmount = await window.evaluateHandle(() =>
    studio.renderEqView(document.getElementById('lc_cabinet_eq_mount')!, 'VIZ-001'),
  )
  await press('+ HPF')
  await text('.eq-bands .selected').toMatch(/1\s*HPF\s*80 Hz/)
  // A pass filter has no gain, so its field is left out and not just disabled.
  expect(await window.locator('.eq-detail [name=gain_db]').count()).toBe(0)
  await enter('.eq-detail [name=freq_hz]', '1500')
  await text(EQ_STATE).toBe('PREVIEWED (not applied to any VIZ)')

  // A file without audio must be reported, and the editor must still take the good one that
  // follows. Its name holds a tag that has to appear as text.
  await pickFile('📂 Load test signal', 'broken.wav', 'no audio')
  await text('.eq-editor .bar > .note').toMatch(/^load failed: ./)
  await pickFile('📂 Load test signal', '<i>tone.wav', toneFile())
  await text('.eq-editor .bar > .note').toBe(
    'TEST SIGNAL (local playback): <i>tone.wav -- not live device audio',
  )
  const trace = () => window.locator('.lc-trace').getAttribute('points')
  await press('▶ Play')
  // While the tone plays, the trace has points. After Stop it must be empty, not frozen at its
  // last shape.
  await expect.poll(trace).toMatch(/,\d\d\.\d /)
  await press('■ Stop')
  expect(await trace()).toBe('')
  await unmount.evaluate(end => end())
})

test('the profile card edits the shared profile, spares a focused field and keeps its summary', async () => {
  await text('#lc_syncEqSummary').toBe('Belum ada desain yang dimuat.')
  await enter('#lc_syncDelay', '600')
  // Without a loaded design there is no output to take the delay, so the field goes back to 0.
  expect(await window.locator('#lc_syncDelay').inputValue()).toBe('0')
  await window.locator('#lc_importArrayDesign').click()
  await text('#lc_syncStatus').toMatch(/^Desain dimuat: \d+ output virtual\./)
  // Selecting by index returns the values of the chosen options. The id is needed below to address
  // the same output.
  const [outputId] = await window.locator('#lc_syncOutputSel').selectOption({ index: 1 })
  await enter('#lc_syncDelay', '2.5')
  await window.locator('#lc_syncPolarity').check()
  await window.locator('#lc_syncMute').check()
  // Filled but not entered, so the field keeps the focus during the language change and the
  // profile update that follow.
  await window.locator('#lc_syncGain').fill('-3')
  const profile = await window.evaluate(id => {
    // Changing the language redraws the card, and so does the filter that is set from outside.
    // Both happen with the gain still half typed.
    studio.toggleLanguage()
    return studio.QuorselSystemSync.setOutputEq(id, [
      { type: 'peaking', freq: 100, gainDb: 1, q: 1, bypass: false },
    ])
  }, outputId)
  // What was entered is in the shared profile. The gain is still 0 there, while the field goes on
  // showing the typed -3.
  expect(profile).toMatchObject({ delayMs: 2.5, polarityInverted: true, mute: true, gainDb: 0 })
  expect(await window.locator('#lc_syncGain').inputValue()).toBe('-3')
  // Back to the first language, in which the summary below is expected.
  await window.evaluate(() => studio.toggleLanguage())
  await text('#lc_syncEqSummary').toContain('kabinet · 1 filter EQ bersama.')
  expect(await window.locator('#lc_syncOutputSel').inputValue()).toBe(outputId)
  // Goes to another output and back: the polarity box has to show the chosen output's own setting
  // and not the one seen last.
  for (const [output, isInverted] of [[{ index: 0 }, false] as const, [outputId, true] as const]) {
    await window.locator('#lc_syncOutputSel').selectOption(output)
    expect(await window.locator('#lc_syncPolarity').isChecked()).toBe(isInverted)
  }
})
