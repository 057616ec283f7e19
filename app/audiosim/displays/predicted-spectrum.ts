import { writeOver } from '../../display/dark-ground'
import type { Surface } from '../../display/surface'
import { hexToRgba } from '../../shell/page-helpers'
import { playback } from '../playback/playback-state'
import { predictedResponse } from '../present-design'
import {
  dbToY,
  drawSpectrumGrid,
  freqToX,
  INPUT_COLOUR,
  OUTPUT_COLOUR,
  paintScope,
  SPECTRUM,
  setScopeFont,
  TEXT_COLOUR,
  writeSpectrumFrequencies,
} from './scope'

/** Without a result there is no curve: that of another design would pass for this one's. */
export function drawPredictedSpectrum(): void {
  const response = predictedResponse()
  paintScope(SPECTRUM, surface => {
    drawSpectrumGrid(surface)
    if (response) {
      drawReference(surface)
      drawResponse(surface, response.frequencies, response.spl)
      drawTexts(surface)
    }
    writeSpectrumFrequencies(surface)
  })
}

/** After each simulation and switch of the mode. A generated signal keeps the canvas for itself. */
export function updateSpectrumFromSim(): void {
  if (!playback.noiseIsPlaying) drawPredictedSpectrum()
}

function drawReference({ pen, width, height }: Surface): void {
  pen.strokeStyle = hexToRgba(INPUT_COLOUR, 0.3)
  pen.lineWidth = 1.2
  pen.setLineDash([4, 3])
  pen.beginPath()
  pen.moveTo(0, 0.3 * height)
  pen.lineTo(width, 0.3 * height)
  pen.stroke()
  pen.setLineDash([])
}

/** The peak lies at −5 dB of a window from −60 to +5 dB. */
function drawResponse({ pen, width, height }: Surface, frequencies: number[], spl: number[]): void {
  const zero = Math.max(...spl) + 5
  pen.strokeStyle = OUTPUT_COLOUR
  pen.lineWidth = 2.2
  pen.lineJoin = 'round'
  pen.beginPath()
  frequencies.forEach((hertz, i) => {
    const x = freqToX(hertz, width)
    if (x >= 0 && x <= width) pen.lineTo(x, dbToY(spl[i] - zero, height, -60, 5))
  })
  pen.stroke()
}

function drawTexts(surface: Surface): void {
  const { pen, width, height } = surface
  setScopeFont(surface, 9)
  pen.textAlign = 'left'
  // The face is larger on a phone.
  const lineHeight = Math.max(12, 1.2 * pen.measureText('M').fontBoundingBoxAscent + 2)
  writeOver(pen, '── Reference (flat)', 8, 16, INPUT_COLOUR)
  writeOver(pen, '── Speaker Response (predicted)', 8, 16 + lineHeight, OUTPUT_COLOUR)
  pen.textAlign = 'center'
  // One line above the grid's labels: "500" stands in the middle too.
  writeOver(pen, 'Frequency (Hz)', width / 2, height - 4 - lineHeight, TEXT_COLOUR)
}
