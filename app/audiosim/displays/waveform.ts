/*
 * Draws the envelope of one channel as a vertical stroke per column from its min to its max,
 * scaled to 90 % of half the height. The thin centre line goes over it.
 */
import { envelope } from './file-figures'
import { GRID_COLOUR, INPUT_COLOUR, paintScope, WAVEFORM } from './scope'

/** The first channel. */
export function drawWaveform(buffer: AudioBuffer): void {
  const columns = envelope(buffer.getChannelData(0), WAVEFORM.width)
  paintScope(WAVEFORM, ({ pen, width, height }) => {
    const half = height / 2
    pen.strokeStyle = INPUT_COLOUR
    pen.lineWidth = 0.8
    pen.beginPath()
    columns.forEach(({ min, max }, x) => {
      pen.moveTo(x, half + min * half * 0.9)
      pen.lineTo(x, half + max * half * 0.9)
    })
    pen.stroke()
    pen.fillStyle = GRID_COLOUR
    pen.fillRect(0, half - 0.25, width, 0.5)
  })
}
