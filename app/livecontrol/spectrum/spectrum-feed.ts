import { html, render } from 'lit-html'
import type { SpectrumSnapshot } from '../../../contract/spectrum-snapshot'
import { fieldOf } from '../../shell/input/fields'
import { messageOf } from '../../shell/message-of'
import { takePickedFile } from '../../shell/storage/picked-file'
import { createAudioSpectrumBus } from './private-bus'
import type { SpectrumBus } from './spectrum-bus'

interface SpectrumFeed {
  /** The file and play controls of a bus of the view's own. */
  controls?: HTMLElement
  end(): void
}

/**
 * Gives a view its readings: those of the shared bus, which stays its owner's, or else those of a bus of its own.
 * `show` gets null when that one is stopped. `viewName` stands before a line on the console.
 */
export function spectrumFeed(
  shared: SpectrumBus | null | undefined,
  show: (reading: SpectrumSnapshot | null) => void,
  viewName: string,
): SpectrumFeed {
  if (shared) return { end: shared.subscribe(show) }

  const bus = createAudioSpectrumBus()
  bus.subscribe(show)
  const controls = Object.assign(document.createElement('div'), { className: 'bar' })
  const picker = () => controls.querySelector('input')
  const sayLoaded = () => say(`TEST SIGNAL (local playback): ${bus.getLabel()} -- not live device audio`)

  function say(label: string): void {
    const template = html`
      <button @click=${() => picker()?.click()}>📂 Load test signal</button>
      <input type="file" accept="audio/*" hidden @change=${load}>
      <button ?disabled=${!bus.isReady()} @click=${playOrStop}>${bus.isPlaying() ? '■ Stop' : '▶ Play'}</button>
      <span class="note">${label}</span>`
    render(template, controls)
  }

  function load(event: Event): void {
    const file = takePickedFile(fieldOf(event))
    if (!file) return
    say(`loading ${file.name}…`)
    bus.loadFile(file).then(sayLoaded, error => say(`load failed: ${messageOf(error)}`))
  }

  function playOrStop(): void {
    if (bus.isPlaying()) {
      bus.stop()
      show(null)
      sayLoaded()
      return
    }
    bus.play({ loop: true }).then(sayLoaded, error => {
      console.error(`[${viewName} RTA] play failed:`, error)
      say(`play failed: ${messageOf(error)}`)
    })
  }

  say('no test signal loaded')
  return { controls, end: bus.dispose }
}
