// A window stays open for a whole show: it must rest when it is left alone, and must not grow with use.
import { afterAll, expect, test } from 'vitest'
import { censusOf, keepBooks } from './census'
import { openWindow } from './open-window'
import { startWithController } from './with-controller'

/** What grows with use shows in the second round already. `ROUNDS=10` makes a hundred edits of each kind. */
const ROUNDS = Number(process.env.ROUNDS ?? 2)
const VIEWS = [
  'designer',
  'simulation',
  'internal',
  'drawings',
  'audio',
  'ai',
  'reverse',
  'livecontrol',
  'array',
]

const { address, stop } = await startWithController()
const { window, close } = await openWindow({
  address,
  viewport: { width: 1100, height: 700 },
  before: keepBooks,
})
afterAll(() => close().finally(stop))
const { workDue, holdings } = await censusOf(window)

const patiently = { timeout: 40_000 }
const run = (statements: string) => window.evaluate(`(async () => { ${statements} })()`)
const until = (condition: string) => expect.poll(() => window.evaluate(condition), patiently).toBeTruthy()
const comesToRest = (where: string) => expect.poll(workDue, { ...patiently, message: where }).toEqual([])

async function show(view: string): Promise<void> {
  await run(`switchView('${view}')`)
  await comesToRest(view)
}

/** Ten edits, a frame apart, that end on the same design in every round. `edit` may use their number `i`. */
async function editIn(view: string, edit: string): Promise<void> {
  await show(view)
  await run(`for (let i = 0; i < 10; i++) { ${edit}; await new Promise(requestAnimationFrame) }`)
  await comesToRest(`${view}, edited`)
}

async function editEverything(): Promise<void> {
  await editIn(
    'simulation',
    `boxW.value = 400 + i; boxW.dispatchEvent(new Event('input')); await runSimulation()`,
  )
  await editIn(
    'designer',
    `if (i % 2) DS.elements.pop()
    else DS.elements.push(createElement(['v_shelf', 'port', 'damping', 'reflector', 'terminal'][i / 2], 0.3, 0.5, 0.5))
    redrawAllViews(); updateElementPanel(); update3D()`,
  )
  await run('mwEnabled.click()')
  await editIn(
    'simulation',
    `updateDriverGroupField(0, 'crossoverHigh', 400 + i, true); await simulateMultiway()`,
  )
  await show('designer')
  await run('mwEnabled.click()')
  await editIn(
    'array',
    `if (i % 2) Array3D.deleteSpeaker('Delay')
    else Array3D.addSpeaker({ model: 'la10', name: 'Delay', z: 10 + i })`,
  )
}

async function explode(): Promise<void> {
  await run(`internalView.value = 'exploded'`)
  await show('internal')
  await until('explodedCanvas.width !== 640')
  await comesToRest('exploded view')
  await run(`internalView.value = 'section_h'`)
}

async function measure(): Promise<void> {
  await run(`switchView('array'); setArrayMode('meas'); measToggleGenerator()`)
  await until('Meas.ctx?.state === "running" && Meas.mics[0].source !== null')
  // A graph is wired when it is first drawn, and the workspace draws only thirty of a second's frames.
  for (const tab of ['tf', 'align', 'xover', 'eq', 'rta']) {
    await run(`setMeasTab('${tab}')
      const frame = () => new Promise(requestAnimationFrame)
      for (const from = await frame(); (await frame()) < from + 40; );`)
  }
  await run(`measToggleGenerator(); setArrayMode('design')`)
}

async function playWhileConnected(): Promise<void> {
  await run(`switchView('audio'); audioSimSource.value = 'array'; await playNoise('pink')`)
  await until('getAudioSimSpectrum()?.playing')
  await run(`switchView('livecontrol'); vizLiveConnect()`)
  await until('!!document.querySelector(".eq-bands")')
  await run('await vizLiveDisconnect(); stopAllAudio()')
}

async function round(): Promise<void> {
  await editEverything()
  await explode()
  await measure()
  await playWhileConnected()
  for (const view of VIEWS) await show(view)
}

test('every view comes to rest, and later rounds leave no more behind than the first', {
  timeout: ROUNDS * 120_000,
}, async () => {
  await round()
  const first = await holdings()
  expect(Math.min(first.listeners, first.Observer, first.audioNodes, first.Buffer)).toBeGreaterThan(0)
  for (let done = 1; done < ROUNDS; done++) await round()
  // The audio thread lets go of a node a little after the page has.
  const grown = async () => Object.entries(await holdings()).filter(([kind, count]) => count > first[kind])
  await expect.poll(grown, { ...patiently, message: JSON.stringify(first) }).toEqual([])
})
