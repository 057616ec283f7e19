import type { BomRequest } from '../../../contract/bom'
import type { GeometryModel, Vent } from '../../../contract/geometry-model'
import { sumOf } from '../../../core/numbers'
import { boxDims } from '../../design/box-dims'
import { ownResult } from '../../design/simulation'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { isMultiWayActive } from '../../multiway/mode'
import { simulatedPorts, stored } from '../../multiway/results/stored-result'
import { simulateChanges } from '../../multiway/simulation'
import { posting, reach, refusalOf } from '../../shell/design-server'
import { tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { shapeOfBill } from '../bill/bill-request'
import { groupVents } from '../geometry/group-vents'
import { buildGeometryModel } from '../geometry/present-geometry'

let lastPresentationSVG = ''

/** Has the design server draw the cabinet on one page, opens that page and offers it for saving and printing. */
async function generatePresentationSheet(): Promise<void> {
  showBusy(true)
  try {
    await simulateChanges()
    const geometry = buildGeometryModel()
    lastPresentationSVG = await sheetOf(geometry)
    const address = URL.createObjectURL(new Blob([lastPresentationSVG], { type: 'image/svg+xml' }))
    window.open(address, '_blank')
    offer(address, geometry)
  } catch (error) {
    alert(`Engineering drawing generation failed: ${messageOf(error)}`)
  } finally {
    showBusy(false)
  }
}

function showBusy(isBusy: boolean): void {
  const button = document.querySelector<HTMLButtonElement>('#presentationBtn')
  if (!button) return
  button.disabled = isBusy
  button.textContent = isBusy ? '📐 Generating…' : tr('file_drawing')
}

async function sheetOf(geometry: GeometryModel): Promise<string> {
  // Taken now: the result must be that of the box as it was when the button was pressed.
  const simulation = ownResult()
  const vents = presentVents()
  const bom = await (await answerTo('/bom', billRequest(geometry), 'BOM calculation failed')).json()
  const request = { geometry, bom, simulation, meta: geometry.metadata, ...(vents.length > 0 && { vents }) }
  return (await answerTo('/cad/presentation/sheet', request, 'Engineering drawing generation failed')).text()
}

/** The design's ports that its model doesn't list. */
function presentVents(): Vent[] {
  if (!isMultiWayActive()) {
    return g('boxType') === 'bandpass' ? buildGeometryModel({ boxType: 'ported' }).ports : []
  }
  return groupVents(driverGroups, boxDims(), stored.status === 'current' ? simulatedPorts() : [])
}

async function answerTo(path: string, record: unknown, failure: string): Promise<Response> {
  const response = await reach(path, posting(record))
  if (!response.ok) throw new Error((await refusalOf(response)) || failure)
  return response
}

const billRequest = ({ cabinet, ports, metadata }: GeometryModel): BomRequest => ({
  W: cabinet.width_mm,
  H: cabinet.height_mm,
  D: cabinet.depth_mm,
  wallT: cabinet.wallThickness_mm,
  material: metadata.material,
  boxType: metadata.boxType,
  // Ports that each have a place of their own are still alike.
  portDiam: (ports[0]?.dimensions_mm.diameter ?? 0) / 10,
  portLen: (ports[0]?.dimensions_mm.length ?? 0) / 10,
  portCount: sumOf(ports, port => port.dimensions_mm.count) || 1,
  ...shapeOfBill(),
})

/** An earlier sheet's address is not released: its window may still be open, and be reloaded or saved from. */
function offer(address: string, { cabinet }: GeometryModel): void {
  const link = document.querySelector<HTMLAnchorElement>('#presentationDownload')
  if (link) {
    const size = [cabinet.width_mm, cabinet.height_mm, cabinet.depth_mm].map(Math.round).join('x')
    link.href = address
    link.download = `quorsel_engineering_${size}.svg`
    link.hidden = false
  }
  document.getElementById('presentationPdfBtn')?.removeAttribute('hidden')
}

const printPage = (svg: string) => `<!doctype html>
<html>
  <head>
    <meta charset="utf-8" />
    <title>QUORSEL Engineering Drawing</title>
    <style>
      @page { size: A3 landscape; margin: 0 }
      html, body { margin: 0; padding: 0; background: white }
      body > svg { display: block; width: 100%; height: auto }
    </style>
  </head>
  <body>${svg}</body>
</html>`

/** Opens the print dialog on the last sheet. */
function printPresentationPdf(): void {
  const printWindow = lastPresentationSVG && window.open('', '_blank')
  if (printWindow) printIn(printWindow)
  else if (!lastPresentationSVG) alert('Generate an engineering drawing first.')
  else alert('Popup blocked — allow popups for this site to print/save as PDF.')
}

function printIn(printWindow: Window): void {
  printWindow.document.write(printPage(lastPresentationSVG))
  // The content policy runs no script that is written into the new window, so the dialog is opened from here.
  printWindow.onload = () => {
    printWindow.focus()
    printWindow.print()
  }
  printWindow.document.close()
}

const published = publish({ generatePresentationSheet, printPresentationPdf })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
