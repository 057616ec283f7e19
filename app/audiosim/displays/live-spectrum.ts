/*
 * Shows the levels of the running sound on the spectrum canvas, frame by frame, and hands out
 * single snapshots of the output. The loop keeps itself going: each frame requests the next and
 * stores its id in `playback.animFrame`, through which it can be stopped. A drawn frame also moves
 * the progress display, then reads the analysers and paints grid, curves and labels over each
 * other.
 */
import type { SpectrumSnapshot } from '../../../contract/spectrum-snapshot'
import { writeOver } from '../../display/dark-ground'
import { rule, type Surface } from '../../display/surface'
import { playback } from '../playback/playback-state'
import { showProgress } from './player-panel'
import {
  AUDIBLE,
  dbToY,
  drawSpectrumGrid,
  freqToX,
  GRID_COLOUR,
  INPUT_COLOUR,
  OUTPUT_COLOUR,
  paintScope,
  SPECTRUM,
  TEXT_COLOUR,
  writeSpectrumFrequencies,
} from './scope'

const FLOOR_DB = -80
const TOP_DB = 3
const GRID_LEVELS = [-60, -48, -36, -24, -12, 0]

/**
 * The analyser fills the array with decibels, one value per bin. Silent bins can be −Infinity,
 * which drawSpectrumLine lifts to the floor.
 */
function levelsOf(analyser: AnalyserNode): Float32Array {
  const levels = new Float32Array(analyser.frequencyBinCount)
  analyser.getFloatFrequencyData(levels)
  return levels
}

/** What the output carries at this moment; null until something has played. */
export function getAudioSimSpectrum(): SpectrumSnapshot | null {
  const { audioCtx, analyserOut, isPlaying, noiseIsPlaying } = playback
  if (!audioCtx || !analyserOut) return null
  return {
    magnitudesDb: levelsOf(analyserOut),
    frequencyBinCount: analyserOut.frequencyBinCount,
    sampleRate: audioCtx.sampleRate,
    label: document.getElementById('audioFileName')?.textContent || null,
    playing: isPlaying || noiseIsPlaying,
  }
}

/** Runs until it is stopped; the canvas then keeps its last frame. */
export function startSpectrumAnimation(withFilter: boolean): void {
  // A second loop beside a running one would overwrite the stored id, and the first could no
  // longer be cancelled.
  stopSpectrumAnimation()
  const frame = () => {
    // Requested before drawing, so the stored id is that of the coming frame and a stop during the
    // drawing still takes hold.
    playback.animFrame = requestAnimationFrame(frame)
    // The sound goes on behind other views, which have better use for the time.
    if (document.getElementById(SPECTRUM.id)?.clientWidth) drawFrame(withFilter)
  }
  playback.animFrame = requestAnimationFrame(frame)
}

export function stopSpectrumAnimation(): void {
  if (playback.animFrame !== null) cancelAnimationFrame(playback.animFrame)
  playback.animFrame = null
}

function drawFrame(withFilter: boolean): void {
  const { audioCtx, currentSource, analyserIn, analyserOut } = playback
  // The file that plays may no longer be the loaded one.
  if (playback.isPlaying && audioCtx && currentSource?.buffer) {
    // Elapsed time is read off the audio clock, so `playStart` must be a time on that same clock.
    showProgress(audioCtx.currentTime - playback.playStart, currentSource.buffer.duration)
  }
  // Levels are read outside the painter, so a repaint after a change of size shows the same frame.
  // The output comes second and lies on top of the input.
  const curves: [Float32Array, string][] = []
  if (analyserIn) curves.push([levelsOf(analyserIn), INPUT_COLOUR])
  if (analyserOut && withFilter) curves.push([levelsOf(analyserOut), OUTPUT_COLOUR])
  const rate = audioCtx?.sampleRate ?? 44_100
  paintScope(SPECTRUM, surface => {
    const { pen, width, height } = surface
    drawSpectrumGrid(surface)
    drawLevelGrid(surface)
    for (const [levels, colour] of curves) {
      drawSpectrumLine(pen.canvas, levels, width, height, rate, levels.length, colour, 1.8)
    }
    writeSpectrumFrequencies(surface)
    writeLevels(surface)
  })
}

function drawLevelGrid(surface: Surface): void {
  const { pen, width, height } = surface
  pen.fillStyle = GRID_COLOUR
  // The window runs from −80 to 3 dB, so on a canvas 260 units high the 0 dB line lies about 9.4
  // units below the top.
  for (const dB of GRID_LEVELS) rule(surface, 0, dbToY(dB, height, FLOOR_DB, TOP_DB), width)
}

/** In the face that the frequencies have set. */
function writeLevels({ pen, height }: Surface): void {
  for (const dB of GRID_LEVELS) {
    const text = `${dB}dB`
    const y = dbToY(dB, height, FLOOR_DB, TOP_DB) - 2
    // A baseline above the text's own ascent would cut off the top of the "0dB" label, so it moves
    // down as far as needed.
    writeOver(pen, text, 2, Math.max(y, pen.measureText(text).actualBoundingBoxAscent), TEXT_COLOUR)
  }
}

export function drawSpectrumLine(
  canvas: HTMLCanvasElement,
  levels: ArrayLike<number>,
  W: number,
  H: number,
  rate: number,
  binCount: number,
  colour: string,
  width: number,
): void {
  const pen = canvas.getContext('2d')!
  pen.strokeStyle = colour
  pen.lineWidth = width
  pen.lineJoin = 'bevel'
  pen.beginPath()
  // Bin 0 is 0 Hz, which has no place on a logarithmic axis.
  for (let bin = 1; bin < binCount; bin++) {
    // The bins span half the sample rate: at 48,000 Hz, bin 512 of 1024 is 12,000 Hz.
    const hertz = (bin * rate) / (2 * binCount)
    if (hertz < AUDIBLE.fromHz || hertz > AUDIBLE.toHz) continue
    pen.lineTo(freqToX(hertz, W), dbToY(Math.max(FLOOR_DB, levels[bin]), H, FLOOR_DB, TOP_DB))
  }
  pen.stroke()
}
