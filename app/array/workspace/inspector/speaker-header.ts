/*
 * Builds the top of a speaker's panel and carries out what is chosen there. A choice reaches
 * changeZone or changeModel as the text of the chosen option. A zone change redraws no more than
 * it has to, while a model change first brings cabinet count, aim and tier spacing into line with
 * the new model and then commits once.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { fieldOf } from '../../../shell/input/fields'
import { type ArraySpeaker, isZoneMuted } from '../../model/array-project'
import { setCabinetCount } from '../../model/cabinet-count'
import { MODELS, PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import { USUAL_COUNT } from '../add-speakers'
import { allowanceOf } from '../cabinet-allowance'
import { aim } from '../follow-audience'
import { commit, P, save } from '../project-store'
import { redraw } from '../redraw'
import { zoneOf } from '../zones'
import { nameField } from './name-field'

/** Name, zone and model, which every speaker and sub group has. */
export const speakerHeader = (speaker: ArraySpeaker) => html`
  <h3>Speaker</h3>
  ${nameField(speaker, 'Nama speaker', () => redraw.drawResp())}
  ${
    P.zones.length
      ? choice('Zona', zoneOf(speaker)?.id ?? '', zones(), id => changeZone(speaker, Number(id) || null))
      : nothing
  }
  ${choice('Model speaker', speaker.model, models(), key => changeModel(speaker, key))}
`

type Options = [value: string | number, text: string][]

/**
 * The empty value means no zone: Number('') is 0, which speakerHeader turns into null before it is
 * stored.
 */
const zones = (): Options => [
  ['', '— Tanpa zona —'],
  ...P.zones.map(({ id, name }) => [id, name] as [number, string]),
]
const models = (): Options => Array.from(MODELS, ([key, { name }]) => [key, name])

/**
 * `live` compares with what the page shows now, not with the last drawing, so a redraw also
 * corrects an option that the user has switched. The match is strict, so `chosen` needs the same
 * type as the option's value.
 */
const choice = (label: string, chosen: string | number, options: Options, take: (value: string) => void) =>
  html`<label class="a3d-row">
    <span>${label}</span>
    <select aria-label=${label} @change=${(event: Event) => take(fieldOf(event).value)}>
      ${options.map(
        ([value, text]) => html`<option value=${value} .selected=${live(value === chosen)}>${text}</option>`,
      )}
    </select>
  </label>`

function changeZone(speaker: ArraySpeaker, zoneId: number | null): void {
  // Has to be read before zoneId is overwritten. Speakers and map are drawn again only if the move
  // mutes or unmutes the speaker.
  const wasMuted = isZoneMuted(P, speaker.zoneId)
  speaker.zoneId = zoneId
  redraw.renderLists()
  if (isZoneMuted(P, zoneId) !== wasMuted) {
    redraw.buildSpeakers()
    redraw.scheduleMap()
  }
  save()
}

/** A speaker that becomes a flown array is aimed at the audience; one that was an array keeps its angles. */
function changeModel(speaker: ArraySpeaker, key: string): void {
  // Read before the model is replaced, or the former kind would be lost.
  const wasArray = MODELS.get(speaker.model)?.kind === 'array'
  speaker.model = key
  const { kind, h, elH } = MODELS.get(key)!
  if (kind === 'array') {
    // One's own cabinet in place of a single loudspeaker is a single one too.
    speaker.n ||= key === PROJECT_CABINET ? 1 : USUAL_COUNT
    // A count kept from the former model may exceed what is allowed with the new one.
    if (speaker.n > allowanceOf(speaker)) setCabinetCount(speaker, allowanceOf(speaker))
    if (!wasArray) aim(speaker, P)
  }
  // The spacing is only ever raised: with a cabinet 0.6 m high, 0.5 becomes 0.6 and 0.8 stays.
  const { subgrid } = speaker
  // A taller cabinet needs taller tiers.
  if (subgrid?.layout === 'stack') subgrid.spacingY = Math.max(subgrid.spacingY ?? 0, h || elH || 0)
  commit()
}
