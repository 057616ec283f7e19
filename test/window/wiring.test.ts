// A name that is looked up on the page and isn't there makes no noise. Here it does.
import { readdirSync, readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { openWindow, venueShows } from './open-window'

/** Brought by a native host, or there only while a controller is connected. */
const AT_TIMES = [
  'AndroidBridge',
  'MacAudioBridge',
  '__liveControlGroupRemoved',
  '__liveControlSyncGroupCrossover',
  '__onMultiwayDataUpdated',
]

/**
 * One text of all `.ts` and `.html` under `app`, tests left out: `a.ts` passes the filter,
 * `a.test.ts` doesn't. The path is relative, so the tests must run from the project's root.
 */
const sources = readdirSync('app', { recursive: true, encoding: 'utf8' })
  .filter(file => /(?<!\.test)\.(ts|html)$/.test(file))
  .map(file => readFileSync(`app/${file}`, 'utf8'))
  .join('\n')

/**
 * Gives each first capture once. The pattern needs the `g` flag, or `matchAll` throws.
 */
const inSources = (pattern: RegExp) => [...new Set([...sources.matchAll(pattern)].map(([, name]) => name))]

/** The paths, such as "Array3D.getTraces", that lead to no operation. */
const notOperations = (window: Page, paths: string[]) =>
  window.evaluate(
    paths =>
      paths.filter(path => {
        // For a plain name such as "setArrayMode", `member` is undefined and the global itself
        // must be the function.
        const [name, member] = path.split('.')
        // Own properties only: the browser also exposes elements by their id on the window, but as
        // inherited names, and those must not count.
        const found = Object.hasOwn(globalThis, name) ? Reflect.get(globalThis, name) : undefined
        return typeof (member ? found?.[member] : found) !== 'function'
      }),
    paths,
  )

/** What the controls within `roots` name and nobody offers: operations, and other controls to press. */
async function missingFor(window: Page, roots: string): Promise<string[]> {
  // `roots` may be a list with commas. Without `:is`, the attribute would be asked of the last
  // selector's descendants only.
  const named = (attribute: string) =>
    window.$$eval(
      `:is(${roots}) [${attribute}]`,
      (controls, attribute) => controls.map(control => control.getAttribute(attribute)!),
      attribute,
    )
  const operations = (await Promise.all(['data-press', 'data-change', 'data-type'].map(named))).flat()
  // Selectors that match nothing would give empty lists, and so a pass that proves nothing.
  expect(operations.length).toBeGreaterThan(30)
  const controls = await window.evaluate(
    ids => ids.filter(id => !document.getElementById(id)),
    await named('data-press-control'),
  )
  return [...(await notOperations(window, operations)), ...controls]
}

/** Notes the steps of start-up that can be seen from outside, each when it first happens. */
function watchStartUp(): void {
  // A set keeps the order of first insertion, so looking again never moves a step.
  const steps = new Set<string>()
  const { fetch } = globalThis
  const root = () => document.documentElement
  localStorage.setItem('quorsel_lang', 'en')
  localStorage.setItem('quorsel_font_size', 'lg')
  const look = () => {
    if (document.querySelector('[data-i18n="btn_cancel"]')?.textContent === 'Cancel') steps.add('dictionary')
    if (root().dataset.fontSize) steps.add('text size')
    if (document.body.classList.contains('array-view-active')) steps.add('Array view')
    if (document.querySelector('.el-chip')) steps.add('designer')
    return [...steps]
  }
  const watchedFetch: typeof fetch = (address, options) => {
    // Looks before noting the address, so that what already stands on the page comes ahead of the
    // request: 'dictionary', then '/api/simulate'. Steps that appear between two looks are noted
    // in the order of the conditions above.
    look()
    if (/\/api\/(simulate|app-version)$/.test(String(address))) steps.add(String(address))
    return fetch(address, options)
  }
  // The test's own call to `startUpSteps` looks once more, which catches what appeared after the
  // last request.
  Object.assign(globalThis, { fetch: watchedFetch, startUpSteps: look })
}

const desk = await openWindow({ before: watchStartUp })
afterAll(desk.close)
await venueShows(desk.window)

test('start-up takes its steps in order', async () => {
  expect(await desk.window.evaluate('startUpSteps()')).toEqual([
    'dictionary',
    '/api/simulate',
    'text size',
    'Array view',
    '/api/app-version',
    'designer',
  ])
})

test('whatever the code looks up on the page is there', async () => {
  const names = inSources(/\bpage\.(\w+)/g).filter(name => !AT_TIMES.includes(name))
  expect(names.length).toBeGreaterThan(50)
  expect(
    await desk.window.evaluate(names => names.filter(name => !Object.hasOwn(globalThis, name)), names),
  ).toEqual([])

  // Finds calls on capitalised globals, with or without `?.`: `page.Array3D?.getTraces(` is
  // captured as "Array3D?.getTraces" and becomes "Array3D.getTraces".
  const members = inSources(/\bpage\.([A-Z][a-z]\w+\??\.\w+)(?:\?\.)?\(/g)
    .map(path => path.replace('?', ''))
    .filter(path => !AT_TIMES.includes(path.split('.')[0]))
  // A known call shows that the pattern still finds something, since an empty list would pass the
  // next check.
  expect(members).toContain('Array3D.refreshQuorselModel')
  expect(await notOperations(desk.window, members)).toEqual([])
})

test('no control names an absent operation, whether it is drawn yet or not', async () => {
  expect(await missingFor(desk.window, 'body')).toEqual([])
  // Read from the source text, this also covers markup that no view has drawn yet, but only plain
  // names written out in full.
  expect(await notOperations(desk.window, inSources(/data-(?:press|change|type)="(\w+)"/g))).toEqual([])
})

test('nor does any control that the phone build can reach', async () => {
  const phone = await openWindow({ query: '?quorsel=zade-array', viewport: { width: 390, height: 844 } })
  await venueShows(phone.window)
  await phone.window.evaluate("setArrayMode('meas')")
  const reachable = '.topbar > :not(.header-menus), #view-array, #a3d-toolbarModal, #measSettingsModal'
  expect(await missingFor(phone.window, reachable)).toEqual([])
  await phone.close()
})
