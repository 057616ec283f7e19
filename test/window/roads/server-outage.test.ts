/*
 * Stops the design server under an open window, checks what the views report, then starts a server
 * again and checks that the same page recovers without a reload. What is entered during the outage
 * is the test data of the second half: the width 420 and the eight cabinets must still be there at
 * the end.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow, venueShows } from '../open-window'
import { startDesignServer } from '../workstation'
import { LONG_ROAD_MS, userOf } from './user'

/**
 * Reassigned during the test. The clean-up reads the variable only when it runs, so it stops the
 * later server.
 */
let server = await startDesignServer()
const { window, errors, close } = await openWindow({ address: server.address })
afterAll(() => close().finally(() => server.stop()))
const { read, soon, sees, press, show, download, groupCard } = userOf(window)

const NO_ANSWER = 'Failed to fetch'
/**
 * Any response counts as up, even an error status, because `fetch` rejects only when no response
 * comes.
 */
const isUp = () =>
  fetch(server.address).then(
    () => true,
    () => false,
  )

test(
  'without the design server each view says so and keeps its work; with it back, each works again',
  async () => {
    await venueShows(window)
    await server.stop()
    // Without this wait, a server on its way down could still answer the first edit.
    await expect.poll(isUp).toBe(false)

    await show('designer')
    await window.fill('#boxW', '420')
    await sees('#statusPill').toContain('Error')
    // The cut list follows the new width although no server can answer.
    await sees('#cutListBody').toContain('420 × 400')
    await press('⬇ Shell Cut-List DXF')
    await sees('#toast').toContain('server tidak merespons')
    await show('internal')
    await window.selectOption('#internalView', 'exploded')
    await sees('#toast').toContain('✗ 3D')
    await show('drawings')
    await sees('#bomFull').toBe('Server offline.')
    await press('Export PDF')
    await sees('#toast').toMatch(/✗.*PDF/)
    await show('simulation')
    await window.check('#mwEnabled')
    await sees('#mwStatus').toContain(NO_ANSWER)
    await show('livecontrol')
    await press('Connect (FACTORY)')
    await sees('#lc_status').toBe(`FAILED: ${NO_ANSWER}`)
    await show('ai')
    await window.fill('#chatInput', 'MDF or birch?')
    await window.keyboard.press('Enter')
    await sees('#chatMsgs').toContain('Connection error')
    for (const view of ['reverse', 'audio', 'array']) await show(view)
    await window.locator('#a3d-insp').getByLabel('Jumlah kabinet').fill('8')
    await window.keyboard.press('Tab')

    // The same port, so that the address the open page already uses works again.
    server = await startDesignServer({ PORT: new URL(server.address).port })
    await show('simulation')
    await groupCard(0).getByLabel('Vol(L)').fill('50')
    await window.keyboard.press('Tab')
    await soon('__mwResultStatus').toBe('current')
    await sees('#statusPill').toContain('Ready')
    await window.uncheck('#mwEnabled')
    await show('designer')
    await window.fill('#boxH', '640')
    // Only the height was edited now; 0.42 comes from the 420 entered during the outage. The
    // metrics are in metres, the drawing's viewBox in millimetres.
    await soon('simData.metrics.boxDims').toEqual({ Wout: 0.42, Hout: 0.64 })
    await soon("designFrontSvg.querySelector('svg')?.getAttribute('viewBox')").toBe('0 0 420 640')
    await soon('charts.spl?.data.datasets[0].data.length').toBeGreaterThan(0)
    await show('internal')
    await soon('explodedCanvas.dataset.engine').toBeTruthy()
    await show('drawings')
    await sees('#bomFull').toContain('420 × 400')
    expect(String(await download(() => press('Export PDF')))).toMatch(/^%PDF/)
    expect(await read('[DS.elements.length, Array3D.getState().speakers[0].elementCount]')).toEqual([3, 8])
    // The outage's own connection errors are expected and filtered out. Any other error of the
    // page fails the test.
    expect(errors.splice(0).filter(error => !/ERR_CONNECTION_REFUSED|Failed to fetch/.test(error))).toEqual(
      [],
    )
  },
  LONG_ROAD_MS,
)
