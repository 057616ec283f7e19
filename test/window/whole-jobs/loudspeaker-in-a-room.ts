/**
 * For a window's `before`: the microphone hears what the page plays, 6 dB lower, 10 ms later, and with a resonance of
 * 9 dB at 1 kHz and a Q of 1. `hang('top')` or `hang('sub')` puts one in its place that crosses over at 100 Hz, 9 m
 * away in a room with reflections and noise.
 *
 * The sound stays inside its engine. A stream's buffer would lose blocks on a busy machine, and with them the delay.
 */
export function loudspeakerInARoom(): void {
  interface Room {
    played: AudioNode
    heard: AudioNode
  }
  const rooms = new Map<BaseAudioContext, Room>()
  const late = (engine: BaseAudioContext, ms: number) => new DelayNode(engine, { delayTime: ms / 1000 })

  function place({ played, heard }: Room, ...loudspeaker: AudioNode[]): void {
    played.disconnect()
    loudspeaker.reduce((from, to) => from.connect(to), played).connect(heard)
  }

  function roomOf(engine: BaseAudioContext): Room {
    const known = rooms.get(engine)
    if (known) return known
    const room = { played: new GainNode(engine), heard: new GainNode(engine, { gain: 10 ** (-6 / 20) }) }
    rooms.set(engine, room)
    const resonance = new BiquadFilterNode(engine, { type: 'peaking', frequency: 1000, gain: 9, Q: 1 })
    place(room, resonance, late(engine, 10))
    return room
  }

  /** A hard floor after 1.6 ms, then a tail that loses 60 dB in 0.6 s. */
  function reflections(engine: BaseAudioContext): AudioNode {
    const { sampleRate } = engine
    const buffer = new AudioBuffer({ length: 0.6 * sampleRate, sampleRate })
    const response = buffer
      .getChannelData(0)
      .map((_, i) =>
        i > sampleRate / 100 ? 0.03 * (Math.random() - 0.5) * 10 ** (-5 * (i / sampleRate)) : 0,
      )
    response[0] = 1
    response[Math.round(0.0016 * sampleRate)] = 0.7
    buffer.copyToChannel(response, 0)
    return new ConvolverNode(engine, { buffer, disableNormalization: true })
  }

  function makeNoise(engine: BaseAudioContext, to: AudioNode): void {
    const { sampleRate } = engine
    const buffer = new AudioBuffer({ length: 1.7 * sampleRate, sampleRate })
    buffer.copyToChannel(
      buffer.getChannelData(0).map(() => 0.001 * (Math.random() - 0.5)),
      0,
    )
    const source = new AudioBufferSourceNode(engine, { buffer, loop: true })
    source.connect(to)
    source.start()
  }

  /** The subwoofer stands 2.8 ms nearer. */
  function hang(name: 'top' | 'sub'): void {
    const [type, delayMs] = name === 'top' ? (['highpass', 26.2] as const) : (['lowpass', 23.4] as const)
    for (const [engine, room] of rooms) {
      // For these types Q is in dB.
      const half = () => new BiquadFilterNode(engine, { type, frequency: 100, Q: -3.01 })
      place(room, half(), half(), late(engine, delayMs), reflections(engine))
      makeNoise(engine, room.heard)
    }
  }
  Object.assign(globalThis, { hang })

  const { connect } = AudioNode.prototype
  Object.assign(AudioNode.prototype, {
    connect(this: AudioNode, ...to: unknown[]) {
      // The node that takes the microphone's blocks is silent, and would close a circle.
      const isPlayed = to[0] === this.context.destination && !(this instanceof AudioWorkletNode)
      if (isPlayed) this.connect(roomOf(this.context).played)
      return Reflect.apply(connect, this, to)
    },
  })
  Object.assign(AudioContext.prototype, {
    createMediaStreamSource(this: AudioContext) {
      return roomOf(this).heard.connect(new GainNode(this))
    },
  })
}
