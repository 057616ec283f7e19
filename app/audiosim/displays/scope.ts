// The two dark canvases. They are drawn in fixed units, whatever their size on the screen.
import { clamp } from '../../../core/numbers'
import { clear, writeOver } from '../../display/dark-ground'
import {
  DECADE_LINES,
  drawFrequencyLines,
  writeFrequencyLabels,
  xOfFrequency,
} from '../../display/frequency-axis'
import { keepPainted } from '../../display/keep-painted'
import { fitUnitsToDisplay, type Surface } from '../../display/surface'
import { FIGURES_FACE, setFont } from '../../display/text/faces'

export const INPUT_COLOUR = '#00d4ff'
export const OUTPUT_COLOUR = '#ffab40'
export const GRID_COLOUR = '#262e3f'
export const TEXT_COLOUR = '#8a94aa'

export const SPECTRUM = { id: 'spectrumCanvas', width: 600, height: 260 }
export const WAVEFORM = { id: 'waveformCanvas', width: 600, height: 120 }

/** Paints on the cleared canvas, now and whenever its size changes. */
export function paintScope({ id, width, height }: typeof SPECTRUM, paint: (surface: Surface) => void): void {
  const canvas = document.getElementById(id)
  if (!(canvas instanceof HTMLCanvasElement)) return
  keepPainted(canvas, () => {
    const surface = fitUnitsToDisplay(canvas, width, height)
    clear(surface)
    paint(surface)
  })
}

/** `size` in units. On a phone a unit is half a pixel, so there the texts grow as far as their lines allow. */
export function setScopeFont({ pen }: Surface, size: number, face?: string): void {
  setFont(pen, size * clamp(480 / (pen.canvas.clientWidth || 480), 1, 1.35), 400, face)
}

export const AUDIBLE = { fromHz: 10, toHz: 20_000 }

const axisOver = (W: number) => ({ ...AUDIBLE, left: 0, right: W })

export const freqToX = (f: number, W: number) => xOfFrequency(axisOver(W), f)

export const dbToY = (dB: number, H: number, minDb: number, maxDb: number) =>
  H - (H * (dB - minDb)) / (maxDb - minDb)

export function drawSpectrumGrid(surface: Surface): void {
  const grid = { lines: DECADE_LINES, top: 0, bottom: surface.height, lineColour: GRID_COLOUR }
  drawFrequencyLines(surface, axisOver(surface.width), grid)
}

/** After the curves, which reach the lower edge. */
export function writeSpectrumFrequencies(surface: Surface): void {
  const { pen, width, height } = surface
  const labels = { lines: DECADE_LINES.filter(hertz => hertz >= 100), labelY: height - 3 }
  setScopeFont(surface, 8, FIGURES_FACE)
  writeFrequencyLabels(surface, axisOver(width), labels, (text, x, y) =>
    writeOver(pen, text, x, y, TEXT_COLOUR),
  )
}
