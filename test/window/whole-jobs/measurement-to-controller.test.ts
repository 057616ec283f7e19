import { afterAll, expect, test } from 'vitest'
import type { MeasTrace } from '../../../app/measurement/traces/trace'
import { measuring } from '../measurement/measuring'
import { openWindow } from '../open-window'
import { startWithController } from '../with-controller'
import { loudspeakerInARoom } from './loudspeaker-in-a-room'
import { PATIENT, userOf, WHOLE_JOB_MS } from './user'

const CROSSOVER = 0x1000
const { device, address, stop } = await startWithController()
const { window, close } = await openWindow({ address, before: loudspeakerInARoom })
afterAll(() => close().finally(stop))
const { read, soon, sees, press, show, groupCard } = userOf(window)
const { openTab, listen, text, number, pointAt, textsOn } = measuring(window)

const BANDS = [250, 500, 1000, 2000, 10_000]
/** Of the room's loudspeaker, from the formula of a peaking filter. */
const RESONANCE_DB = [0.68, 2.88, 9.0, 2.86, 0.08]
const lastTrace = () => read<MeasTrace>('Meas.traces.at(-1)')
/**
 * The frequencies are evenly spaced from 0, so the second one is the spacing, and dividing by it
 * gives the index. With steps of 2 Hz, 250 Hz would be at 125.
 */
const atBands = ({ freqs }: MeasTrace, curve: number[]) =>
  BANDS.map(hertz => curve[Math.round(hertz / freqs[1])])
const levelsOf = (trace: MeasTrace) => atBands(trace, trace.magDb)

/** The first of the chain. */
async function addFilter(...values: [hertz: number, gainDb: number, q: number]): Promise<void> {
  await press('+ Filter')
  // The fields are counted over the whole table, so the first three belong to the filter at its
  // head.
  for (const [i, value] of values.entries()) {
    const field = window.locator('#meas-eq-filterTable input[type=number]').nth(i)
    await field.fill(String(value))
    await field.press('Enter')
  }
}

/**
 * Reads what the controller holds and not what the page shows. The caller adds the matcher and has
 * to await it.
 */
const cornersHeld = () =>
  expect.poll(() => [0, 1, 2].map(i => device.values.get(CROSSOVER + i)!).map(({ low, high }) => [low, high]))

test(
  'a loud passage counts and sets off the alarm while the user looks at another view, until the input ends',
  async () => {
    await show('array')
    await window.click('#a3d-modeMeas')
    await window.selectOption('#meas-gen-type', 'sine')
    await press('▶ Start generator')
    // The room makes −30 dBFS of the tone: 80 dB SPL.
    await read('Meas.setMicCalOffset(1, 110)')
    // The offset of 110 turns −30 dBFS into 80 dB SPL.
    await expect.poll(() => number('meas-spl-value'), PATIENT).toBeCloseTo(80, 1)
    for (const [card, metric] of ['LAmax', 'Peak'].entries())
      await window.locator('#meas-splc-cards-B [aria-label=Metrik]').nth(card).selectOption(metric)
    // However long a busy machine takes, the passage lifts the Leq over this.
    await read("Meas.setAlarmRuleField(Meas.splAlarms[0].id, 'limitDb', 90)")
    // The reset comes after the limit is set and just before the passage, so the average holds
    // little but the passage and the quiet tone around it.
    await press('↺ Reset')
    await window.selectOption('#meas-rta-peak-A', 'all')

    await show('simulation')
    const [LOUDER, LOUD_SECONDS] = [25, 3]
    // Both changes are put on the audio clock, so a slow page can't stretch the passage. The
    // second call still reads the quiet gain, because its argument is worked out before the first
    // change takes effect.
    await read(`(({ gain }, from) => {
      gain.setValueAtTime(gain.value * 10 ** (${LOUDER} / 20), from)
      gain.setValueAtTime(gain.value, from + ${LOUD_SECONDS})
    })(Meas.genGain, Meas.ctx.currentTime + 0.5)`)
    await listen(LOUD_SECONDS + 2)
    await show('array')
    // The clock stands still while the figures are compared with those for the time that has gone by.
    await read('Meas.ctx.suspend()')
    const seconds = await read<number>('Meas.ctx.currentTime - Meas.mics[0].splResetMs / 1000')
    // An Leq averages energy and not decibels. Over 10 s, 3 s at 105 dB and 7 s at 80 dB give
    // about 99.8 dB, far nearer to the loud part.
    const leq = 10 * Math.log10((LOUD_SECONDS * 10 ** 10.5 + (seconds - LOUD_SECONDS) * 10 ** 8) / seconds)
    await expect.poll(() => number('meas-splc-value-B-2'), PATIENT).toBeCloseTo(leq, 0)
    expect(await window.getAttribute('#meas-splc-card-B-2', 'data-alarm')).toBe('limit')
    // The tone rises from 80 to 105 dB, and the peak of a sine lies 3 dB above its effective
    // value.
    expect([await number('meas-splc-max-B-0'), await number('meas-splc-max-B-1')]).toEqual([105, 108])
    // The analyser's band around 1 kHz, in dBFS.
    expect(await read('Meas.peakHoldDb.A[67]')).toBeCloseTo(105 - 110, 1)
    await read('Meas.ctx.resume()')

    // The event is sent by hand, as when a microphone is unplugged. Stopping the track from a
    // script would not fire it.
    await read("Meas.mics[0].stream.getTracks()[0].dispatchEvent(new Event('ended'))")
    expect(await text('meas-inputStatus')).toBe('Input gagal · mikrofon tidak tersedia')
    // Without input the average has to fall to the bottom of its scale and not stand still at the
    // last figure.
    await expect.poll(() => text('meas-splc-value-B-2'), PATIENT).toBe('-200.0')
    await press('■ Stop generator')
    await window.selectOption('#meas-gen-type', 'pink')
    await window.click('#a3d-modeDesign')
  },
  WHOLE_JOB_MS,
)

test(
  "the generator's sound is measured, its EQ moves the prediction, and the controller gets the design's crossovers",
  async () => {
    // With one loudspeaker, the prediction moves by just what its output's filter does.
    await read('for (const { name } of Array3D.getState().speakers.slice(1)) Array3D.deleteSpeaker(name)')
    const PREDICTED = `[${BANDS}].map(hertz => Array3D.predictAtFreqs(0, 1.2, 8, [hertz], false))`
    const before = await read<number[]>(PREDICTED)
    await show('livecontrol')
    await press('Muat desain Array 3D')
    await show('array')
    await window.click('#a3d-modeMeas')
    await press('▶ Start generator')
    await press('Start semua')
    await openTab('tf')
    await window.selectOption('#meas-tf-avg', '1')
    // Until enough sound has been taken in, the search may find another delay or none, so
    // listening and searching are repeated.
    await expect
      .poll(async () => {
        await listen(0.5)
        await press('Find delay')
        return read('Meas.mics[0].delayMs')
      }, PATIENT)
      .toBeCloseTo(10, 1)
    // The average needs a while to forget the blocks from before the delay was known.
    await expect
      .poll(async () => {
        await listen(1)
        await press('+ Capture trace')
        const trace = await lastTrace()
        // The worst of the five bands stands for the coherence, so one poor band is enough for
        // another try. Each try captures a further trace, and the last one is the one that passed.
        return { ...trace, levels: levelsOf(trace), coherence: Math.min(...atBands(trace, trace.coherence)) }
      }, PATIENT)
      .toMatchObject({
        polarity: 'normal',
        levels: RESONANCE_DB.map(db => expect.closeTo(db - 6, 0)),
        coherence: expect.closeTo(1, 1),
      })
    await press('■ Stop generator')

    // The filter that takes away what the trace has at 1 kHz over its treble.
    const trace = await lastTrace()
    const [, , top, , treble] = levelsOf(trace)
    await openTab('eq')
    await window.selectOption('#meas-eq-traceSel', String(trace.id))
    await window.selectOption('#meas-eq-outputSel', { index: 1 })
    // The trace has about 9 − 6 = 3 dB at 1 kHz and −5.9 dB at 10 kHz, so the gain rounds to −9
    // dB.
    await addFilter(1000, Math.round(treble - top), 1)
    // The filter is the resonance turned upside down, with the same centre and Q. The prediction
    // therefore falls by 9 dB at 1 kHz and by 2.88 dB at 500 Hz.
    await soon(PREDICTED).toEqual(before.map((db, i) => expect.closeTo(db - RESONANCE_DB[i], 1)))
    await press('Simpan ke trace')
    // With the resonance taken out, the stored trace is flat at the 6 dB that the room takes away.
    expect(levelsOf(await lastTrace())).toEqual(BANDS.map(() => expect.closeTo(-6, 0)))
    await window.click('#a3d-modeDesign')

    await show('simulation')
    await window.check('#mwEnabled')
    await window.click('#mwAddGroup')
    await groupCard(0).getByLabel('XO Low').fill('40')
    await window.keyboard.press('Tab')
    await show('livecontrol')
    await press('Connect (FACTORY)')
    // Low and high corner of each output in Hz. A 0 stands for an end that is left open.
    const threeWay = [
      [40, 500],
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
    await sees('#toast').toContain('Kontroler masih memakai urutan grup yang lama')
    await groupCard(1).getByLabel('XO Low').fill('600')
    await window.keyboard.press('Tab')
    await sees('#toast').toContain('HF: tidak dikirim')
    // The first group has kept its output, so its edit is sent while that of the moved group was
    // held back.
    await groupCard(0).getByLabel('XO High').fill('600')
    await window.keyboard.press('Tab')
    // The first output alone has changed; the other two still hold the corners of the three-way
    // design.
    await cornersHeld().toEqual([[40, 600], ...threeWay.slice(1)])
    await show('livecontrol')
    await sees('.xo-rows').toMatch(/MF ⚠ tidak ada lagi di desain.*HF ⚠ sekarang grup 2 di desain/s)

    await press('Disconnect')
    await press('Connect (FACTORY)')
    // Connecting again deals the outputs out by the present order, so the tweeter's group takes
    // the second. The third keeps its old corners, as no group writes to it now.
    await cornersHeld().toEqual([[40, 600], [600, 0], threeWay[2]])
    await sees('.xo-view').not.toContain('⚠')
  },
  WHOLE_JOB_MS,
)

test(
  'at 9 m, in a room with reflections and noise, a top is found, and its subwoofer aligned and equalised',
  async () => {
    const found = () => read('[Meas.mics[0].delayMs, Meas.mics[0].polarity]')
    await show('array')
    await window.click('#a3d-modeMeas')
    await openTab('tf')
    // A longer average would still hold the top when the subwoofer is captured.
    await window.selectOption('#meas-tf-avg', '0.25')
    await press('▶ Start generator')
    // This changes the rooms that are already in use, so the generator has to be playing into one
    // by now.
    await read("hang('top')")
    await listen(1.5)
    await press('Find delay')
    expect(await found()).toEqual([expect.closeTo(26.2, 1), 'normal'])
    await press('+ Capture trace')
    const top = await lastTrace()

    await read("hang('sub')")
    await listen(2)
    await press('Find delay')
    await sees('#meas-tf-status').toContain('delay tidak ditemukan')
    await press('Find all')
    await sees('#meas-tf-status').toMatch(/: 26\.\d\dms \(tidak ditemukan, tetap\)$/)
    // A failed search leaves the top's delay in place. Both traces are thus captured against the
    // same delay, and the difference between the loudspeakers stays in their phase.
    expect(await found()).toEqual([top.delayMs, 'normal'])
    await press('+ Capture trace')
    const sub = await lastTrace()
    await press('■ Stop generator')

    await openTab('align')
    await sees(`#meas-align-rows tr:has-text("${sub.label}")`).toContain('selaraskan di X-OVER')

    await openTab('xover')
    // Both traces have to be ticked for the search, which then finds how far the subwoofer is
    // ahead: 26.2 − 23.4 = 2.8 ms.
    for (const { label } of [top, sub]) await window.locator('#meas-xover-checks').getByLabel(label).check()
    await press('Cari alignment')
    // 2.8 ms, within what the room's noise leaves open.
    await sees('#meas-xover-status').toMatch(/: (2\.[6-9]|3\.0)\dms$/)

    await openTab('eq')
    await window.selectOption('#meas-eq-traceSel', String(sub.id))
    await window.selectOption('#meas-eq-outputSel', '')
    await addFilter(63, -6, 1)
    // With the pointer at 63 Hz the graphs write the level there as their last text, which is what
    // `levelIn` picks up.
    await window.mouse.move(...(await pointAt('meas-eq-canvasBefore', 63)))
    const levelIn = async (graph: string) =>
      Number.parseFloat((await textsOn(`meas-eq-canvas${graph}`)).at(-1)!)
    // The passband lies below its peak, and within the scale.
    const before = await levelIn('Before')
    expect(Math.abs(before + 3)).toBeLessThan(4)
    // At its centre the filter takes away its full 6 dB, and the second graph has to show just
    // that.
    expect(await levelIn('After')).toBeCloseTo(before - 6, 0)
  },
  WHOLE_JOB_MS,
)
