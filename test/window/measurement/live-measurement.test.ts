// Real sound through the real page: the browser's default microphone plays the file of fake-microphone.ts.
import { afterAll, expect, test } from 'vitest'
import { openWindow, timePasses } from '../open-window'
import { measuring } from './measuring'

/** Counts the captures, and lets a test hold them back or refuse them. */
function watchCaptures(): void {
  // `gate` is awaited before each capture, so a pending promise holds it back and a rejected one
  // refuses it. `name` replaces the device's label, and null leaves the real one.
  const captures = { streams: [] as MediaStream[], gate: Promise.resolve(), name: null as string | null }
  // Bound, because the browser's method fails when it is called without its `mediaDevices` object.
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getUserMedia = async constraints => {
    await captures.gate
    const stream = await open(constraints)
    const [track] = stream.getAudioTracks()
    const { label } = track
    // A getter, so that a name set later also changes the label of tracks that are already open.
    Object.defineProperty(track, 'label', { get: () => captures.name ?? label })
    captures.streams.push(stream)
    return stream
  }
  Object.assign(globalThis, { captures })
  // Valid JSON, but an array where the page itself stores an object of names by slot id. The page
  // must start with it and still call the slot Mic 1.
  localStorage.setItem('quorsel-live-mic-names-v1', '[1]')
}

const { window, close } = await openWindow({ before: watchCaptures })
afterAll(close)
const { ask, text, number, openTab, listen } = measuring(window)
const openCaptures = () => ask<number>('captures.streams.filter(stream => stream.active).length')
const lowestCoherence = () => ask<number>('Math.min(...Meas.mics[0].tfLastRead.coherence.slice(2, 1800))')

test('nothing listens before the user asks; then the default input opens on a first slot', async () => {
  expect(await ask('[Meas.ctx, captures.streams.length, Object.keys(LiveMeasDSP).length]')).toEqual([
    null,
    0,
    21,
  ])
  expect(await ask('typeof Meas.applySubComposerCandidate')).toBe('function')
  // `void` keeps the promise from being the result of the expression, which `ask` would otherwise
  // wait for, although it is settled only by `captures.allow` further down.
  await ask('void (captures.gate = new Promise(allow => (captures.allow = allow)))')
  await window.click('#a3d-modeMeas')
  await listen(1.5)
  expect([await text('meas-spl-leq'), await text('meas-spl-peak')]).toEqual(['-200.0', '—'])
  // Notes the time on the audio clock just before the permission, for the test of the Leq below.
  await ask('captures.allowedAtMs = 1000 * Meas.ctx.currentTime, captures.allow()')
  // The browser tells the device's name a little later.
  await expect.poll(() => text('meas-inputSummary')).toMatch(/^Mic 1 · .+ · REF internal \(generator\)$/)
  await window.click('#a3d-modeDesign')
  await expect.poll(() => ask('Meas._rafId')).toBeNull()
  await window.click('#a3d-modeMeas')
  expect(await ask('[Meas.mics.length, captures.streams.length]')).toEqual([1, 1])
})

test('the spectrum adds up to the mean square of the noise', async () => {
  await ask("Meas.setSplCardMetric('B', 0, 'LZfast'), Meas.setSplCardMetric('B', 1, 'RMS')")
  // Uniform noise up to 0.25: 20·log10(0.25 / √3).
  for (const card of [0, 1])
    await expect.poll(() => number(`meas-splc-value-B-${card}`)).toBeCloseTo(-16.8, 0)
  // The highest sample of the noise: 20·log10(0.25) = −12.04.
  expect(await number('meas-spl-peak')).toBeCloseTo(-12, 0)
  expect(await window.getAttribute('#meas-splc-card-B-1', 'data-alarm')).toBe('warn')
  // Of white noise up to 22 kHz, the C-weighting takes 3.8 dB and A only 2.4 dB, by the table of IEC 61672.
  const readings = () =>
    Promise.all([text('meas-spl-leqName'), number('meas-spl-leq'), number('meas-spl-value')])
  // The unweighted −16.8 dB less 3.8 for C is −20.6, and less 2.4 for A is −19.2. In steady noise
  // the Leq and the momentary level agree, so one number serves for both.
  for (const [ballistics, name, db] of [
    ['C-fast', 'LCEQ', -20.6],
    ['A-fast', 'LAEQ', -19.2],
  ] as const) {
    await window.selectOption('#meas-spl-weighting', ballistics)
    await expect.poll(readings).toEqual([name, expect.closeTo(db, 0), expect.closeTo(db, 0)])
  }
})

test('an Leq holds nothing of the wait for the permission', async () => {
  // The page had listened for 1.5 s before the permission. An entry from that wait would have an
  // earlier time than `allowedAtMs` and make the difference negative.
  expect(await ask('Meas.mics[0].splLeqSamples[1].t - captures.allowedAtMs')).toBeGreaterThan(500)
})

test('REF shares the capture, and the delay finder sets the transfer function right', async () => {
  await window.click('#meas-inputSummary')
  await window.click('#meas-inputRefresh')
  await window.selectOption('#meas-refSel', 'default')
  await expect.poll(() => text('meas-inputSummary')).toContain('sama-sama di kanal 1')
  await openTab('tf')
  const found = async () => {
    await window.click('#meas-tf-findDelay')
    return text('meas-tf-status')
  }
  // The second channel is the late one.
  await window.selectOption('#meas-refChannelSel', '1')
  // With REF on the late channel, the microphone hears the noise 30 ms before REF does, hence the
  // minus sign. Swapping the two channels turns it into +30 ms.
  await expect.poll(found).toContain('delay -30.00 ms')
  await window.selectOption('#meas-refChannelSel', '0')
  await window.getByLabel('Kanal mic').selectOption('1')
  expect(await text('meas-inputSummary')).toContain('REF kanal 1 · MIC kanal 2')
  expect(await openCaptures()).toBe(1)

  await expect.poll(found).toMatch(/^Mic 1: delay 30\.00 ms · Polaritas TERBALIK · keyakinan \d+%$/)
  // With 30 ms compensated, the peak of the impulse response lies at 0 ms. Its height is the gain
  // of the second channel: 20·log10(0.5) = −6.0 dB.
  await expect
    .poll(() => text('meas-tf-irStatus'))
    .toContain('live · Kompensasi 30.00ms · Puncak relatif 0.00ms · -6.0dB')
  expect(await text('meas-tf-headerStatus')).toContain('Delay 30.00 ms · 10.29 m')
  await expect.poll(lowestCoherence).toBeGreaterThan(0.99)
  // The first channel's level has left no trace in the second's.
  await expect.poll(() => number('meas-spl-peak')).toBeCloseTo(-18.1, 0)
})

test('a delay is found however long the page was busy before', async () => {
  // The search runs in the same task as the busy second, before any waiting message is handled.
  // The result is read once, without polling, so the first search must already be right.
  await ask(`{
    for (const until = performance.now() + 1000; performance.now() < until; );
    measFindAllDelay()
  }`)
  expect(await text('meas-tf-status')).toBe('Mic 1: 30.00ms (TERBALIK)')
})

test('every block reaches the estimate although the page stalls', async () => {
  // Returns how many whole blocks of 2048 samples the audio clock passed during the stalls; at
  // 48000 Hz, 1.5 s would be 35. The context is suspended before the clock is read, so that the
  // number due stops growing. `blocks` is global because messages that are still waiting are
  // counted after this call has ended.
  const due = await ask<number>(`(async () => {
    const { port } = Meas.mics[0].proc
    const nextBlock = () => new Promise(take => port.addEventListener('message', take, { once: true }))
    globalThis.blocks = 0
    port.addEventListener('message', () => blocks++)
    const from = Meas.ctx.currentTime
    for (let stall = 0; stall < 4; stall++) {
      for (const until = performance.now() + 300; performance.now() < until; );
      await nextBlock()
    }
    await Meas.ctx.suspend()
    return Math.floor(((Meas.ctx.currentTime - from) * Meas.ctx.sampleRate) / 2048)
  })()`)
  await expect.poll(() => ask('blocks')).toBeGreaterThanOrEqual(due)
  // The context must run again, as the tests below go on with the same capture.
  await ask('Meas.ctx.resume()')
})

test('the delay is stepped, typed and dragged', async () => {
  await window.locator('#meas-panel-tf').getByRole('button', { name: '-0.1', exact: true }).click()
  expect(await text('meas-tf-status')).toBe('Mic 1: delay 29.90 ms (manual) · Polaritas TERBALIK')
  await window.fill('#meas-tf-delayVal', '29')
  await window.press('#meas-tf-delayVal', 'Enter')
  const { x, y } = (await window.locator('#meas-tf-delayVal').boundingBox())!
  await window.mouse.move(x + 10, y + 10)
  // Dragging 20 pixels up with the right button takes the typed 29 to 30.00. The move after the
  // button is released must not change it any more.
  await window.mouse.down({ button: 'right' })
  await window.mouse.move(x + 10, y - 10)
  await window.mouse.up({ button: 'right' })
  await window.mouse.move(x + 10, y - 50)
  expect(await text('meas-captureDelay-1')).toBe('30.00')
})

test('a delay that was found or typed is the arrival of the next capture, and of no other', async () => {
  for (const look of ['measFindDelay()', 'measFindAllDelay()', 'Meas.tfSetDelay(30)']) {
    await ask(look)
    // Expected in turn for two captures after one search: the first uses up the arrival, and the
    // second asks for a new "Find delay". So each of the three ways leaves a pair of traces, one
    // with 30.00 ms and one without.
    for (const status of [
      /delay 30\.00 ms|^Tersimpan: Mic 1 · Trace \d$/,
      /"Find delay" sebelum setiap capture/,
    ]) {
      await window.click(look === 'measFindAllDelay()' ? '#meas-captureAll' : '#meas-tf-capture')
      expect(await text('meas-tf-status')).toMatch(status)
    }
  }
  // Another REF has a delay of its own, and so has the former one when it comes back.
  await ask("Meas.tfSetDelay(30), measSelectRefDevice('').then(() => measSelectRefDevice('default'))")
  await window.click('#meas-tf-capture')
  await openTab('align')
  const arrivals = await window.locator('#meas-align-rows tr').allTextContents()
  // Six rows from the loop and a seventh from the capture after REF was changed and chosen again,
  // which must not have taken over the typed 30 ms.
  expect(arrivals.map(row => /30\.00 ms|"Find delay"/.exec(row)?.[0])).toEqual([
    ...[1, 2, 3].flatMap(() => ['30.00 ms', '"Find delay"']),
    '"Find delay"',
  ])
  await openTab('tf')
})

test('muted, the estimate freezes and gives no delay, while the levels go on', async () => {
  await window.getByTitle('Mute').locator('input').check()
  await expect.poll(() => text('meas-tf-headerStatus')).toContain('(beku)')
  await window.click('#meas-tf-findDelay')
  expect(await text('meas-tf-status')).toContain('Belum ada pasangan REF + mic')
  // With the half second until it froze, longer than the tap remembers.
  await listen(0.3)
  // The second channel has half the amplitude, and A is still the weighting: −16.8 − 6.0 − 2.4 =
  // −25.2.
  await expect.poll(() => number('meas-spl-value')).toBeCloseTo(-25.2, 0)
  await window.getByTitle('Mute').locator('input').uncheck()
})

test('a calibration restarts the levels and comes back with its channel', async () => {
  await openTab('rta')
  await window.locator('#meas-rta-slotpanel-A').getByText('⚙ Kalibrasi').click()
  const set = async (target: string) => {
    await window.fill('#meas-cal-target-1', target)
    await window.getByRole('button', { name: 'Set', exact: true }).click()
    return text('meas-cal-status-1')
  }
  for (const nonsense of ['94 dB', '140.1']) expect(await set(nonsense)).toContain('20–140')
  const beforeMs = await ask<number>('1000 * Meas.ctx.currentTime')
  // Makes the storage behave as if it were full. The real `setItem` stays in the closure of
  // `makeRoom`, which puts it back.
  await ask(`{
    const { setItem } = Storage.prototype
    Storage.prototype.setItem = () => { throw new Error('full') }
    globalThis.makeRoom = () => { Storage.prototype.setItem = setItem }
  }`)
  expect(await set('94,0')).toContain('tidak tersimpan')
  await ask('makeRoom()')
  // The decimal comma is accepted. This channel's unweighted level is −16.8 − 6.0 = −22.8 dBFS, so
  // the offset comes to about 94 + 22.8 = 116.8.
  expect(await set('94,0')).toMatch(/^Tersimpan · offset 1\d\d\.\d dB$/)
  // Leaves the settings at another section, to show that the calibration button leads to its own
  // section and not to the last one open.
  await window.locator('.meas-settings-navItem').getByText('Alarm').click()
  await window.click('#meas-settings-close')
  await window.locator('#meas-rta-slotpanel-A').getByText('⚙ Kalibrasi').click()
  expect(await window.isVisible('#meas-cal-target-1')).toBe(true)
  await window.click('#meas-settings-close')
  await expect.poll(() => number('meas-splc-value-B-0')).toBeCloseTo(94, 0)
  // The kept samples begin after the calibration: with an earlier one among them, the Leq would
  // mix levels from before and after the new offset.
  expect(await ask('Meas.mics[0].splLeqSamples[1].t')).toBeGreaterThan(beforeMs)
  expect(await text('meas-spl-valueUnit')).toBe('dB SPL')
  const offset = await ask('Meas.mics[0].calOffsetDb')
  await ask('Meas.setMicInputChannel(1, 0)')
  expect(await text('meas-spl-valueUnit')).toBe('dBFS')
  // The microphone on the other channel has one of its own.
  await ask('Meas.setMicCalOffset(1, 80), Meas.setMicInputChannel(1, 1)')
  expect([await text('meas-spl-valueUnit'), await ask('Meas.mics[0].calOffsetDb')]).toEqual([
    'dB SPL',
    offset,
  ])
})

test("a calibration at the system's default input is that of the device that was there", async () => {
  const unitOf = async (name: string) => {
    await ask(`captures.name = '${name}', measSelectMicDevice(1, 'default')`)
    return text('meas-spl-valueUnit')
  }
  // Stored before devices were told apart.
  await ask(
    "localStorage['quorsel-live-mic-cal-v1'] = JSON.stringify({ 'device:default': { offsetDb: 100, calibrated: true } })",
  )
  const units = []
  // One after the other, since each step depends on what the former stored. The old record serves
  // the device without a name, and the first one with a name, Interface, takes it over. Headset
  // comes later and gets nothing, so it reads dBFS.
  for (const name of ['', 'Interface', 'Headset', 'Interface', '']) units.push(await unitOf(name))
  expect(units).toEqual(['dB SPL', 'dB SPL', 'dBFS', 'dB SPL', 'dB SPL'])
  await unitOf('Headset')
  await ask('Meas.setMicCalOffset(1, 80)')
  for (const [name, offset] of [
    ['Interface', 100],
    ['Headset', 80],
  ] as const) {
    await unitOf(name)
    expect(await ask('Meas.mics[0].calOffsetDb')).toBe(offset)
  }
  await ask('captures.name = null, Meas.setMicInputChannel(1, 1)')
})

test('another resolution starts the spectrogram anew, from its right edge', async () => {
  await window.selectOption('#meas-rta-view-B', 'spectro')
  // Looks at one pixel at the right edge and one at the left, a quarter of the way down, and takes
  // any opacity as paint. True and false together mean that new columns arrive on the right and
  // the former picture is gone.
  const newestIsPainted = `(({ width, height }, pen) => [width - 1, 0].map(x => pen.getImageData(x, height >> 2, 1, 1).data[3] > 0))
    (...(canvas => [canvas, canvas.getContext('2d')])(document.getElementById('meas-rta-spectro-B')))`
  await window.selectOption('#meas-rta-res-B', '48')
  // The view may have begun at the former resolution, and the next block of sound brings the new one.
  await expect
    .poll(() => ask('[...new Set(Meas.spectroCols.B?.map(column => column.length))]'))
    .toEqual([478])
  await expect.poll(() => ask(newestIsPainted)).toEqual([true, false])
  await expect
    .poll(() => ask("(main => main.scrollHeight - main.clientHeight)(document.getElementById('meas-main'))"))
    .toBe(0)
})

test('the generator is REF while that is internal, and a replaced sweep ends unnoticed', async () => {
  await window.selectOption('#meas-refSel', '')
  await expect.poll(() => ask('Meas.mics[0].tfLastRead')).toBeNull()
  await window.selectOption('#meas-gen-type', 'sweep')
  await window.getByText('▶ Trigger sweep').click()
  await window.getByText('▶ Trigger sweep').waitFor()
  // The sweep is started and replaced by a sine within one task. When the sweep's end comes, it
  // must not switch off the sine or its button.
  await ask(
    "measToggleGenerator(), document.getElementById('meas-gen-type').value = 'sine', measChangeGeneratorType()",
  )
  await window.fill('#meas-gen-level', '-10')
  const refAt1k = 'Meas._refRtaCache.energy.find(({ fc }) => fc === 1000)?.db'
  // A sine with a peak of −10 dB has an RMS level of −10 − 3.01 = −13.01 dB.
  await expect.poll(() => ask(refAt1k)).toBeCloseTo(-13.01, 1)
  expect(await text('meas-gen-toggle')).toBe('■ Stop generator')
  await window.click('#meas-gen-toggle')
})

test('the generator is found however late the computer is, and nothing in other sound', async () => {
  await openTab('tf')
  await ask('Meas.tfSetDelay(0)')
  await window.selectOption('#meas-gen-type', 'white')
  await window.fill('#meas-gen-level', '0')
  await window.click('#meas-gen-toggle')
  const find = () => ask('measFindDelay()').then(() => text('meas-tf-status'))
  // Leads the generator through an adjustable delay into the merger's second input, in place of a
  // loudspeaker and a room. `void` drops the audio node that `connect` returns, which is no plain
  // value to hand back.
  await ask(`globalThis.late = new DelayNode(Meas.ctx, { maxDelayTime: 1 })
    void Meas.genGain.connect(late).connect(Meas.mics[0].merger, 0, 1)`)
  for (const delayMs of [20, 80, 150, 320]) {
    await ask(`late.delayTime.value = ${delayMs / 1000}`)
    await expect.poll(find).toContain(`delay ${delayMs}.00 ms · Polaritas normal`)
  }
  await ask('late.disconnect()')
  // A busy page still has blocks of the generator's sound to take.
  await timePasses(window, 300)
  // Now there is only the room's own sound, and little of it yet.
  const found = await ask(`(async () => {
    const [slot] = Meas.mics
    Meas.setMicInputChannel(1, 1)
    const found = []
    while (!(slot.tfHistory.filled > 0.4 * Meas.ctx.sampleRate)) {
      await new Promise(take => slot.proc.port.addEventListener('message', take, { once: true }))
      measFindDelay()
      if (slot.tfLastRaw && !slot.arrivalUnknown) found.push(slot.delayMs)
    }
    return found
  })()`)
  // The search was repeated with each block until 0.4 s of sound had gathered, since a short
  // stretch is the likeliest to match by chance. None of those tries may have settled on a delay.
  expect(found).toEqual([])
  expect(await text('meas-tf-status')).toContain('350 ms')
  await window.click('#meas-gen-toggle')
})

test('slots are named as text, armed, and never share an id', async () => {
  // Removing slot 2 leaves 1 and 3, and the next ones become 4 and 5: a freed id is not given out
  // again. The last call adds nothing, as four slots are the limit.
  await ask('measAddMic(), measAddMic(), measRemoveMic(2), measAddMic(), measAddMic(), measAddMic()')
  expect(await ask('Meas.mics.map(({ id }) => id)')).toEqual([1, 3, 4, 5])
  await window.getByTitle('Arm mic ini').first().click()
  expect(await text('meas-captureBadge')).toBe('1/4 ON')
  await window.getByText('Start semua').click()
  await window.getByText('Stop semua').click()
  expect(await text('meas-captureBadge')).toBe('0/4 OFF')

  await window.getByTitle('Ganti nama', { exact: true }).nth(1).click()
  // Blanks alone count as no name. The field stays open with its message, so the next keys go into
  // it, and the blanks in front are not part of the name that is stored.
  await window.keyboard.type('  \n')
  expect(await ask("document.getElementById('meas-captureRename-3').validationMessage")).toBe(
    'Nama mic tidak boleh kosong.',
  )
  await window.keyboard.type('<i>FOH</i>\n')
  expect(await text('meas-tf-micSel')).toContain('<i>FOH</i>')
  expect(await ask("localStorage['quorsel-live-mic-names-v1']")).toBe('{"3":"<i>FOH</i>"}')
})

test('a device that goes closes its slots and REF, and says so; chosen again, it opens', async () => {
  await ask("Promise.all([measSelectRefDevice('default'), measSelectMicDevice(3, 'default')])")
  await expect.poll(() => number('meas-spl-value')).toBeGreaterThan(-50)
  await expect.poll(() => ask('Meas.mics[0].tfLastRead')).not.toBeNull()
  // Stopping a track from a script fires no `ended` event, so the loss of the device is played by
  // sending one.
  await ask("captures.streams.find(({ active }) => active).getTracks()[0].dispatchEvent(new Event('ended'))")
  expect(
    await Promise.all(['inputStatus', 'inputSummary', 'refStatus'].map(line => text(`meas-${line}`))),
  ).toEqual([
    'Input gagal · mikrofon tidak tersedia',
    'mic tidak aktif',
    'REF terputus · kembali ke loopback internal',
  ])
  expect([await openCaptures(), await ask('Meas.mics.some(({ source }) => source)')]).toEqual([0, false])
  for (const reading of ['value', 'leq']) await expect.poll(() => text(`meas-spl-${reading}`)).toBe('-200.0')
  await ask('measCaptureAllTraces()')
  expect(await text('meas-tf-status')).toContain('Belum ada data TF')
  // The engine may have gone with it.
  for (const choose of [
    () => window.locator('#meas-micList select').first().selectOption('default'),
    () => window.selectOption('#meas-refSel', 'default'),
  ]) {
    // Choosing an input, for a microphone or for REF, must also wake an engine that stands still.
    await ask('Meas.ctx.suspend()')
    await choose()
    await expect.poll(() => ask('Meas.ctx.state')).toBe('running')
  }
  await expect.poll(() => number('meas-spl-value')).toBeGreaterThan(-50)
})

test("a lost input's levels go on when it comes back, but not after a reset", async () => {
  // The time of the second Leq entry identifies a run of levels: undefined while nothing has been
  // heard, the same after a pause that was bridged, and a later one after a new start.
  const firstHeardMs = () => ask<number | undefined>('Meas.mics[0].splLeqSamples[1]?.t')
  const goOn: boolean[] = []
  for (const meanwhile of ['', 'measResetSplPeak()', "measResetSplCards('A')"]) {
    await expect.poll(firstHeardMs).toBeDefined()
    const before = await firstHeardMs()
    await ask(`{
      captures.streams.find(({ active }) => active).getTracks()[0].dispatchEvent(new Event('ended'))
      ${meanwhile}
    }`)
    expect(await firstHeardMs()).toBeUndefined()
    await ask("measSelectMicDevice(1, 'default')")
    goOn.push((await firstHeardMs()) === before)
  }
  expect(goOn).toEqual([true, false, false])
})

test('no other input takes the place of one that was chosen by name and is lost', async () => {
  const chosen = await ask("Meas.deviceList.find(({ deviceId }) => deviceId !== 'default').deviceId")
  const choose = (deviceId: unknown) => ask(`measSelectMicDevice(1, '${deviceId}')`)
  const firstHeardMs = () => ask<number | undefined>('Meas.mics[0].splLeqSamples[1]?.t')
  // Returning to the measurement view is the moment at which the page opens the default input by
  // itself, when no slot has lost its own.
  const inputOnReturn = async () => {
    await window.click('#a3d-modeDesign')
    await window.click('#a3d-modeMeas')
    return ask('Meas.mics[0].deviceId')
  }
  await choose(chosen)
  await expect.poll(firstHeardMs).toBeDefined()
  const before = await firstHeardMs()
  await ask("Meas.mics[0].stream.getTracks()[0].dispatchEvent(new Event('ended'))")
  expect(await inputOnReturn()).toBe('')
  await ask('measRefreshInputs()')
  expect(await text('meas-inputStatus')).toBe('Input gagal · mikrofon tidak tersedia')
  await choose('still unplugged')
  expect(await inputOnReturn()).toBe('')
  await choose(chosen)
  // The same first time as before the loss: the levels went on, although a failed attempt with
  // another device came between.
  expect(await firstHeardMs()).toBe(before)
  // One that was closed by hand leaves its place.
  await choose('')
  expect(await inputOnReturn()).toBe('default')
})

test('an input that the system mutes is named, although the first one goes on', async () => {
  await ask("measSelectMicDevice(4, Meas.deviceList.find(({ deviceId }) => deviceId !== 'default').deviceId)")
  // `muted` is read-only, so it is overlaid on this one track, and the event makes the page look
  // at it.
  await ask(`(track => {
    Object.defineProperty(track, 'muted', { value: true })
    track.dispatchEvent(new Event('mute'))
  })(Meas.mics.find(({ id }) => id === 4).stream.getAudioTracks()[0])`)
  expect(await text('meas-inputStatus')).toBe('Mic 4: Input terhenti · level tidak dihitung')
  await ask("measSelectMicDevice(4, '')")
  expect(await text('meas-inputStatus')).toContain('● Input')
})

test('an input is halted while the audio clock stands, though nobody says so, until it runs on', async () => {
  // A property of the object itself hides the prototype's running clock. It has to be
  // configurable, because deleting it is what brings the real one back.
  await ask(
    "Object.defineProperty(Meas.ctx, 'currentTime', { value: Meas.ctx.currentTime, configurable: true })",
  )
  await expect.poll(() => text('meas-inputStatus')).toBe('Mic 1: Input terhenti · level tidak dihitung')
  await ask('delete Meas.ctx.currentTime')
  await expect.poll(() => text('meas-inputStatus')).toContain('● Input')
})

test('a capture stops with its last user, or at once when it comes too late; a refusal stays readable', async () => {
  await ask("Promise.all([measSelectRefDevice('default'), measSelectMicDevice(3, 'default')])")
  await ask("measRemoveMic(1), measSelectRefDevice('')")
  expect(await openCaptures()).toBe(1)
  await ask("measSelectMicDevice(3, '')")
  expect(await openCaptures()).toBe(0)

  // The argument is evaluated first, so the opening is under way when the slot is removed.
  // Returning its promise makes `ask` wait until the late capture has arrived and been stopped.
  await ask("(late => (measRemoveMic(3), late))(measSelectMicDevice(3, 'default'))")
  // Both choices are made before the input can open, and the later one, no input, must win.
  await ask("Promise.all([measSelectMicDevice(4, 'default'), measSelectMicDevice(4, '')])")
  expect([await openCaptures(), await ask('Meas.mics[0].source')]).toEqual([0, null])

  // The rejected gate refuses each capture from here on, for REF and microphone alike. Each line
  // must keep its own message, and the REF list falls back to internal.
  await ask("captures.gate = Promise.reject(new Error('Ditolak')), measSelectRefDevice('default')")
  await ask("measSelectMicDevice(4, 'default')")
  expect(await text('meas-refStatus')).toBe('REF gagal dibuka · Ditolak')
  expect(await text('meas-inputSummary')).toBe('Mic gagal dibuka · Ditolak')
  expect(await window.inputValue('#meas-refSel')).toBe('')
})
