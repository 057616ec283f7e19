/*
 * Drives the audio view of a real page through one shared window and compares what its audio graph
 * puts out with numbers worked out here. An offline context stands in for the sound device: a
 * button press makes the page build its graph, the newest context is rendered to samples, and each
 * tone's level is taken from them. Expected levels come from the filter mathematics in core or
 * from a closed formula. The tests lean on each other's leftovers, such as the loaded file, the
 * slider values and the chosen source, so they must run in this order.
 */
import { afterAll, expect, test } from 'vitest'
import { cascadeResponseAt, type EqFilter } from '../../../core/signal/filter-response'
import { openWindow } from '../open-window'

const RATE = 48_000
/**
 * Whole hertz, so that each tone completes whole cycles in the one second that is measured and
 * adds nothing to another tone's reading.
 */
const TONES = [40, 70, 150, 250, 411, 1000, 4000]
/**
 * Seven tones of 0.1 add up to 0.7 at most, which stays below full scale.
 */
const TONE_PEAK = 0.1

const { window, close } = await openWindow({ deviceScaleFactor: 2 })
afterAll(close)

const until = (condition: string) =>
  expect.poll(() => window.evaluate(condition), { timeout: 20_000 }).toBe(true)

// The browser's own audio graph, rendered into a buffer in place of a sound device: two seconds per context.
await window.evaluate(`
  globalThis.DeviceContext = AudioContext
  globalThis.contexts = []
  globalThis.waking = Promise.resolve()
  globalThis.AudioContext = class extends OfflineAudioContext {
    constructor() { super(1, ${2 * RATE}, ${RATE}); contexts.push(this) }
    resume() { return waking }
  }
  globalThis.rendered = async () => (await contexts.at(-1).startRendering()).getChannelData(0)
  switchView('audio')`)

/** Mono, 32-bit float. */
function toneFile(name: string, seconds: number, rate = RATE) {
  // The sum has a mean power of 7 × 0.1² / 2 = 0.035, or -14.6 dBFS, the level the first test
  // expects to read.
  const samples = Float32Array.from({ length: seconds * rate }, (_, i) =>
    TONES.reduce((sum, hertz) => sum + TONE_PEAK * Math.sin((2 * Math.PI * hertz * i) / rate), 0),
  )
  // A 44-byte WAV header whose dots hold the place of the numbers; the words below overwrite every
  // one of them.
  const head = Buffer.from('RIFF....WAVEfmt ....................data....')
  const words = {
    4: 36 + samples.byteLength,
    16: 16,
    20: 0x1_0003,
    24: rate,
    28: 4 * rate,
    32: 0x20_0004,
    40: samples.byteLength,
  }
  // Two 16-bit fields share a word where the format has them side by side: 0x1_0003 is written low
  // half first, as format 3 (float) and then 1 channel. Object keys arrive as strings, hence
  // Number.
  for (const [at, word] of Object.entries(words)) head.writeUInt32LE(word, Number(at))
  return { name, mimeType: 'audio/wav', buffer: Buffer.concat([head, Buffer.from(samples.buffer)]) }
}

const text = (id: string) => window.locator(`#${id}`).textContent()
const reading = () => window.evaluate('(({ label, playing }) => ({ label, playing }))(getAudioSimSpectrum())')

/** Each tone's gain in dB during the second second, when the filters have settled. */
async function gainsAfterPressing(button: string): Promise<number[]> {
  // The press has to come first, because it is the newest context that gets rendered, and an
  // offline context can be rendered only once.
  await window.click(button)
  // Correlates the samples with a cosine and a sine of each tone, so the phase does not matter. An
  // unchanged tone sums to 0.1 × 48000 / 2 = 2400, which therefore counts as 0 dB.
  return window.evaluate(`rendered().then(samples => ${JSON.stringify(TONES)}.map(hertz => {
    let [re, im] = [0, 0]
    for (let i = ${RATE}; i < samples.length; i++) {
      re += samples[i] * Math.cos(2 * Math.PI * hertz * i / ${RATE})
      im += samples[i] * Math.sin(2 * Math.PI * hertz * i / ${RATE})
    }
    return 20 * Math.log10(Math.hypot(re, im) / ${(TONE_PEAK * RATE) / 2})
  }))`)
}

/** To 0.05 dB. */
const near = (levels: number[]) => levels.map(level => expect.closeTo(level, 1))

/**
 * The shelf gain, the 2000 Hz lowpass and the final -6 dB repeat the slider values set in the
 * second test; change them together. For an F3 of 120 Hz the highpasses sit at 120 and 108 Hz and
 * the shelf at 300 Hz.
 */
async function cookbookGains(f3: number): Promise<number[]> {
  const stage = (type: EqFilter['type'], freq: number, q: number, gainDb = 0) => ({
    type,
    freq,
    q,
    gainDb,
    bypass: false,
  })
  const filters = [
    stage('highpass', f3, 1.085),
    stage('highpass', 0.9 * f3, 1.059),
    stage('lowshelf', 2.5 * f3, Math.SQRT1_2, -4.5),
    stage('peaking', await window.evaluate('simData.panelResonances[0].freq'), 4, 2.7),
    stage('lowpass', 2000, 1.085),
  ]
  return TONES.map(hertz => cascadeResponseAt(filters, hertz, RATE).db - 6)
}

test('a file is measured and drawn sharply; one that is no audio leaves it loaded', async () => {
  await until('simData !== null')
  // Loading the page alone must not create an audio context.
  expect(await window.evaluate('contexts.length')).toBe(0)
  await window.setInputFiles('#audioFile', toneFile('<b>tones.wav', 3))
  await window.getByText('Ready to simulate').waitFor()
  // Had the file name been inserted as markup, its <b> would be missing from the text content.
  expect(await Promise.all(['uploadText', 'audioDuration', 'audioCh', 'amIn', 'amPower'].map(text))).toEqual([
    '<b>tones.wav',
    '0:03',
    'Mono',
    '-14.6 dBFS',
    '300 W nom',
  ])
  expect(await window.evaluate('getAudioSimSpectrum()')).toBeNull()
  expect(await window.evaluate('[spectrumCanvas, waveformCanvas].map(c => c.width / c.clientWidth)')).toEqual(
    [2, 2],
  )

  // A DataTransfer has to be made inside the page; only a handle to it can be passed to the event.
  const dataTransfer = await window.evaluateHandle(() => {
    const dropped = new DataTransfer()
    dropped.items.add(new File(['no sound'], 'notes.wav'))
    return dropped
  })
  await window.dispatchEvent('#uploadZone', 'drop', { dataTransfer })
  await window.locator('#uploadText', { hasText: 'Error: ' }).waitFor()
  expect(await text('audioFileName')).toBe('<b>tones.wav')
})

test('steady tones come out as the cookbook says; the original takes the level alone', async () => {
  await window.evaluate('damping.value = "none"')
  const sliders = { fltF3: '120', shelfGain: '-4.5', fltHi: '2000', splSim: '-6' }
  for (const [id, value] of Object.entries(sliders)) await window.fill(`#${id}`, value)
  expect(await Promise.all(Object.keys(sliders).map(id => text(`${id}Label`)))).toEqual([
    '120 Hz',
    '-4.5 dB',
    '2000Hz',
    '-6 dB',
  ])
  expect(await gainsAfterPressing('#btnPlayFlt')).toEqual(near(await cookbookGains(120)))

  await window.fill('#fltF3', '80')
  // The slider now says 80 Hz, but the expected gains follow the F3 of the simulated design.
  const designF3: number = await window.evaluate('simData.metrics.f3')
  expect(await gainsAfterPressing('#btnPlayFlt')).toEqual(near(await cookbookGains(designF3)))

  await window.selectOption('#audioSimSource', 'array')
  expect(await gainsAfterPressing('#btnPlayOrig')).toEqual(near(TONES.map(() => -6)))
})

/**
 * Replaces the page's list of sources until the next call. The void keeps the assigned function
 * from becoming the result of the expression.
 */
const hearFrom = (sources: object[]) =>
  window.evaluate(`void (Array3D.getAudioSimSources = () => ${JSON.stringify(sources)})`)

test("two of the Array's sources give their comb, never louder than one cabinet", async () => {
  // With no sources the page shows a notice and still plays; this output is the reference for the
  // comb.
  await hearFrom([])
  const alone = await gainsAfterPressing('#btnPlayFlt')
  expect(await text('toast')).toMatch(/^Array 3D kosong/)
  await hearFrom([
    { speaker: 'L', dB: 100, delayMs: 0 },
    { speaker: 'R', dB: 94, delayMs: 2, polarityInverted: true },
  ])
  const second = 10 ** (-6 / 20)
  // Dividing by (1 + second)² puts the loudest case at 0 dB. At 250 Hz the 2 ms are half a cycle,
  // which undoes the inversion and gives 0 dB; at 1000 Hz they are two cycles, and the sources
  // cancel down to about -9.6 dB.
  const comb = TONES.map(hertz => {
    const power = 1 + second ** 2 - 2 * second * Math.cos(2 * Math.PI * hertz * 0.002)
    return 10 * Math.log10(power / (1 + second) ** 2)
  })
  expect(await gainsAfterPressing('#btnPlayFlt')).toEqual(near(comb.map((dB, i) => alone[i] + dB)))
})

test('Stop is silent at once, also with a branch that is a second late', async () => {
  await hearFrom([{ speaker: 'L', dB: 100, delayMs: 1000 }])
  await window.click('#btnPlayFlt')
  // Rendering pauses at 1.2 s for the click on Stop. The replaced resume only returns a promise,
  // so the original one must be called to go on. Sound still held in the one-second delay would
  // otherwise show up after 1.2 s.
  const soundEndsAt = await window.evaluate(`
    contexts.at(-1).suspend(1.2).then(() => {
      btnStop.click()
      OfflineAudioContext.prototype.resume.call(contexts.at(-1))
    })
    rendered().then(samples => samples.findLastIndex(sample => sample !== 0) / ${RATE})`)
  expect(soundEndsAt).toBeCloseTo(1.2, 2)
  await window.selectOption('#audioSimSource', 'designer')
})

test('of presses during the wait for the context only the newest counts', async () => {
  // The click runs while playNoise is still waiting for the context, so the noise must not start
  // afterwards.
  await window.evaluate('Promise.all([playNoise("pink"), btnStop.click()])')
  expect(await reading()).toEqual({ label: '<b>tones.wav', playing: false })
  await window.evaluate(`{
    waking = new Promise(resolve => { globalThis.wakeFirst = resolve })
    const first = playNoise('pink')
    waking = Promise.resolve()
    playNoise('white').then(wakeFirst).then(() => first)
  }`)
  // The pink noise is woken only after the white noise has started, and must not replace it.
  expect(await reading()).toEqual({ label: 'White Noise (10s)', playing: true })
})

test('of two files that are being decoded the one chosen last stays', async () => {
  const bytes = [...toneFile('', 0.01).buffer]
  await window.evaluate(`{
    const load = (name, wait) =>
      loadAudioFile({ files: [{ name, arrayBuffer: () => wait.then(() => new Uint8Array([${bytes}]).buffer) }] })
    const slow = load('slow.wav', new Promise(resolve => { globalThis.readSlow = resolve }))
    load('quick.wav', Promise.resolve()).then(readSlow).then(() => slow)
  }`)
  // The slow file gets its bytes once the quick one is loaded, so it finishes last although it was
  // chosen first.
  expect([await text('uploadText'), await text('audioFileName')]).toEqual(['quick.wav', 'quick.wav'])
})

test('driver groups lend their F3 and their curve, and have no figures of one driver', async () => {
  const picture = () => window.evaluate('spectrumCanvas.toDataURL()')
  await window.evaluate('stopAllAudio(); drawPredictedSpectrum()')
  const [singleF3, singleCurve] = [await window.evaluate('simData.metrics.f3'), await picture()]
  // All of this runs in one go, before the groups have a result: F3 still comes from the single
  // driver, but its curve is no longer drawn.
  const [f3BeforeTheResult, noCurve] = await window.evaluate<[number, string]>(`
    mwEnabled.click()
    updateDriverGroupField(0, 'crossoverLow', '150', true)
    ;[getSimF3(), spectrumCanvas.toDataURL()]`)
  expect(f3BeforeTheResult).toBe(singleF3)
  expect(noCurve).not.toBe(singleCurve)

  await until('__mwResultStatus === "current" && !_mwSimTimer')
  expect([singleCurve, noCurve]).not.toContain(await picture())
  const combinedF3: number = await window.evaluate('multiwayData.metrics.f3')
  expect(combinedF3).toBeGreaterThan(120)
  // The file left by the previous test lasts 0.01 s, too short for gains measured in the second
  // second.
  await window.setInputFiles('#audioFile', toneFile('groups.wav', 3))
  await window.locator('#audioFileName', { hasText: 'groups.wav' }).waitFor()
  expect(await Promise.all(['amTHD', 'amXmax', 'amPower'].map(text))).toEqual(Array(3).fill('— (per-grup)'))
  expect(await gainsAfterPressing('#btnPlayFlt')).toEqual(near(await cookbookGains(combinedF3)))

  // Switches the groups off again, which also brings back the single driver's F3.
  expect(await window.evaluate('mwEnabled.click(); getSimF3()')).toBe(singleF3)
})

test('without an audio output a play button says so, and files are still measured', async () => {
  // The last context has been rendered to its end, which closes it.
  await window.evaluate('void (AudioContext = undefined)')
  await window.getByRole('button', { name: 'Pink Noise' }).click()
  expect(await text('toast')).toMatch(/^⚠ Output audio tidak tersedia/)
  await window.setInputFiles('#audioFile', toneFile('short.wav', 1))
  await window.locator('#audioFileName', { hasText: 'short.wav' }).waitFor()
})

test('on the real output the end of a former source ends nothing, and the end of the file does', async () => {
  await window.evaluate('void (AudioContext = DeviceContext)')
  await window.click('#btnPlayOrig')
  await until('!getAudioSimSpectrum().playing')
  expect(await text('progressTime')).toBe('0:00 / 0:01')

  // On a busy machine a page needs half a minute to take in a file of several megabytes.
  await window.setInputFiles('#audioFile', toneFile('long.wav', 30, 8000))
  await window.locator('#audioFileName', { hasText: 'long.wav' }).waitFor()
  // The second call replaces the source of the first, whose end is reported later. Waiting for 1 %
  // of 30 s, or 0.3 s, leaves time for that report to arrive.
  await window.evaluate('playOriginal(); playFiltered()')
  await until('parseFloat(progressBar.style.width) > 1')
  expect(await reading()).toEqual({ label: 'long.wav', playing: true })
  expect(await window.evaluate('Math.max(...getAudioSimSpectrum().magnitudesDb)')).toBeGreaterThan(-60)
})
