import { html } from 'lit-html'
import type { ArraySpeaker } from '../../model/array-project'
import { setCabinetCount } from '../../model/cabinet-count'
import { PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { aimAtAudience } from '../aim-at-audience'
import { allowanceOf } from '../cabinet-allowance'
import { aim, isFollowing } from '../follow-audience'
import { changed, P } from '../project-store'
import { redraw } from '../redraw'
import { cabinetList } from './cabinet-list'
import { num, place } from './number-field'
import { splayList } from './splay-list'

const MOST_CABINETS = 24

function keepAimed(speaker: ArraySpeaker, edit: () => void): void {
  const wasFollowing = isFollowing(speaker, P)
  edit()
  if (wasFollowing) aim(speaker, P)
}

export function hangingPoint(speaker: ArraySpeaker) {
  const { x, y, z } = speaker
  const point = { x, y, z }
  const hang = () => {
    keepAimed(speaker, () => Object.assign(speaker, point))
    changed()
  }
  return place(point, hang, () => redraw.renderInsp())
}

/** What only a flown array has: its cabinets and the angles between them. */
export function flownArray(speaker: ArraySpeaker, model: LoudspeakerModel) {
  const { kg, elH = 0 } = model
  const n = speaker.n || 1
  const typed = { n }
  return html`
    ${num(typed, 'n', 'Jumlah kabinet', 1, {
      min: 1,
      max: Math.min(MOST_CABINETS, allowanceOf(speaker)),
      on: () => takeCount(speaker, typed.n),
      onDone: () => countIsTyped(speaker),
    })}
    ${splayList(speaker)}
    <button type="button" @click=${() => aimAtAudience([speaker])}>Splay otomatis ke area penonton</button>
    <p class="note">
      Bobot total ${(n * kg).toFixed(0)} kg${weighedBox(speaker, model)}, tinggi array sekitar ${(n * elH).toFixed(2)} m.
    </p>
    ${cabinetList(speaker)}
  `
}

/** After a reload the form may show another cabinet than the venue plays. */
function weighedBox({ model }: ArraySpeaker, { w, elH = 0, d }: LoudspeakerModel): string {
  const size = [w, elH, d].map(metres => Math.round(metres * 1000)).join('×')
  return model === PROJECT_CABINET ? ` (box ${size} mm)` : ''
}

/**
 * The cabinets before a count was typed, by the splays that it left. Until the edit is finished every key starts from
 * them: typing 10 passes through 1, which leaves no splays.
 */
const beforeTyping = new WeakMap<number[], Pick<ArraySpeaker, 'n' | 'splays'>>()

function takeCount(speaker: ArraySpeaker, count: number): void {
  const { n, splays = [] } = speaker
  const start = beforeTyping.get(splays) ?? { n, splays }
  Object.assign(speaker, start)
  keepAimed(speaker, () => setCabinetCount(speaker, count))
  beforeTyping.set(speaker.splays!, start)
  changed()
}

function countIsTyped(speaker: ArraySpeaker): void {
  if (speaker.splays) beforeTyping.delete(speaker.splays)
  redraw.renderInsp()
}
