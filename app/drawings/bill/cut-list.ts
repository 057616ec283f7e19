import { html, nothing } from 'lit-html'
import type { GeometryModel } from '../../../contract/geometry-model'
import { sizeText } from '../../../core/geometry/shell/panels'
import { emptySize } from '../../design/box-dims'
import { publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { buildGeometryModel } from '../geometry/present-geometry'

const TAGS = { rectangle: 'RECT', trapezoid: 'TRAP', polygon: 'POLY' }

/** Shows the shell's panels in the right rail. It runs in every frame of a drag. */
function renderCutList(): void {
  const missing = emptySize()
  try {
    renderInto('cutListBody', missing ? html`<p class="faint">${missing}</p>` : listOf(buildGeometryModel()))
  } catch {
    renderInto('cutListBody', nothing)
  }
}

function listOf({ panels, metadata, cabinet }: GeometryModel) {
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
    <p class="note">${panels.length} panels · ${metadata.material} ${cabinet.wallThickness_mm}mm</p>`
}

const published = publish({ renderCutList })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
