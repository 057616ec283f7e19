// The test signal. It always sounds, and is REF too while REF is internal.
import { magnitudeOfDb } from '../../../core/signal/decibels'
import { fillPinkNoise, fillSineSweep, fillWhiteNoise } from '../../../core/signal/test-signals'
import { listen } from '../../shell/input/fields'
import { g, t } from '../../shell/page-helpers'
import { M } from '../state'
import { ensureCtx, wakeEngine } from './engine'
import { connectRef } from './ref-route'

/**
 * Only `white` and `sweep` are told apart here; every other type gives pink noise. The buffer has
 * the engine's own rate, so 2 s at 48 000 Hz are 96 000 samples.
 */
function makeNoiseBuffer(type: string, seconds: number): AudioBuffer {
  const { sampleRate } = ensureCtx()
  const buffer = new AudioBuffer({ length: Math.round(sampleRate * seconds), sampleRate })
  const samples = buffer.getChannelData(0)
  if (type === 'white') fillWhiteNoise(samples, 1)
  else if (type === 'sweep')
    fillSineSweep(samples, { fromHz: 20, toHz: 20_000, seconds, sampleRate, peak: 0.9 })
  else fillPinkNoise(samples)
  return buffer
}

/**
 * A sweep is 1 s long and plays once, so it ends by itself. Noise repeats its 2 s until `stop`.
 */
function createSource(ctx: AudioContext, type: string): AudioScheduledSourceNode {
  if (type === 'sine') return new OscillatorNode(ctx, { frequency: 1000 })
  const isSweep = type === 'sweep'
  return new AudioBufferSourceNode(ctx, { buffer: makeNoiseBuffer(type, isSweep ? 1 : 2), loop: !isSweep })
}

const genIdleLabel = () => (g('meas-gen-type') === 'sweep' ? '▶ Trigger sweep' : '▶ Start generator')

function labelButton(): void {
  const playingLabel = M.genType === 'sweep' ? '■ Sweeping…' : '■ Stop generator'
  t('meas-gen-toggle', M.genOn ? playingLabel : genIdleLabel())
  document.getElementById('meas-gen-toggle')?.classList.toggle('active', M.genOn)
}

/**
 * Must not run while a source plays: it would overwrite `M.genNode`, and `stop` could no longer
 * reach the old one. Both callers see to that.
 */
function start(): void {
  const ctx = wakeEngine()
  M.genType = g('meas-gen-type') || 'pink'
  const source = createSource(ctx, M.genType)
  M.genNode = source
  M.genGain = new GainNode(ctx, { gain: magnitudeOfDb(M.genLevelDb) })
  M.genOn = true
  source.connect(M.genGain).connect(ctx.destination)
  // A sweep ends by itself. The end of a source that was stopped is told late, perhaps after the next start.
  source.onended = () => M.genNode === source && stop()
  connectRef()
  source.start()
  labelButton()
}

/**
 * Also runs when a sweep has ended by itself. With `M.genNode` cleared or replaced, the late
 * `onended` of a stopped source no longer matches and can't end the next one.
 */
function stop(): void {
  M.genNode?.stop()
  M.genNode?.disconnect()
  M.genGain?.disconnect()
  M.genNode = M.genGain = null
  M.genOn = false
  connectRef()
  labelButton()
}

export function measToggleGenerator(): void {
  if (M.genOn) stop()
  else start()
}

export function measChangeGeneratorType(): void {
  if (!M.genOn) {
    labelButton()
    return
  }
  // A source can be started only once, so another type needs a new one. Changing to the sweep
  // while something plays triggers it at once.
  stop()
  start()
}

export function initGeneratorLevel(): void {
  listen('meas-gen-level', 'input', ({ value }) => {
    M.genLevelDb = Number(value)
    t('meas-gen-levelLbl', `${value} dBFS`)
    // A playing source changes level without a restart; otherwise the next `start` takes
    // `M.genLevelDb`.
    if (M.genGain) M.genGain.gain.value = magnitudeOfDb(M.genLevelDb)
  })
}
