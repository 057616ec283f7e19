/**
 * For a window's `before`: the microphone hears what the page plays, 6 dB lower, 10 ms later, and with a resonance of
 * 9 dB at 1 kHz and a Q of 1.
 *
 * The sound stays inside its engine. A stream's buffer would lose blocks on a busy machine, and with them the delay.
 */
export function loudspeakerInARoom(): void {
  const rooms = new Map<BaseAudioContext, { loudspeaker: AudioNode; air: AudioNode }>()
  function roomOf(engine: BaseAudioContext) {
    const known = rooms.get(engine)
    if (known) return known
    const loudspeaker = new BiquadFilterNode(engine, { type: 'peaking', frequency: 1000, gain: 9, Q: 1 })
    const air = loudspeaker.connect(new DelayNode(engine, { delayTime: 0.01 }))
    rooms.set(engine, { loudspeaker, air })
    return { loudspeaker, air }
  }

  const { connect } = AudioNode.prototype
  Object.assign(AudioNode.prototype, {
    connect(this: AudioNode, ...to: unknown[]) {
      // The node that takes the microphone's blocks is silent, and would close a circle.
      const isPlayed = to[0] === this.context.destination && !(this instanceof AudioWorkletNode)
      if (isPlayed) this.connect(roomOf(this.context).loudspeaker)
      return Reflect.apply(connect, this, to)
    },
  })
  Object.assign(AudioContext.prototype, {
    createMediaStreamSource(this: AudioContext) {
      return roomOf(this).air.connect(new GainNode(this, { gain: 10 ** (-6 / 20) }))
    },
  })
}
