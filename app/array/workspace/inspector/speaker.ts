import { html, nothing } from 'lit-html'
import { type ArraySpeaker, isSubGroup, type SubGroup } from '../../model/array-project'
import { redraw } from '../redraw'
import { nameField } from './name-field'

/** What stands below the header for a sub group. */
export const subGroup = { sections: (_group: SubGroup): unknown => nothing }

export const speakerInspector = (speaker: ArraySpeaker) => html`
  <h3>Speaker</h3>
  ${nameField(speaker, 'Nama speaker', () => redraw.drawResp())}
  ${isSubGroup(speaker) ? subGroup.sections(speaker) : nothing}
`
