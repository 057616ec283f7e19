/*
 * Checks that traces outlive the page: they are captured or imported in the page, kept in its
 * IndexedDB database, and shown again after a reload or in a second window. The tests compare the
 * labels in the visible list and the contents of `Meas.traces`. One window serves the whole
 * sequence, so later tests count on the list that earlier ones left. `inDatabase` waits for or
 * alters the stored records, and `reloadAfter` ends the page right after a piece of work, to show
 * that the work was kept all the same.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { exampleTrace } from '../../../app/measurement/traces/example-trace'
import type { MeasTrace } from '../../../app/measurement/traces/trace'
import { hasStarted, openWindow } from '../open-window'
import { measuring } from './measuring'
import { installStandInHost } from './stand-in-hosts'

const { window, close } = await openWindow({ query: '?host=desktop', before: installStandInHost })
afterAll(close)
const { ask, openTab } = measuring(window)

const button = (page: Page, name: string) =>
  page.locator('#meas-root').getByRole('button', { name, exact: true })
const tracesOf = async (page: Page): Promise<MeasTrace[]> =>
  JSON.parse(await page.evaluate('JSON.stringify(Meas.traces)'))
const labelsOf = (page: Page) =>
  page
    .locator('#meas-tf-traceList input[type=text]')
    .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))

async function importTraces(page: Page, ...traces: MeasTrace[]): Promise<void> {
  const buffer = Buffer.from(JSON.stringify(traces))
  await page.setInputFiles('#meas-traceFile', { name: 't.json', mimeType: 'application/json', buffer })
}

/** Works on the `store` of records, after all that the page has written there. */
const inDatabase = (work = '') =>
  ask(`new Promise(done => {
    indexedDB.open('quorsel-live-traces').onsuccess = ({ target: { result } }) => {
      const store = result.transaction('records', 'readwrite').objectStore('records')
      ${work}
      store.transaction.oncomplete = done
    }
  })`)

/** Ends the page in the same task as the work that is given. */
async function reloadAfter(work: string): Promise<void> {
  // An empty piece of work: read-write transactions on one store run in the order they were made,
  // so when this one completes, the page's earlier writes are done.
  await inDatabase()
  // The wait for `load` starts before the reload, or the event could be missed. The reload may
  // destroy the context in which `ask` is still waiting, and that rejection is expected.
  await Promise.all([window.waitForEvent('load'), ask(`${work}; location.reload()`).catch(() => {})])
  await hasStarted(window)
  await window.click('#a3d-modeMeas')
}

test('what was captured, named, ticked and pinned is back after a page that ended at once', async () => {
  await window.click('#a3d-modeMeas')
  await openTab('tf')
  await ask("measRefreshInputs().then(() => measSelectRefDevice('mac:X1'))")
  await expect.poll(() => ask('measFindDelay(), Meas.mics[0].delayMs')).toBeCloseTo(1, 1)
  await button(window, '+ Capture trace').click()
  await importTraces(window, exampleTrace({ label: 'Balkon', delayMs: 12 }))
  await expect.poll(() => labelsOf(window)).toEqual(['Mic 1 · Trace 1', 'Balkon'])
  await window.locator('#meas-tf-traceList input[type=text]').first().fill('FOH')
  await window.keyboard.press('Enter')
  await openTab('align')
  await window.getByTitle('Jadikan acuan (referensi)').first().click()
  await window.locator('#meas-align-rows').getByTitle('Ikut dihitung').last().uncheck()
  await window.locator('#meas-traceRegistry-rows [placeholder=y]').first().fill('1.2')
  await window.keyboard.press('Enter')

  const kept = await tracesOf(window)
  expect(kept).toMatchObject([
    { label: 'FOH', alignInclude: true, micPosM: { y: 1.2 } },
    { label: 'Balkon', alignInclude: false },
  ])
  // The capture and the reload share one task, so the page gets no later turn in which to save the
  // third trace.
  await reloadAfter('measCaptureTrace()')
  await expect.poll(() => labelsOf(window)).toEqual(['FOH', 'Balkon', 'Mic 1 · Trace 3'])
  expect((await tracesOf(window)).slice(0, 2)).toEqual(kept)
  expect(await ask('Meas.alignReference')).toBe(1)
})

test('two windows show one list, and a trace that either has deleted stays deleted', async () => {
  const other = await window.context().newPage()
  await other.goto(window.url())
  await hasStarted(other)
  await other.click('#a3d-modeMeas')
  await expect.poll(() => labelsOf(other)).toEqual(['FOH', 'Balkon', 'Mic 1 · Trace 3'])

  // Both give the next number at the same time.
  await Promise.all(
    [window, other].map((page, i) => importTraces(page, exampleTrace({ label: `Window ${i}` }))),
  )
  for (const page of [window, other])
    await expect
      .poll(async () => (await labelsOf(page)).sort())
      .toEqual(['Balkon', 'FOH', 'Mic 1 · Trace 3', 'Window 0', 'Window 1'])
  // Five traces with five different ids: the two imported at once must not have taken the same
  // number.
  expect(new Set((await tracesOf(other)).map(({ id }) => id)).size).toBe(5)

  // One window deletes trace 2 while the other renames it. Whichever comes first, the rename must
  // not bring it back, so four are left.
  await Promise.all([ask('Meas.removeTrace(2)'), other.evaluate("Meas.renameTrace(2, 'Balkon L')")])
  await other.evaluate(
    "Meas.renameTrace(1, 'FOH L'); Meas.alignSetInclude(1, false); Meas.alignSetReference(3)",
  )
  await expect
    .poll(async () => (await tracesOf(window))[0])
    .toMatchObject({ label: 'FOH L', alignInclude: false })
  await expect.poll(() => ask('Meas.alignReference')).toBe(3)
  await expect.poll(async () => (await labelsOf(other)).length).toBe(4)

  await reloadAfter('confirm = () => true; measClearAllTraces()')
  await expect.poll(() => labelsOf(other)).toEqual([])
  await importTraces(other, exampleTrace({ label: 'New' }))
  await expect.poll(() => labelsOf(window)).toEqual(['New'])
  await other.close()
})

test('a tick holds for twelve hours, and a damaged record keeps no other from coming back', async () => {
  const now = Date.now()
  const halfDay = 12 * 3600 * 1000
  // Milliseconds relative to `now`: one just over twelve hours old, one exactly twelve, and one
  // too far in the future. Only the middle one keeps its tick, which with 'New' in front gives
  // true, false, true, false.
  const times = { old: -halfDay - 1, fresh: -halfDay, 'from a wrong clock': halfDay + 1 }
  for (const [label, ms] of Object.entries(times)) {
    await window.clock.setFixedTime(now + ms)
    await importTraces(window, exampleTrace({ label }))
    await expect.poll(() => labelsOf(window)).toContain(label)
  }
  // Damage of several kinds: records of a wrong type or with fields lacking, a key with an unknown
  // shape, and a reference that is an object. The good records must load all the same.
  await inDatabase(`
    const damaged = [[0.5, 7], [1.5, { freqs: [1] }], [[2.5, 'label'], 'x'], [['?'], null], ['alignReference', {}]]
    for (const [key, record] of damaged) store.put(record, key)`)
  // Back to the present before the reload, because the ages are judged when the traces are loaded.
  await window.clock.setFixedTime(now)
  await reloadAfter('')
  await expect.poll(() => labelsOf(window)).toEqual(['New', ...Object.keys(times)])
  expect((await tracesOf(window)).map(({ alignInclude }) => alignInclude)).toEqual([true, false, true, false])
})

test('a trace that finds no room is told, and kept once there is some', async () => {
  const notice = window.locator('#meas-notKept')
  // As the browser does it with a full disk.
  await ask(
    '{ const { commit } = IDBTransaction.prototype; globalThis.makeRoom = () => Object.assign(IDBTransaction.prototype, { commit }) }',
  )
  // Each commit now aborts its transaction, so nothing is stored although the traces stand in the
  // page's list. `makeRoom` holds the real `commit` and puts it back.
  await ask('{ IDBTransaction.prototype.commit = function () { this.abort() } }')
  await importTraces(window, ...['Homeless', 'Too'].map(label => exampleTrace({ label })))
  await notice.waitFor()
  // Removing another trace causes the next write, and with it the two that found no room must be
  // stored as well.
  await ask('makeRoom(), Meas.removeTrace(Meas.traces[0].id)')
  await notice.waitFor({ state: 'hidden' })
  await reloadAfter('')
  await expect.poll(async () => (await labelsOf(window)).slice(-2)).toEqual(['Homeless', 'Too'])
})
