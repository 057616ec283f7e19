/*
 * Works through one browser window while its design server is stopped and started again, and
 * checks what each view says, what it refuses and what it keeps. Both tests share the window, the
 * `server` variable and the lists of lost requests and errors, so their order matters: the first
 * ends with the server running and multi-way switched off, and the second starts from there. Each
 * ends with `forgetLostRequests`, which checks both lists and empties them.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow, venueShows } from '../open-window'
import { startDesignServer } from '../workstation'
import { PATIENT, userOf, WHOLE_JOB_MS } from './user'

/**
 * Not a constant, because `restartServer` puts a new server here. `isUp`, `stopServer` and
 * `afterAll` read the variable when they run, so they reach the latest one.
 */
let server = await startDesignServer()
const { window, errors, close } = await openWindow({ address: server.address })
afterAll(() => close().finally(() => server.stop()))
const { read, soon, sees, press, show, download, groupCard } = userOf(window)

const lostRequests: string[] = []
window.on('requestfailed', request => lostRequests.push(request.url()))

const NO_ANSWER = 'Failed to fetch'
/**
 * Keyed by the name that `show` takes and that follows `#view-` in the page. Each pair holds a
 * piece of the Indonesian line, then of the English one. The second test's count of 9 is the
 * number of entries here, so a new view changes both.
 */
const LINES = {
  audio: ['hasil simulasi terakhir', 'You hear the last simulated result'],
  reverse: ['hasil yang diterapkan', 'what you apply is only simulated'],
  array: ['kabinet proyek dari simulasi terakhir', "project's own cabinet as last simulated"],
  designer: ['file DXF', 'no DXF file'],
  simulation: ['Kurva dan angka', 'Curves and figures'],
  internal: ['resonansi panel', 'panel resonances'],
  drawings: ['Daftar material', 'The bill'],
  livecontrol: ['tidak ada yang dikirim', 'nothing is sent'],
  ai: ['Asisten tidak dapat menjawab', 'The assistant cannot reply'],
}
/**
 * One triangle, 18 wide and 30 deep, at height 0. OBJ counts vertices from 1, and the order 1, 3,
 * 2 turns the face's normal towards +y; 1, 2, 3 would turn it down.
 */
const FLOOR = {
  name: 'floor.obj',
  mimeType: 'text/plain',
  buffer: Buffer.from('v -9 0 0\nv 9 0 0\nv 0 0 30\nf 1 3 2\n'),
}
const importFloor = () => window.setInputFiles('#a3d-venueMeshFile', FLOOR)
const linesShown = () => expect.poll(() => window.locator('.outage').count(), PATIENT)

/**
 * An error status counts as up too, since `fetch` rejects only when no response comes.
 */
const isUp = () =>
  fetch(server.address).then(
    () => true,
    () => false,
  )

async function pressHeatmapSwitch(): Promise<void> {
  await window.click('#a3d-toolbarOpen')
  await window.click('#a3d-meshHeatmapEnable')
  await window.click('#a3d-toolbarModal .modal-close')
}

async function stopServer(): Promise<void> {
  await server.stop()
  await expect.poll(isUp).toBe(false)
}

/**
 * The open page keeps its origin, so the new server has to take the same port.
 */
async function restartServer(): Promise<void> {
  server = await startDesignServer({ PORT: new URL(server.address).port })
}

/** Refused, or cut off in the middle of a file. Many browsers never ask again for a lost script, but for a worker's. */
function forgetLostRequests(): void {
  // `splice(0)` hands over the entries and empties the list in one step. A lost `/main.js` fails
  // here, while `/mesh-worker.js` passes.
  expect(lostRequests.splice(0).filter(url => /\.js$/.test(url) && !/work(er|let)/.test(url))).toEqual([])
  expect(errors.splice(0).filter(error => !/net::ERR_|Failed to fetch/.test(error))).toEqual([])
}

test(
  'without the design server each view says so and keeps its work; with it back, each works again',
  async () => {
    await venueShows(window)
    // Start-up's last pieces come behind the first map.
    await soon('Boolean(charts.power && canvas3d.dataset.engine)').toBe(true)
    await stopServer()

    // The first of them asks nothing of the server, and knows all the same.
    for (const [view, [indonesian]] of Object.entries(LINES)) {
      await show(view)
      await window.locator(`#view-${view} > .outage`, { hasText: indonesian }).waitFor()
    }
    await window.click('#langToggleBtn')
    for (const [view, [, english]] of Object.entries(LINES))
      await sees(`#view-${view} > .outage`).toContain(english)
    // Back to Indonesian, which the messages and the label `Jumlah kabinet` below rely on.
    await window.click('#langToggleBtn')

    await show('designer')
    await window.fill('#boxW', '420')
    await sees('#statusPill').toContain('Error')
    // The cut list takes up the new width of 420 although the simulation has failed.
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
    await show('array')
    await window.locator('#a3d-insp').getByLabel('Jumlah kabinet').fill('8')
    await window.keyboard.press('Tab')
    // Waits for the dialog before the import that opens it, and dismisses it at once, as an open
    // dialog would block the page.
    const refusal = window
      .waitForEvent('dialog')
      .then(dialog => dialog.dismiss().then(() => dialog.message()))
    await importFloor()
    expect(await refusal).toContain('Model 3D tidak dapat dimuat')
    await window.click('#a3d-modeMeas')
    await soon('Meas.mics.map(({ proc }) => Boolean(proc))').toEqual([false])
    await window.click('#a3d-modeDesign')

    await restartServer()
    await show('simulation')
    await linesShown().toBe(0)
    // The microphone placed during the outage gets its processor now, without being placed again.
    await soon('Boolean(Meas.mics[0].proc)').toBe(true)
    await groupCard(0).getByLabel('Vol(L)').fill('50')
    await window.keyboard.press('Tab')
    await soon('__mwResultStatus').toBe('current')
    await sees('#statusPill').toContain('Ready')
    await window.uncheck('#mwEnabled')
    await show('designer')
    await window.fill('#boxH', '640')
    // In metres: 0.42 is the 420 mm typed during the outage, 0.64 the height typed just now.
    await soon('simData.metrics.boxDims').toEqual({ Wout: 0.42, Hout: 0.64 })
    await soon("designFrontSvg.querySelector('svg')?.getAttribute('viewBox')").toBe('0 0 420 640')
    await soon('charts.spl?.data.datasets[0].data.length').toBeGreaterThan(0)
    await show('internal')
    await soon('explodedCanvas.dataset.engine').toBeTruthy()
    await show('drawings')
    await sees('#bomFull').toContain('420 × 400')
    expect(String(await download(() => press('Export PDF')))).toMatch(/^%PDF/)
    // The 8 cabinets were entered while the server was away.
    expect(await read('[DS.elements.length, Array3D.getState().speakers[0].elementCount]')).toEqual([3, 8])
    await show('array')
    await importFloor()
    await sees('#a3d-venueMeshName').toContain('floor.obj')
    forgetLostRequests()
  },
  WHOLE_JOB_MS,
)

test(
  'what was edited meanwhile is simulated and billed as soon as the server is found again',
  async () => {
    await stopServer()
    await pressHeatmapSwitch()
    await linesShown().toBe(9)
    await show('drawings')
    await sees('#bomFull').toBe('Server offline.')
    await window.fill('#boxW', '460')
    await sees('#statusPill').toContain('Error')

    // The server is still down, so the retry has to report that.
    await press('Coba lagi')
    await sees('#toast').toContain('Server desain tidak merespons.')

    await restartServer()
    await press('Coba lagi')
    await linesShown().toBe(0)
    // No field is touched after the restart: the 460 mm typed before it must arrive by itself, as
    // 0.46 m.
    await soon('simData.metrics.boxDims.Wout').toBe(0.46)
    await sees('#bomFull').toContain('460 × 400')
    await show('array')
    await pressHeatmapSwitch()
    await sees('#a3d-meshHeatmapStatus').toMatch(/\d+ titik/)
    forgetLostRequests()
  },
  WHOLE_JOB_MS,
)
