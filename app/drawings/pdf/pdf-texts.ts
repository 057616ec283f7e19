import type { PortRecommendation, SimResult } from '../../../contract/simulation'
import type { Form } from '../../design/form-values'

/** Always seven, with the form's values as they were typed. What there is no result for stays empty. */
export function specificationLines(form: Form, metrics?: SimResult['metrics']): string[] {
  const capitals = (id: string) => form(id).toUpperCase()
  const dimensions = `W${form('boxW')} × H${form('boxH')} × D${form('boxD')} mm`
  const motor = `Re: ${form('Re')}Ω  Bl: ${form('Bl')} T·m`
  return [
    `Project: ${form('projName') || 'Speaker Cabinet'}`,
    `Box Type: ${capitals('boxType')}  |  Volume: ${form('boxVolume')} L`,
    `Dimensions: ${dimensions}  |  Wall: ${form('wallThick')}mm ${capitals('material')}`,
    `Bracing: ${capitals('bracingType')}  |  Damping: ${capitals('damping')}`,
    `Driver Fs: ${form('Fs')}Hz  Qts: ${form('Qts')}  Vas: ${form('Vas')}L  ${motor}`,
    metrics
      ? `F3: ${metrics.f3}Hz  Max SPL: ${metrics.maxSPL.toFixed(1)} dBSPL  Qtc: ${metrics.qtc || '—'}`
      : '',
    metrics?.portRecommendation ? portLine(metrics.portRecommendation) : '',
  ]
}

function portLine({ shape, widthMm, heightMm, diameter, length, count }: PortRecommendation): string {
  const mouth = shape === 'slot' ? `${widthMm}×${heightMm}mm` : `Ø${diameter}cm`
  return `Port: ${mouth} × L${length}cm × ${count}pc`
}

export function pdfFileName(projectName: string, now: Date): string {
  const name = (projectName || 'cabinet').toLowerCase().replace(/\s/g, '_')
  return `quorsel_${name}_${now.toISOString().slice(0, 10)}.pdf`
}
