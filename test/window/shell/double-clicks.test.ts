/*
 * Double-clicks a delete button in four different lists and checks that one entry goes, although
 * the next entry's button moves under the pointer before the second click. Each list is first
 * given three entries, through the page's own functions or a trace file.
 */
import { afterAll, expect, test } from 'vitest'
import { exampleTrace } from '../../../app/measurement/traces/example-trace'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

test('a double click on ✕ deletes one thing, though the next one moves under the pointer', async () => {
  const deletesOne = async (selector: string) => {
    const crosses = window.locator(selector).filter({ hasText: '✕' })
    // Starting from exactly three makes the result clear: two left means one deletion, one left
    // means that both clicks counted.
    await expect.poll(() => crosses.count()).toBe(3)
    await crosses.first().dblclick()
    expect(await crosses.count(), selector).toBe(2)
  }
  // The groups are emptied after the multiway mode is switched on, so that only the three added
  // next are counted.
  await window.evaluate("switchView('simulation'); mwEnabled.click(); driverGroups = []")
  await window.evaluate('addDriverGroup(); addDriverGroup(); addDriverGroup()')
  await deletesOne('.mw-group-card [title="Hapus grup"]')

  await window.evaluate("switchView('array')")
  await window.click('#a3d-modeMeas')
  const buffer = Buffer.from(JSON.stringify([exampleTrace(), exampleTrace(), exampleTrace()]))
  await window.setInputFiles('#meas-traceFile', { name: 't.json', mimeType: 'application/json', buffer })
  await deletesOne('#meas-tf-traceList button')
  await window.click('.meas-tab[data-tab=eq]')
  await window.evaluate('measEqAddFilter(); measEqAddFilter(); measEqAddFilter()')
  await deletesOne('.meas-filter button')

  await window.evaluate(`switchView('designer')
    DS.elements = [0.2, 0.5, 0.8].map(height => createElement('h_brace', 0.5, height, 0.5)); updateElementPanel()`)
  await deletesOne('.el-delete')
})
