/*
 * Searches built scripts for a phrase out of each large piece, to tell which pieces the page
 * loads. The first test reads the build from disk; the others drive a live window, so dist/window
 * has to be built before the run. For the phone, the window lists what it has fetched, and those
 * names are looked up among the same files on disk. The last test withholds the assets after
 * start-up and expects the page to ask for a reload.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { expect, test } from 'vitest'
import { censusOf, keepBooks } from './census'
import { openWindow, venueShows } from './open-window'

/** The large pieces, each with a text that only its own code holds. */
const PIECES = {
  '3-D library': 'THREE.WebGLRenderer',
  'charting kit': 'chartjs',
  'PDF writer': 'jsPDF.',
  'mesh loaders': 'THREE.GLTFLoader',
  'ray hierarchy': 'Recursive calls to bvhcast',
  designer: 'TOP / PLAN VIEW',
  '3-D cabinet': 'acoustic_divider ditemukan',
}

const built = (path: string) => new URL(`../../dist/window/${path}`, import.meta.url)

function piecesIn(files: string[]): string[] {
  const scripts = files.filter(file => file.endsWith('.js')).map(file => readFileSync(built(file), 'utf8'))
  // The result follows the order of PIECES, whatever the order of the files, so the tests can
  // compare whole arrays.
  return Object.entries(PIECES)
    .filter(([, text]) => scripts.some(script => script.includes(text)))
    .map(([piece]) => piece)
}

test('the scripts that the page itself names hold none of the large pieces', () => {
  // Guards the check itself: were a phrase missing from the whole build, the expectation below
  // would pass without meaning anything.
  expect(piecesIn(readdirSync(built('assets')).map(file => `assets/${file}`))).toEqual(Object.keys(PIECES))
  const named = readFileSync(built('index.html'), 'utf8').match(/assets\/[^"]+\.js/g)!
  expect(piecesIn(named)).toEqual([])
})

test('the phone build shows venue and measurement, and fetches nothing of what it leaves out', async () => {
  const { window, close } = await openWindow({
    query: '?quorsel=zade-array',
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    before: keepBooks,
  })
  const { workDue } = await censusOf(window)
  const comesToRest = () => expect.poll(workDue, { timeout: 40_000 }).toEqual([])
  await venueShows(window)
  await comesToRest()
  expect(await window.locator('#a3d-vp > canvas').isVisible()).toBe(true)

  await window.locator('#a3d-modeMeas').dispatchEvent('click')
  await window.locator('#meas-rta-panels canvas').first().waitFor()
  await expect.poll(() => window.evaluate('Boolean(Meas.mics[0].source)')).toBe(true)
  await window.locator('#a3d-modeDesign').dispatchEvent('click')
  await comesToRest()

  const fetched = await window.evaluate(() =>
    performance.getEntriesByType('resource').map(({ name }) => name),
  )
  // The file name alone is kept, since piecesIn reads the copy on disk and not the address.
  const assets = fetched.filter(url => url.includes('/assets/')).map(url => `assets/${basename(url)}`)
  expect(piecesIn(assets)).toEqual(['3-D library', 'charting kit'])
  await close()
})

test('a window from before an update says so when its code is gone', async () => {
  const { window, errors, close } = await openWindow()
  await venueShows(window)
  // Set after the venue shows, so that what start-up needs has arrived and the refusal hits what
  // is loaded on demand.
  await window.route('**/assets/**', route => route.fulfill({ status: 404 }))
  await window.evaluate('exportPDF()')
  await expect.poll(() => window.locator('#toast').innerText()).toContain('muat ulang halaman')

  // Listens before the file is chosen, because an open dialog holds the page up until it is
  // dismissed.
  const refusal = window.waitForEvent('dialog').then(dialog => dialog.dismiss().then(() => dialog.message()))
  const buffer = Buffer.from('v 0 0 0\nv 9 0 0\nv 0 0 9\nf 1 3 2\n')
  await window.setInputFiles('#a3d-venueMeshFile', { name: 'floor.obj', mimeType: 'text/plain', buffer })
  expect(await refusal).toContain('muat ulang halaman')

  // What the audio thread fetches passes no route.
  await window.evaluate('AudioWorklet.prototype.addModule = () => Promise.reject(new Error())')
  await window.locator('#a3d-modeMeas').dispatchEvent('click')
  await expect.poll(() => window.evaluate('Boolean(Meas.mics[0]?.source)')).toBe(true)
  await expect.poll(() => window.locator('#meas-inputStatus').innerText()).toContain('muat ulang halaman')
  expect(errors.splice(0).filter(error => !/404|dynamically imported/.test(error))).toEqual([])
  await close()
})
