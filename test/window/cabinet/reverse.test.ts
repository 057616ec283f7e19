/*
 * Drives the reverse-design view in a real window: it drags targets, applies presets and then
 * checks what the view solved and what reached the rest of the program. Commands go in as page
 * scripts, mouse moves and clicks, and results come back from element texts, page globals and the
 * toast. The tests share one window and run in order, so form values, driver groups and replaced
 * globals carry over from one test to the next. Where a result needs a simulation to answer, the
 * test polls for it; otherwise it reads at once, which also proves that the work was done
 * synchronously.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const text = (id: string) => window.locator(`#${id}`).textContent()
/**
 * Calling the initialiser directly fills the view within this evaluation, so callers can read its
 * fields without waiting for the timer that switching the view starts.
 */
const openReverse = () => window.evaluate("switchView('reverse'); initReverseDesigner()")
/**
 * Two equal data URLs mean the same pixels, so comparing these strings tells whether the canvas
 * was redrawn differently.
 */
const picture = () => window.evaluate<string>("document.getElementById('revCanvas').toDataURL()")

/** Where a target handle is in the window, px. */
const handle = (index: number) =>
  window.evaluate<{ x: number; y: number }>(`(() => {
    const { left, top, width, height } = document.getElementById('revCanvas').getBoundingClientRect()
    const { fx, db } = HANDLES[${index}]
    return { x: left + (width * Math.log10(fx / 20)) / 3, y: top + (height * (12 - db)) / 52 }
  })()`)

test('dragging a handle solves and redraws at every step; the box goes into the design', async () => {
  await window.evaluate('runSimulation()')
  await openReverse()
  const simulated = await window.evaluate<number>('simData.metrics.f3')
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  // The axes behind this position run over three decades from 20 Hz and over 52 dB down from +12
  // dB. A handle at 200 Hz and -3 dB thus lies a third of the width from the left and 15/52 of the
  // height from the top.
  const { x, y } = await handle(0)
  // A press 25 px beside the handle must not take hold of it, so the drag that follows has to
  // leave F3 as it was.
  await window.mouse.move(x + 25, y)
  await window.mouse.down()
  await window.mouse.move(x + 60, y)
  await window.mouse.up()
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  await window.mouse.move(x, y)
  await window.mouse.down()
  // This first picture is taken after the press but before any movement. With one more for each of
  // the two steps, three different pictures prove a redraw during the drag and not just at its
  // end.
  const seen = [await picture()]
  const volumes: number[] = []
  for (const step of [20, 40]) {
    // The pointer also goes 30 px down, which gives the later check of -3 dB its meaning: this
    // handle follows the frequency and ignores the level.
    await window.mouse.move(x + step, y + 30)
    seen.push(await picture())
    volumes.push(Number.parseFloat((await text('rev_Vb')) ?? ''))
  }
  await window.mouse.up()
  expect(new Set(seen).size).toBe(3)
  // Going right asks for a higher frequency, for which a smaller box is solved.
  expect(volumes[1]).toBeLessThan(volumes[0])
  expect(await window.evaluate('HANDLES[0].db')).toBe(-3)

  // Another look at the view keeps the target; another project starts it anew.
  const dragged = await text('rev_F3')
  await openReverse()
  expect(await text('rev_F3')).toBe(dragged)
  await window.evaluate('resetReverseBaseline()')
  await openReverse()
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  await window.getByRole('button', { name: 'Sealed Tight (60 Hz)' }).click()
  expect(await text('toast')).toBe('Preset loaded: sealed tight')
  expect(await text('rev_Vb')).toBe('36.5 L')
  expect(await window.evaluate('[HANDLES[1].fx, HANDLES[1].db]')).toEqual([74, -3])
  // The replacement notes the simulation counter at the moment of each refresh. It is not put
  // back, so it stays in force for the later tests in this window.
  await window.evaluate(
    'globalThis.order = []; globalThis.refreshChamberVolumeState = () => order.push(__simCallSeq)',
  )
  // Read before the click, because applying starts a simulation and moves the counter on.
  const calls = await window.evaluate('__simCallSeq')
  await window.getByRole('button', { name: 'Apply to Designer & Run' }).click()
  expect(await window.evaluate("[g('boxType'), g('boxVolume'), g('tuningFreq')]")).toEqual([
    'sealed',
    '36.5',
    '74.5',
  ])
  expect([await text('volLabel'), await text('fbLabel')]).toEqual(['36.5', '74.5'])
  // An unchanged counter at the first refresh means that the chamber state was brought up to date
  // before the new simulation was asked for. In the other order the request could go out with the
  // former box.
  expect(await window.evaluate('order[0]')).toBe(calls)
  expect(await window.locator('#view-simulation').isVisible()).toBe(true)
  await expect.poll(() => window.evaluate('simData.metrics.boxType')).toBe('sealed')
})

test('a missed target and a limited value are both said', async () => {
  await openReverse()
  const warning = window.locator('#revNotReached')
  await window.evaluate("applyTargetPreset('pa_fullrange')")
  expect(await warning.isVisible()).toBe(false)
  // With a Vas of 400 the preset's target is out of reach, and the warning must name both the
  // frequency obtained and the one asked for.
  await window.evaluate("document.getElementById('Vas').value = 400; applyTargetPreset('extended_bass')")
  expect(await warning.innerText()).toContain('mulai 76 Hz, bukan 25 Hz')
  // Three ports and a slot width are set beforehand so that applying has something to replace: the
  // solved port is a single round one, and toEqual would fail on a slot width left in it.
  await window.evaluate(`
    document.getElementById('portCount').value = 3
    document.getElementById('slotPortW').value = 12
    applyReverseToDesigner()`)
  const diameter = Number.parseFloat((await text('rev_portD')) ?? '')
  expect(await window.evaluate('getPort()')).toEqual({ diameter, count: 1 })
  expect(await text('volLabel')).toBe('600.0')
  expect(await text('toast')).toContain('volume dibatasi 600 L')
  expect(await text('driverNote')).toContain('Hasilnya 99.9 dB')
})

test('a built port length makes another box, which has the last word beside the slider and in the notice', async () => {
  // Vas goes back from the 400 of the preceding test. The fixed length of 400 mm then gives a
  // tuning other than the 38 Hz that was solved.
  await window.evaluate(`
    document.getElementById('Vas').value = 90
    document.getElementById('portLengthMm').value = 400
    switchView('reverse')
    applyTargetPreset('flat_sub')
    applyReverseToDesigner()`)
  await expect.poll(() => text('toast')).toMatch(/^⚠ Yang disimulasikan box lain: .* Hz, F3 \d+ Hz\. Hasil/)
  expect(await text('tuningNote')).toMatch(/^Port sepanjang 400 mm memberi tuning .* bukan 38 Hz/)
  // Cleared so that the later tests do not simulate with a built length.
  await window.evaluate("document.getElementById('portLengthMm').value = ''")
})

test('the line of cabinets hangs with the splay that is told, aimed at the audience', async () => {
  await openReverse()
  // Math.sign keeps the side on which each handle lies: -20 becomes -14, and 20 becomes 14.
  await window.evaluate(`
    for (const handle of beamHandles) handle.angle = 14 * Math.sign(handle.angle)
    applyBeamSteeringToArray()`)
  // If the toast does not match, the empty array leaves N and splay undefined, and the next
  // comparison fails with a readable difference instead of an exception.
  const [, N, splay] = /: (\d+) kabinet, splay ([\d.]+)°/.exec((await text('toast')) ?? '') ?? []
  expect([`${N} cabs`, `${splay}°`]).toEqual([await text('rev_beamN'), await text('rev_splay')])
  const hung = await window.evaluate<{ tilt: number; splays: number[] }>('Array3D.getRawProject().spk.at(-1)')
  // Splay lies between neighbours, so N cabinets have N - 1 angles: eight cabinets would have
  // seven.
  expect(hung.splays).toEqual(Array(Number(N) - 1).fill(Number(splay)))
  expect(Number(splay)).toBeGreaterThan(0)
  expect(hung.tilt).toBeLessThan(0)
})

test('a project opened under this view is solved at once: the box on offer is for its driver', async () => {
  // The timer ends after the view's own refresh, whose timer is older.
  await window.evaluate("switchView('reverse'); new Promise(done => setTimeout(done, 80))")
  const former = await text('rev_Vb')
  const file = JSON.stringify({ fields: { Vas: 30, boxType: 'ported', boxVolume: 20, tuningFreq: 45 } })
  // Stringified twice: the inner call made the text of the file, and this one turns that text into
  // a string literal inside the evaluated script.
  await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(file)}]))`)
  expect(await window.evaluate('HANDLES[0].fx')).toBe(await window.evaluate('simData.metrics.f3'))
  expect(await text('rev_Vb')).not.toBe(former)
})

test('the multi-way chart comes back from this view, and from the floating window over either place', async () => {
  await window.evaluate(`
    globalThis.popOut = () => popOutChart('cMultiwaySPL', 'Chart', 'mwCombinedCard')`)
  const open = (multiWay: boolean) =>
    window.evaluate(`document.getElementById('mwEnabled').checked = ${multiWay}; initReverseDesigner()`)
  const home = () => window.evaluate("document.getElementById('cMultiwaySPL').parentElement.id")
  const isBack = () => window.locator('#mwCombinedCard #cMultiwaySPL').count()

  await open(true)
  expect(await home()).toBe('revMwChartHost')
  // Opening again while the chart already sits in this view must neither lose it nor switch off
  // the dragging of crossovers.
  await open(true)
  expect(await window.evaluate('__mwDragXoEnabled')).toBe(true)
  await open(false)
  expect(await isBack()).toBe(1)
  expect(await window.evaluate('__mwDragXoEnabled')).toBe(false)

  // Popped out of its card: the view leaves it there and says so.
  await window.evaluate('popOut()')
  await open(true)
  expect(await home()).toBe('floatChartBody')
  expect(await text('revMwChartHost')).toContain('pop-out')
  await window.evaluate('closeFloatChart()')
  expect(await isBack()).toBe(1)

  // Popped out of this view, whose card is hidden once the mode is off.
  await open(true)
  await window.evaluate('popOut()')
  // Leaving the mode has to bring the chart home to its original card, not to the host in this
  // view it was popped out of, and to close the floating window.
  await open(false)
  expect(await isBack()).toBe(1)
  expect(await window.locator('#floatChartWin').isVisible()).toBe(false)
})

test('cabinet delays and crossovers are edited where they are kept; names stay text', async () => {
  await window.evaluate("switchView('array')")
  const name = window.locator('#a3d-insp input[type=text]').first()
  // Both groups end up with the same name, so an edit that finds its speaker by name alone would
  // reach the wrong one. The markup in the name must be shown as typed.
  for (let groups = 0; groups < 2; groups++) {
    await window.evaluate('Array3D.addSubGroup(2)')
    await expect.poll(() => name.inputValue()).toBe('Sub Array 1')
    await name.fill('<b>Subs</b>')
    await name.blur()
  }
  await window.evaluate(`
    Array3D.setElementDelay({ name: '<b>Subs</b>', elementIndex: 0, delayMs: 1 })
    Array3D.setElementDelay({ name: '<b>Subs</b>', elementIndex: 1, delayMs: 1.5 })
    document.getElementById('mwEnabled').click()
    Object.assign(driverGroups[0], { label: '<i>LF</i>', crossoverHigh: 500 })
    driverGroups[1].label = ''
    switchView('reverse')
    // The view fills its fields 80 ms after it is shown, and would do so in the middle of the typing.
    new Promise(filled => setTimeout(filled, 100))`)
  const edit = async (label: string, value: string, group = 0) => {
    const field = window.locator('#view-reverse').getByLabel(label).nth(group)
    await field.fill(value)
    await field.blur()
    return text('toast')
  }
  expect(await edit('Kabinet 1', '-3')).toBe('✓ <b>Subs</b> kabinet 1: delay 0.0ms')
  expect(await edit('Kabinet 1', '2.5', 1)).toBe('✓ <b>Subs</b> kabinet 1: delay 2.5ms')
  // Rebuilding the view makes the fields show the stored delays and not what was typed into them.
  await window.evaluate('initReverseDesigner()')
  const delays = await window
    .locator('#revDriverAlignList input')
    .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))
  expect(delays).toEqual(['0.0', '1.5', '2.5', '0.0'])
  // The view is not rebuilt here, so its list still offers a field for a speaker that is gone.
  await window.evaluate("Array3D.deleteSpeaker('<b>Subs</b>')")
  expect(await edit('Kabinet 2', '2')).toContain('⚠ Speaker "<b>Subs</b>" tidak ditemukan')
  // The point is a decimal point, not a separator of thousands: 1.800 is 1.8 and not 1800.
  expect(await edit('XO High', '1.800')).toBe('✓ <i>LF</i> XO High: 1.8Hz')
  expect(await edit('XO High', '')).toBe('✓ <i>LF</i> XO High: —Hz')
  expect(await window.evaluate('driverGroups[0].crossoverHigh')).toBeNull()
  // The second group's label is empty, so it is named by its position.
  expect(await window.locator('#revCrossoverList b').allTextContents()).toEqual(['<i>LF</i>', 'Grup 2'])
})
