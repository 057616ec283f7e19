/*
 * Words the drawing set's specification and its file name. The lines mix the form's text with the
 * cabinet's computed volume, metrics and port, and a missing result blanks its own line, so the
 * others keep their index.
 */
import { type BuiltPort, openingText } from '../../design/built-port'
import type { Form } from '../../design/form-values'
import type { DrawnCabinet } from '../drawn-cabinet'

/**
 * Always seven, with the form's values as they were typed. What there is no result for stays empty, and what each
 * driver group has for itself.
 */
export function specificationLines(form: Form, cabinet: DrawnCabinet): string[] {
  const { boxType, volume, port, metrics } = cabinet
  const capitals = (id: string) => form(id).toUpperCase()
  const dimensions = `W${form('boxW')} × H${form('boxH')} × D${form('boxD')} mm`
  const motor = `Re: ${form('Re')}Ω  Bl: ${form('Bl')} T·m`
  // Without a volume the second line just loses its ending, while the driver's line goes blank.
  // The port's line needs metrics as well as a port.
  return [
    `Project: ${form('projName') || 'Speaker Cabinet'}`,
    `Box Type: ${boxType.toUpperCase()}${volume ? `  |  Volume: ${volume} L` : ''}`,
    `Dimensions: ${dimensions}  |  Wall: ${form('wallThick')}mm ${capitals('material')}`,
    `Bracing: ${capitals('bracingType')}  |  Damping: ${capitals('damping')}`,
    volume ? `Driver Fs: ${form('Fs')}Hz  Qts: ${form('Qts')}  Vas: ${form('Vas')}L  ${motor}` : '',
    metrics
      ? `F3: ${metrics.f3}Hz  Max SPL: ${metrics.maxSPL.toFixed(1)} dBSPL  Qtc: ${metrics.qtc || '—'}`
      : '',
    metrics && port ? portLine(port) : '',
  ]
}

const portLine = (port: BuiltPort) => `Port: ${openingText(port)} × L${port.length}cm × ${port.count}pc`

export function pdfFileName(projectName: string, now: Date): string {
  // Each whitespace character becomes its own underscore, so two spaces give two.
  const name = (projectName || 'cabinet').toLowerCase().replace(/\s/g, '_')
  // The day is that of UTC, not of the user's clock.
  return `quorsel_${name}_${now.toISOString().slice(0, 10)}.pdf`
}
