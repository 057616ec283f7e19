/*
 * Runs the line array calculator in a page that lacks its elements, then with elements made for
 * the test, and checks where its figures come from. Each test opens a page of its own, because it
 * overwrites globals such as simData and driverGroups. The work is done in a single synchronous
 * evaluation, so no result of the page's own can arrive between setting the globals and reading
 * the state.
 */
import { expect, test } from 'vitest'
import { openWindow } from '../open-window'

const CANVASES = [
  'arrayCanvas',
  'arrayPolarHCanvas',
  'arrayCoverageCanvas',
  'arrayCoverageHCanvas',
  'arraySideCanvas',
  'mountSideCanvas',
  'venueCanvas',
]

test('the reference calculator runs without its own elements, and draws once they exist', async () => {
  const { window, close } = await openWindow()
  // The function runs inside the page and can't see CANVASES, so the ids are passed as its
  // argument.
  const states = await window.evaluate(ids => {
    const page = globalThis as unknown as Record<string, (...args: unknown[]) => void>
    const state = () => Reflect.get(globalThis, '__arrLastState')
    Object.assign(globalThis, { simData: null })
    page.updateArray()
    const withoutElements = state()

    Object.assign(globalThis, {
      simData: { metrics: { boxDims: { Hout: 0.6, Wout: 0.5 }, maxSPL: 128 } },
    })
    const body = document.createElement('div')
    body.innerHTML = `<input id="arrAutoSplay" type="checkbox" checked><i id="arrAutoSplayNote"></i><i id="arrGain1k"></i>
      ${ids.map(id => `<canvas id="${id}" width="400" height="300"></canvas>`).join('')}`
    document.body.append(body)
    // Fills the existing object, so code that already refers to venueMap sees the outline. At 10
    // px per metre it spans 40 × 30 m.
    Object.assign(Reflect.get(globalThis, 'venueMap'), {
      points: [
        { x: 0, y: 0 },
        { x: 400, y: 0 },
        { x: 400, y: 300 },
      ],
      closed: true,
      scalePxPerM: 10,
    })
    // This one call also renews the array's state and its charts; updateArray isn't called again.
    page.updateMounting()
    const colours = ids.map(id => {
      const { data } = (document.getElementById(id) as HTMLCanvasElement)
        .getContext('2d')!
        .getImageData(0, 0, 400, 300)
      // Reads each pixel as one number and counts the different ones. An untouched canvas gives 1.
      return new Set(new Uint32Array(data.buffer)).size
    })
    const texts = ['arrAutoSplayNote', 'arrGain1k'].map(id => document.getElementById(id)?.textContent)
    // The charts are made a moment after start-up, and would find this half of a result.
    Object.assign(globalThis, { simData: null })
    return { withoutElements, withElements: state(), colours, texts }
  }, CANVASES)
  expect(states.withoutElements).toMatchObject({ n: 4, aperture: 0.35, mountH: 4 })
  // The box's outer height and width in metres replace the 0.35 used without a result, and its
  // maximum level is taken over.
  expect(states.withElements).toMatchObject({ aperture: 0.6, apertureH: 0.5, SPLfull: 128 })
  // Three angles, as n = 4 leaves three gaps.
  expect(states.texts).toEqual([
    'Splay per-gap: 3.8° / 5.5° / 7.7°',
    expect.stringMatching(/^[+-][\d.]+ dB @1kHz$/),
  ])
  expect(Math.min(...states.colours)).toBeGreaterThan(3)
  await close()
})

test('a multi-way cabinet counts with its own figures, even with every group muted', async () => {
  const { window, close } = await openWindow()
  const specs = await window.evaluate(() => {
    const box = document.getElementById('mwEnabled') as HTMLInputElement
    const page = globalThis as unknown as { getArrayReferenceSpec(): unknown }
    // Ticked from script, which fires no event, so the page doesn't start a multi-way run of its
    // own here.
    box.checked = true
    Object.assign(globalThis, {
      multiwayData: { metrics: { combinedMaxSPL_dB: 128, combinedPeakSPL_1W: 101 } },
    })
    return [false, true].map(mute => {
      const groups = [
        { mute, driver: { Pe: 300 }, quantity: 2 },
        { mute, driver: { Pe: 200 } },
      ]
      Object.assign(globalThis, { driverGroups: groups })
      return page.getArrayReferenceSpec()
    })
  })
  // Unmuted, the power is 2 · 300 + 200 = 800, a missing quantity counting as one. With both
  // groups muted it is 300 instead of 0, and the levels stay those of multiwayData.
  expect(specs).toEqual([
    { SPLfull: 128, SPL1W: 101, Pe: 800, source: 'multiway' },
    { SPLfull: 128, SPL1W: 101, Pe: 300, source: 'multiway' },
  ])
  await close()
})
