/*
 * Fills the cut list from the form's present box, without asking the server. The published
 * renderCutList shows either the message about an empty size or the table that listOf makes of the
 * shell's panels. Nothing is kept between calls, so each one reads the box anew.
 */
import { html } from 'lit-html'
import type { BoxDims } from '../../../contract/box-dims'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import { boxDims, emptySize } from '../../design/box-dims'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'

/**
 * Keyed by a panel's shape; a shape without an entry here would leave its tag cell blank.
 */
const TAGS = { rectangle: 'RECT', trapezoid: 'TRAP', polygon: 'POLY' }

/** Shows the shell's panels in the right rail. It runs in every frame of a drag. */
function renderCutList(): void {
  // Checked first, so that panels are only built once no size is empty.
  const missing = emptySize()
  renderInto('cutListBody', missing ? html`<p class="faint">${missing}</p>` : listOf(boxDims()))
}

function listOf(box: BoxDims) {
  const panels = buildPanels(box)
  if (!panels.length) return html`<p class="faint">—</p>`
  return html`<table>
      <tbody>
        ${panels.map(
          (panel, i) => html`<tr>
            <td class="faint">${i + 1}</td>
            <td>${panel.name}</td>
            <td class="cut-tag ${panel.shape === 'rectangle' ? 'faint' : 'warn'}">${TAGS[panel.shape]}</td>
            <td class="num">${sizeText(panel, Math.round)} mm</td>
          </tr>`,
        )}
      </tbody>
    </table>
    <p class="note">${panels.length} panels · ${g('material') || 'mdf'} ${box.T}mm</p>`
}

const published = publish({ renderCutList })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
