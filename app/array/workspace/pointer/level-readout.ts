/*
 * Shows a small text beside the pointer with the sound level where the pointer's ray first meets a
 * map. `showLevelAt` casts the ray at once but leaves the prediction to the next animation frame,
 * and `hideLevel` cancels that frame. Both share `hoverT`, so at most one prediction is waiting.
 */
import { fmt } from '../../../../core/numbers'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import { ELS } from '../active-speakers'
import { mapSettings } from '../maps/map-bar'
import { P } from '../project-store'
import { LIFT } from '../scene/map-surfaces'
import { mapSurfaces } from '../scene/room'
import { viewportCanvas } from '../viewport-canvas'
import './level-readout.css'
import { type PagePoint, rayAt } from './ray'

const { viewport, canvas } = viewportCanvas!
const tip = document.getElementById('a3d-tip')

let hoverT = 0

/** Shows the level at the place of a map under the pointer, as the map predicts it but without its smoothing. */
export function showLevelAt(pointer: PagePoint): void {
  const [hit] = rayAt(pointer).intersectObjects([...mapSurfaces()], false)
  if (!hit) {
    hideLevel()
    return
  }
  const { x, y, z } = hit.point
  cancelAnimationFrame(hoverT)
  // The ray meets the map as it is drawn, so LIFT is taken off the height before the level is
  // predicted there.
  hoverT = requestAnimationFrame(() => show(pointer, levelText(x, y - LIFT, z)))
}

export function hideLevel(): void {
  cancelAnimationFrame(hoverT)
  if (tip) tip.hidden = true
}

function levelText(x: number, y: number, z: number): string {
  const { band, coherent, weighting } = mapSettings()
  const level = predict([x, y, z], bandFreqs(band), coherent, ELS, { walls: P.walls }, weighting)
  return `${level.toFixed(1)} dB${weighting} SPL, X ${fmt(x)} m, Z ${fmt(z)} m`
}

/** Beside the pointer, and on its other side where the viewport ends. */
function show({ clientX, clientY }: PagePoint, text: string): void {
  if (!tip) return
  tip.textContent = text
  // Text and display come before the measuring below: an element that isn't displayed has an
  // `offsetWidth` of 0.
  tip.hidden = false
  const { left, top } = canvas.getBoundingClientRect()
  // At 950 in a room of 1000, a tip of 120 would end at 1070, so it goes to 830. It never starts
  // before 0.
  const beside = (at: number, size: number, room: number) => (at + size > room ? Math.max(0, at - size) : at)
  tip.style.left = `${beside(clientX - left, tip.offsetWidth, viewport.clientWidth)}px`
  tip.style.top = `${beside(clientY - top, tip.offsetHeight, viewport.clientHeight)}px`
}
