/*
 * Compares the litres that the groups need with those inside the shell, and shows the verdict in
 * the multi-way panel. The need is the sum of the sub-boxes and the air in the ports, where
 * simulated port figures are passed along with each group's own. If it fits, a hint about the
 * leftover volume may follow; otherwise a warning quotes the box dimensions.
 */
import { html } from 'lit-html'
import type { DriverGroup } from '../../../contract/driver-group'
import type { PortRecommendation } from '../../../contract/simulation'
import { innerLitres } from '../../../core/geometry/box-dims'
import { isAcousticDivider } from '../../../core/geometry/interior/panel-record'
import { sumOf } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import { boxDims } from '../../design/box-dims'
import { builtPort, groupHasPort } from '../../design/built-port'
import { isMultiWayActive } from '../../design/form-values'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { driverGroups, litresOf, segmentsOf } from '../groups/driver-groups'
import { groupPort } from '../groups/payload'
import { simulatedPorts } from '../results/stored-result'

/** Litres inside the shell, before dividers and braces. */
export const shellNetInternalLiters = (): number => innerLitres(boxDims())

/** A duct path takes its room whoever plays through it. */
const takesRoom = (group: DriverGroup) => takesShare(group) || segmentsOf(group).length > 0

/** Litres that the groups take: their sub-boxes, and the air in their ports, whose tubes stand in those. */
export function neededLiters() {
  const simulated = simulatedPorts()
  const boxes = sumOf(driverGroups.filter(takesRoom), litresOf)
  // All groups are passed here, unfiltered, because `i` must stay the group's own place in the
  // simulated list.
  const ports = sumOf(driverGroups, (group, i) => portLiters(group, simulated[i]))
  // Less than 0.05 L would be printed as 0.0, so the text leaves it out; `total` still contains
  // it.
  const text = `${boxes.toFixed(1)}L${ports < 0.05 ? '' : ` + port ${ports.toFixed(1)}L`}`
  return { boxes, total: boxes + ports, text }
}

function portLiters(group: DriverGroup, simulated?: Partial<PortRecommendation>): number {
  if (!groupHasPort(group)) return 0
  const { width, height, isSlot, count, length = 0 } = builtPort(groupPort(group), simulated)
  const opening = isSlot ? width * height : Math.PI * (width / 2) ** 2
  // One litre is 1e6 mm³, and the factor 10 brings the length from cm to mm. A single round port
  // with a width of 100 and a length of 20 holds π × 50² × 200 / 1e6 = 1.57 L. A port without a
  // length counts as 0.
  return (count * opening * length * 10) / 1e6
}

/** Says whether the groups' sub-boxes fit into the shell together. */
export function updateVolumeFitCheck(): void {
  // The empty string clears an earlier verdict when the mode is left or the last group is gone.
  renderInto('mwVolumeFit', isMultiWayActive() && driverGroups.length ? verdict() : '')
}

function verdict() {
  const net = shellNetInternalLiters()
  const needed = neededLiters()
  // An exact match still counts as fitting, with 0 L left over.
  if (needed.total <= net) {
    const fits = `✓ Total volume grup (${needed.text}) muat dalam shell fisik (${net.toFixed(1)}L net internal).`
    return html`<p class="note">${fits}${remainder(net - needed.total, needed.boxes)}</p>`
  }
  const warning =
    `⚠ Total volume sub-box semua grup (${needed.text}) LEBIH BESAR dari volume internal shell fisik saat ini ` +
    `(${net.toFixed(1)}L, dari ${g('boxW')}×${g('boxH')}×${g('boxD')}mm dinding ${g('wallThick')}mm). ` +
    'Perbesar Box Dimensions atau kecilkan volume grup — belum termasuk ruang untuk divider/bracing.'
  return html`<p class="warn-box banner bad">${warning}</p>`
}

/** A woofer hears all the air that isn't closed off from it, and is tuned lower by what nobody typed. */
function remainder(litres: number, boxes: number): string {
  const isDivided = page.DS?.elements.some(isAcousticDivider)
  // One group with a duct path is enough to drop the hint, even if other groups have typed
  // volumes.
  const isTyped = driverGroups.some(takesShare) && !driverGroups.some(group => segmentsOf(group).length)
  // Only more than a quarter of the sub-boxes' litres is worth a hint: with 40 L of boxes, 10 L
  // left over stays silent and 10.1 L is reported.
  if (litres <= boxes / 4 || isDivided || !isTyped) return ''
  return ` Sisa ${litres.toFixed(1)}L: yang tidak terisi driver, horn, dan bracing harus ditutup rapat dari woofer, atau ikut diketik di Vol(L).`
}

const published = publish({ shellNetInternalLiters, updateVolumeFitCheck })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
