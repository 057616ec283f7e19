import { afterAll, expect, test } from 'vitest'
import { startStandIn } from '../../stand-in/controller'
import { measuring } from '../measurement/measuring'
import { openWindow } from '../open-window'
import { startDesignServer } from '../workstation'
import { userOf } from './user'

const CROSSOVER = 0x1000
const secret = 'of this test alone'
const device = await startStandIn(secret)
const server = await startDesignServer({
  QUORSEL_VIZ_DEVICE: `127.0.0.1:${device.port}`,
  QUORSEL_VIZ_SECRET: secret,
})
const { window, close } = await openWindow({ address: server.address })
// `finally` stops the server and the device even when closing the window fails.
afterAll(() => close().finally(() => Promise.all([server.stop(), device.close()])))
const { read, soon, sees, press, show, groupCard } = userOf(window)
const { openTab, listen } = measuring(window)

/**
 * Reads one entry per output, from CROSSOVER on, as [low, high]. An entry that isn't there yet
 * throws inside the poll, which counts as a failed try and is repeated.
 */
const cornersHeld = () =>
  expect.poll(() => [0, 1, 2].map(i => device.values.get(CROSSOVER + i)!).map(({ low, high }) => [low, high]))

test("a measured trace's EQ moves the prediction, and the controller gets the design's crossovers", async () => {
  // With one loudspeaker, the prediction moves by just what its output's filter does.
  await read('for (const { name } of Array3D.getState().speakers.slice(1)) Array3D.deleteSpeaker(name)')
  const PREDICTED = 'Array3D.predictAtFreqs(0, 1.2, 8, [1000], false)'
  const before = await read<number>(PREDICTED)
  await show('livecontrol')
  await press('Muat desain Array 3D')
  await show('array')
  await window.click('#a3d-modeMeas')
  await press('▶ Start generator')
  await press('Start semua')
  await openTab('tf')
  await listen(1)
  // The press sits inside the poll, so capturing is tried again until the list holds exactly one
  // trace.
  await expect
    .poll(async () => {
      await press('+ Capture trace')
      return read('Meas.traces.length')
    })
    .toBe(1)
  await press('■ Stop generator')
  await openTab('eq')
  await window.selectOption('#meas-eq-outputSel', { index: 1 })
  await press('+ Filter')
  const gain = window.locator('#meas-eq-filterTable input[type=number]').nth(1)
  await gain.fill('-6')
  await gain.press('Enter')
  await soon(PREDICTED).toBeCloseTo(before - 6)
  await window.click('#a3d-modeDesign')

  await show('simulation')
  await window.check('#mwEnabled')
  await window.click('#mwAddGroup')
  await show('livecontrol')
  await press('Connect (FACTORY)')
  // A 0 marks a side without a corner. Neighbouring ways share theirs, so 500 and 5000 each appear
  // twice.
  const threeWay = [
    [0, 500],
    [500, 5000],
    [5000, 0],
  ]
  await cornersHeld().toEqual(threeWay)
  await expect
    .poll(() => window.locator('.xo-rows .lc-status').allTextContents())
    .toEqual(Array(3).fill('APPLIED'))

  // The tweeter's group moves up to the midrange's output. Its edit must not go there unasked.
  await show('simulation')
  await groupCard(1).locator('.mw-remove').click()
  await sees('#toast').toContain('The controller keeps its former order')
  await groupCard(1).getByLabel('XO Low').fill('600')
  await window.keyboard.press('Tab')
  await sees('#toast').toContain('HF: not sent')
  await groupCard(0).getByLabel('XO High').fill('600')
  await window.keyboard.press('Tab')
  // Only the first output took its edit, from 500 to 600. The other two still hold the three-way
  // values.
  await cornersHeld().toEqual([[0, 600], ...threeWay.slice(1)])
  await show('livecontrol')
  await sees('.xo-rows').toMatch(/MF ⚠ no longer in the design.*HF ⚠ now group 2 of the design/s)

  await press('Disconnect')
  await press('Connect (FACTORY)')
  // The new connection sends the two groups in their present order, so the second output becomes
  // [600, 0]. The third has no group now and keeps [5000, 0].
  await cornersHeld().toEqual([[0, 600], [600, 0], threeWay[2]])
  await sees('.xo-view').not.toContain('⚠')
})
