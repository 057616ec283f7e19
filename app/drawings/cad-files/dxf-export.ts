import { saveDrawing } from '../../design/network/drawing-download'
import { publish } from '../../shell/page'
import { g, toast } from '../../shell/page-helpers'
import { asQuery, shellFigures } from './shell-query'

/** Downloads the walls as one of the designer's views shows them. */
function exportViewDXF(view: string): void {
  toast(`Exporting ${view} DXF…`)
  saveDrawing(`/cad/dxf?${asQuery({ view, ...shellFigures() })}`)
}

/** Downloads the shell's panels, shaped for the chosen corner joint. */
function exportShellPanelsDXF(): void {
  const { noseW, noseLen, ...box } = shellFigures()
  const query = asQuery({ ...box, joint: g('cornerJoint') || 'butt', ...(noseLen > 0 && { noseW, noseLen }) })
  toast('Exporting shell panel cut-list DXF…')
  saveDrawing(`/cad/shell-panels-dxf?${query}`)
}

const published = publish({ exportViewDXF, exportShellPanelsDXF })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
