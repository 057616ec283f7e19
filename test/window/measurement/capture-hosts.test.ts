import { afterAll, describe, expect, test } from 'vitest'
import { openWindow } from '../open-window'
import { measuring } from './measuring'
import { installStandInHost } from './stand-in-hosts'

/** A busy machine starves the stand-in now and then, and an exact level needs 0.7 s of sound without a gap. */
const UNTIL_GAPLESS = { timeout: 40_000 }

describe('the phone build with its host', async () => {
  const { window, close } = await openWindow({ query: '?quorsel=zade-array', before: installStandInHost })
  afterAll(close)
  const { ask, text, number, listen } = measuring(window)
  const gainAt = (bin: number) => ask<number | undefined>(`Meas.mics[0].tfLastRead?.magDb[${bin}]`)
  // The comma runs the search first and then reads its result, so each poll is a new search on
  // newer sound.
  const foundDelay = () => ask<number>('measFindDelay(), Meas.mics[0].delayMs')

  test('inputs are listed at start-up, and the mono one opens; a full-scale sine reads −3 dBFS', async () => {
    expect(await ask('[Meas.ctx, Meas.deviceList.map(({ label }) => label)]')).toEqual([
      null,
      ['USB <b>Audio</b> · USB', 'Interface · USB', 'Input Android · native'],
    ])

    // The signal is set before the mode change, because that opens the input. The sine has 1000 Hz
    // at any rate and amplitude 1: its peak is 0 dBFS, and its mean square of 0.5 gives
    // 10·log10(0.5) = −3.01 dB.
    await ask(
      ' host.rate = 96000, host.signal = (_, frame, rate) => Math.sin(2000 * Math.PI * frame / rate), setArrayMode("meas")',
    )
    await expect.poll(() => text('meas-inputStatus')).toBe('● Input · mikrofon Android aktif (RTA/SPL)')
    await ask(
      "['LZfast', 'RMS', 'Peak', 'PeakHz'].forEach((code, card) => Meas.setSplCardMetric('B', card, code))",
    )
    const cards = () => Promise.all([0, 1, 2, 3].map(card => number(`meas-splc-value-B-${card}`)))
    await expect.poll(cards, UNTIL_GAPLESS).toEqual([-3, -3, expect.closeTo(0), 1000])
    await expect.poll(() => ask('Meas.peakHoldDb.A[67]')).toBeCloseTo(-3, 1)
    expect(await ask('[host.calls, Meas.mics[0].tfLastRead]')).toEqual([['start 1 1 1'], null])
  })

  test('a page that stalls again and again leaves no gaps in the sound', async () => {
    // Blocks the page four times for 300 ms, with 30 ms between to let messages in, then takes the
    // mean square of the last 32768 samples. An unbroken sine of amplitude 1 gives 0.5; silence in
    // a twentieth of them would give 0.475, outside the tolerance of 0.005.
    const levelAfterStalls = `(async () => {
    for (let stall = 0; stall < 4; stall++) {
      for (const until = performance.now() + 300; performance.now() < until; );
      await new Promise(resolve => setTimeout(resolve, 30))
    }
    const samples = new Float32Array(32768)
    Meas.mics[0].analyser.getFloatTimeDomainData(samples)
    return samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length
  })()`
    await expect.poll(() => ask(levelAfterStalls), UNTIL_GAPLESS).toBeCloseTo(0.5)
    // A calibration takes what arrived, also right after another one.
    await ask("Meas.openSettings(), document.getElementById('meas-cal-target-1').value = '97'")
    // A level of −3 dBFS that is to read 97 needs an offset of 97 − (−3) = 100. The second call
    // must start from the uncalibrated level again: from the calibrated one it would arrive at 0.
    expect(await ask('[1, 2].map(() => (Meas.calibrateMicTo(1), Meas.mics[0].calOffsetDb))')).toEqual([
      expect.closeTo(100, 1),
      expect.closeTo(100, 1),
    ])
    await ask('Meas.clearMicCalibration(1), Meas.closeSettings()')
    // Longer than what is played ahead: only the levels have it all.
    await ask("measResetSplCards('B'), Meas.setSplCardMetric('B', 0, 'LCeq1m')")
    await ask('void (until => { while (performance.now() < until); })(performance.now() + 2000)')
    await ask('new Promise(resolve => setTimeout(resolve, 300))')
    expect(await number('meas-splc-value-B-0')).toBeCloseTo(-3, 0)
  })

  test('a lone microphone has no TF against another device, and cannot be REF', async () => {
    await ask("measSelectRefDevice('default')")
    await ask("setMeasTab('tf')")
    expect(await ask('Meas.activeTab')).toBe('rta')
    expect(await text('meas-inputStatus')).toContain('butuh input 2 kanal')
    await ask("measSelectRefDevice('native:1')")
    expect([await ask('Meas.refMode'), await text('meas-refStatus')]).toEqual([
      'internal',
      'TF butuh input stereo 2 kanal',
    ])
  })

  test('any two of six channels are measured against each other, in step also after a mute', async () => {
    await ask('host.rate = undefined, host.signal = undefined, host.calls.length = 0')
    await ask(
      "localStorage['quorsel-live-mic-cal-v1'] = JSON.stringify({ 'device:native:6:ch2': { offsetDb: 100, calibrated: true } })",
    )
    await ask("measSelectRefDevice('native:6')")
    await expect.poll(() => text('meas-inputStatus')).toContain('● Input 6 kanal')
    expect(
      await ask(
        '(slot => [slot.calOffsetDb, slot.nativeClock.loop, slot.nativeSink.gain.value])(Meas.mics[0])',
      ),
    ).toEqual([100, true, 0])
    await expect.poll(foundDelay).toBeCloseTo(1, 1)
    await expect.poll(() => gainAt(100)).toBeCloseTo(-6.02, 1)

    await ask('Meas.setMicInputChannel(1, 4), Meas.setNativeRefChannel(1, 2), measToggleMicMute(1, true)')
    expect(await text('meas-inputSummary')).toContain('REF kanal 3 · MIC kanal 5')
    // As with the browser's own inputs, only the transfer function is muted.
    await expect.poll(() => number('meas-spl-value')).toBeGreaterThan(-50)
    expect(await ask('Meas.mics[0].tfLastRead')).toBeNull()
    await ask('measToggleMicMute(1, false)')
    // Channels 2 and 4 are two steps apart: 2 ms, and a quarter of the amplitude, 20·log10(1/4) =
    // −12.04 dB. The mute must not have shifted one against the other.
    await expect.poll(foundDelay).toBeCloseTo(2, 1)
    await expect.poll(() => gainAt(100)).toBeCloseTo(-12.04, 1)
    // Only the change of device reached the host; changing channels and muting needed no new
    // capture.
    expect(await ask('host.calls')).toEqual(['stop 1', 'start 1 6 6'])
    // REF opens its device anew, and leaves the microphone on its channel.
    await ask("measSelectRefDevice('native:6')")
    expect(await ask('Meas.mics[0].inputChannel')).toBe(4)
  })

  test('a second microphone shares the capture and its REF, on a busy page and behind other views', async () => {
    const isBusyFor = (ms: number) =>
      ask(`void (until => { while (performance.now() < until); })(performance.now() + ${ms})`)
    const foundDelays = () =>
      ask(
        "document.getElementById('meas-tf-avg').value = 0.3, measFindAllDelay(), Meas.mics.map(({ delayMs }) => delayMs)",
      )
    await ask('host.calls.length = 0, Meas.setNativeRefChannel(1, 0), Meas.setMicInputChannel(1, 1)')
    // The channel is set once the device is open. With REF on channel 0, the microphones on 1 and
    // 3 are 1 ms and 3 ms late.
    await ask("measAddMic(), measSelectMicDevice(2, 'native:6').then(() => Meas.setMicInputChannel(2, 3))")
    await isBusyFor(1500)
    await expect.poll(foundDelays, UNTIL_GAPLESS).toEqual([expect.closeTo(1, 1), expect.closeTo(3, 1)])

    // The second has a quarter of the first one's sound.
    for (const id of [1, 2]) await ask(`Meas.setMicCalOffset(${id}, 100)`)
    await ask("measResetSplCards('B'), setArrayMode('design')")
    await isBusyFor(3000)
    await ask("setArrayMode('meas')")
    await isBusyFor(500)
    // These are powers, so the factor is 10: a quarter of the amplitude is 1/16 of the power, and
    // 10·log10(16) = 12.04 dB.
    const leqs = () => ask<number[]>("Meas.mics.map(mic => 10 * Math.log10(mic.splTW['Z-slow'].powerLin))")
    await expect.poll(async () => (([first, second]) => first - second)(await leqs())).toBeCloseTo(12.04, 0)
    expect(await ask('host.calls')).toEqual([])

    // Each sample tells its time: what is analysed is no older than the player's reserve.
    await ask('host.signal = (_, frame, rate) => frame / rate / 1000')
    // The signal is the time in thousands of seconds, which stays below 1 for the first 1000 s.
    // The lag is the newest sample received minus the last one the analyser holds, times 1000:
    // 0.0302 − 0.0297 means 0.5 s.
    const lagSeconds = `(({ nativeChannelRings: [ring], nativeWrite, analyser }) => {
      const samples = new Float32Array(analyser.fftSize)
      analyser.getFloatTimeDomainData(samples)
      return 1000 * (ring[(nativeWrite - 1) % ring.length] - samples.at(-1))
    })(Meas.mics[0])`
    await isBusyFor(2500)
    await expect.poll(() => ask(lagSeconds)).toBeLessThan(0.9)

    // The host knows the capture by the first slot's number.
    await ask('host.signal = undefined, host.calls.length = 0, measRemoveMic(1)')
    expect(await ask('host.calls')).toEqual(['stop 1', 'start 2 6 6'])
    await expect.poll(foundDelays, UNTIL_GAPLESS).toEqual([expect.closeTo(3, 1)])

    // Who has left a device hears nothing more of it, also when another microphone takes the place.
    await ask('measAddMic(), measAddMic(), measAddMic()')
    // Slot 3 opens the first device, 4 joins it, 3 leaves for the six channels, and 5 comes to the
    // first. Slot 3 is `Meas.mics[1]` by now, and sound of its former device mixed in would lower
    // its coherence.
    for (const [id, input] of [
      [3, 1],
      [4, 1],
      [3, 6],
      [5, 1],
    ])
      await ask(`measSelectMicDevice(${id}, 'native:${input}')`)
    await listen(2)
    const coherence = 'Meas.mics[1].tfLastRead.coherence.reduce((sum, value) => sum + value / 2049, 0)'
    await expect.poll(() => ask(coherence), UNTIL_GAPLESS).toBeGreaterThan(0.95)
    await ask('[3, 4, 5].forEach(measRemoveMic)')
  })

  test("with REF internal it is the capture's REF channel or the generator, never both", async () => {
    await ask("measSelectRefDevice('')")
    await ask("document.getElementById('meas-gen-type').value = 'sine', measToggleGenerator()")
    // The generator's sine leaves the 8 kHz band empty, while the capture's REF channel fills it.
    // Below −100 therefore means the generator alone, and above −50, once it is stopped, the
    // capture.
    const refAt8k = () => ask('Meas._refRtaCache.energy.find(({ fc }) => fc === 8000)?.db')
    await expect.poll(refAt8k).toBeLessThan(-100)
    await ask('measToggleGenerator()')
    await expect.poll(refAt8k).toBeGreaterThan(-50)
  })

  test('a failure releases the slot and stays readable; later reports change nothing', async () => {
    await ask("Meas._nativeMicError(2, 'USB lepas')")
    expect([await text('meas-inputStatus'), await text('meas-inputSummary')]).toEqual([
      'Input gagal · USB lepas',
      'mic tidak aktif',
    ])
    // Slot 2 has been released and there is no slot 9. Such reports may neither revive a slot nor
    // throw, as an error would reject this call.
    await ask(
      "Meas._nativeMicStarted(2, 48000, 2), Meas._acceptNativePcm(2, 'AAAA', 48000, 1), Meas._acceptNativePcm(9)",
    )
    expect(await ask('(slot => [slot.deviceId, slot.source, slot.nativeActive])(Meas.mics[0])')).toEqual([
      'native:6',
      null,
      false,
    ])
    await ask("host.refusal = 'sibuk', measSelectMicDevice(2, 'native:5')")
    expect(await text('meas-inputStatus')).toBe('Mikrofon gagal dibuka: sibuk')
  })
})

test("the desktop's host lists its inputs and delivers REF and microphone through its events", async () => {
  const { window, close } = await openWindow({ query: '?host=desktop', before: installStandInHost })
  const { ask, text, openTab } = measuring(window)
  await window.click('#a3d-modeMeas')
  await ask('measRefreshInputs()')
  expect(await ask('[Meas.mics[0].deviceId, Meas.deviceList]')).toEqual([
    'default',
    [{ deviceId: 'mac:X1', label: 'Built-in · 2 kanal', channels: 2 }],
  ])
  await ask("measSelectRefDevice('mac:X1')")
  await expect.poll(() => text('meas-inputStatus')).toBe('● Input stereo · REF ch 1 / Mic ch 2 · TF siap')
  await expect.poll(() => ask('measFindDelay(), Meas.mics[0].delayMs')).toBeCloseTo(1, 1)

  // To the mixing desk, 30 m away, and back.
  await openTab('tf')
  const found = async () => {
    await window.click('#meas-tf-findDelay')
    return text('meas-tf-status')
  }
  // The mask wraps the index into the 65536 samples of noise, also below zero: −1 & 65535 is
  // 65535. Channel 1 reads 0.0875 s further back, 4200 frames at 48000 Hz, which is 30 m at 343
  // m/s.
  await ask(`{
    const noise = Float32Array.from({ length: 65536 }, () => Math.random() - 0.5)
    host.signal = (channel, frame, rate) => noise[(frame - channel * Math.round(0.0875 * rate)) & 65535]
  }`)
  await expect.poll(found).toContain('±50 ms (17 m)')
  // 87.5 ms is more than 50 ms away from the former delay of 1 ms, but within 50 ms of the typed
  // 90.
  await window.fill('#meas-tf-delayVal', '90')
  await expect.poll(found).toMatch(/delay 87\.5\d ms · Polaritas normal/)
  await ask('host.signal = undefined')
  await expect.poll(found).toMatch(/delay 1\.0\d ms/)

  // Stops the capture at the bridge instead of through the page, which then shows the slot as
  // halted. The error reported next ends it, and REF, which came from the same capture, falls back
  // to internal.
  await ask('MacAudioBridge.stopCapture(1)')
  await expect.poll(() => text('meas-inputStatus')).toBe('Mic 1: Input terhenti · level tidak dihitung')
  await ask("Meas._nativeMicError(1, 'lepas')")
  expect([await ask('Meas.refMode'), await text('meas-refStatus'), await text('meas-inputStatus')]).toEqual([
    'internal',
    'REF terputus · kembali ke loopback internal',
    'Input gagal · lepas',
  ])
  await ask("host.refusal = 'sibuk', measSelectMicDevice(1, 'mac:X1')")
  expect(await text('meas-inputStatus')).toBe('Mikrofon macOS gagal dibuka: sibuk')
  await close()
})
