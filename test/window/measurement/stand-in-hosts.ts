/** What a test sees of the stand-in for the capture hosts, as `host` in the page. */
interface StandIn {
  calls: string[]
  /** The sample of a channel in a frame. The default is noise, which each further channel has 1 ms later and halved. */
  signal?(channel: number, frame: number, rate: number): number
  /** Captures run at this rate; at the one that was asked for by default. */
  rate?: number
  /** Makes the next starts fail with this text. */
  refusal?: string
}

/**
 * Runs in the page before its scripts. It installs the phone's host, and with "?host=desktop" the desktop's instead.
 * Either delivers PCM as the audio clock advances.
 */
export function installStandInHost(): void {
  const noise = Float32Array.from({ length: 1 << 17 }, () => Math.random() - 0.5)
  const noiseOn = (channel: number, frame: number, rate: number) =>
    noise[(frame - channel * Math.round(rate / 1000)) & (noise.length - 1)] / 2 ** channel
  const host: StandIn = { calls: [] }
  const meas = () => Reflect.get(globalThis, 'Meas')
  const timers = new Map<number, ReturnType<typeof setInterval>>()
  let report = ({ type, id, data, sampleRate, channels }: Record<string, unknown>) =>
    type === 'pcm'
      ? meas()._acceptNativePcm(id, data, sampleRate, channels)
      : meas()._nativeMicStarted(id, sampleRate, channels)

  function start(id: number, input: number | string, askedRate: number, channels: number): void {
    host.calls.push(`start ${id} ${input} ${channels}`)
    if (host.refusal) throw new Error(host.refusal)
    const sampleRate = host.rate ?? askedRate
    // Half a second ahead, in blocks of 10 ms, so that a busy page doesn't run dry.
    const startTime = meas().ctx.currentTime - 0.5
    const length = sampleRate / 100
    let sent = 0
    const deliver = () => {
      if (sent === 0) report({ type: 'started', id, sampleRate, channels })
      for (; sent < (meas().ctx.currentTime - startTime) * sampleRate; sent += length) {
        const words = new Int16Array(length * channels).map((_, i) =>
          Math.round(
            32_767 * (host.signal ?? noiseOn)(i % channels, sent + Math.floor(i / channels), sampleRate),
          ),
        )
        report({
          type: 'pcm',
          id,
          sampleRate,
          channels,
          data: btoa(String.fromCharCode(...new Uint8Array(words.buffer))),
        })
      }
    }
    timers.set(id, setInterval(deliver, 20))
  }

  function stop(id: number): void {
    host.calls.push(`stop ${id}`)
    clearInterval(timers.get(id))
  }

  const AndroidBridge = {
    listNativeAudioInputs: () =>
      JSON.stringify([
        { id: 5, label: 'USB <b>Audio</b>', channels: 2, isUsb: true },
        { id: 6, label: 'Interface', channels: 6, isUsb: true },
        { id: 1, channels: 1 },
      ]),
    startNativeMicCapture: start,
    stopNativeMicCapture: stop,
  }
  const MacAudioBridge = {
    listInputs: async () => [{ uid: 'X1', label: 'Built-in', channels: 2 }],
    startCapture: async (asked: { id: number; uid: string; sampleRate: number; channels: number }) =>
      start(asked.id, asked.uid, asked.sampleRate, asked.channels),
    stopCapture: stop,
    onEvent: (handler: typeof report) => {
      report = handler
    },
  }
  Object.assign(
    globalThis,
    { host },
    location.search.includes('host=desktop') ? { MacAudioBridge } : { AndroidBridge },
  )
}
