import { hasFigure } from '../../core/geometry/box-dims'
import { isEnglish } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { g, show, t } from '../shell/page-helpers'
import { redrawBoxDiagram } from './box-diagram'
import { hasPort } from './built-port'
import { refreshNetworkPanels } from './network/panel-cut-list'
import { dropChains, ensureDefaultSegments } from './network/segment-chain'
import { renderSegmentEditor } from './network/segment-editor'
import { syncNetworkDucts } from './network/segment-markers'
import { schedSim } from './simulation'

/** Shows what belongs to the box type. Hidden fields keep their values and are still sent. */
export function onBoxTypeChange(): void {
  const type = g('boxType')
  show('portSection', hasPort(type))
  // A transmission line is as long as its tuning asks for.
  show('tuningSection', hasPort(type) || type === 'transmission')
  show('networkEditorCard', type === 'network')
  show('networkPanelsCard', type === 'network')
  if (type === 'network') {
    ensureDefaultSegments()
    renderSegmentEditor()
    refreshNetworkPanels()
  }
  syncNetworkDucts()
  page.redrawAllViews?.()
}

/** A duct and chamber path counts before every box type, so whoever wants the type again has to give up the path. */
function removeNetworkPath(): void {
  const question = isEnglish()
    ? 'Remove the duct and chamber path from this design?'
    : 'Hapus jalur duct dan chamber dari desain ini?'
  if (!confirm(question)) return
  dropChains()
  page.refreshChamberVolumeState?.()
  onBoxTypeChange()
  schedSim()
}

export function onBoxShapeChange(): void {
  const shape = g('boxShape')
  show('wedgeTiltRow', hasFigure(shape, 'tiltDeg'))
  show('taperWidthRow', hasFigure(shape, 'taperDeg'))
  show('noseLengthRow', hasFigure(shape, 'noseLengthMm'))
  show('noseWidthRow', hasFigure(shape, 'noseWidthMm'))
  redrawCabinet()
  schedSim()
}

/** Redraws every drawing of the cabinet's outer form. */
export function redrawCabinet(): void {
  redrawBoxDiagram()
  page.redrawAllViews?.()
  page.update3D?.()
}

/** With a slot width the diameter slider sets the slot's height. */
export function onPortShapeChange(): void {
  t('portDiamRowLabel', Number(g('slotPortW')) > 0 ? 'Port Height (slot)' : 'Port Diameter')
}

const published = publish({ onBoxTypeChange, removeNetworkPath, onBoxShapeChange, onPortShapeChange })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
