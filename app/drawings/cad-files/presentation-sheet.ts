import type { BomRequest } from '../../../contract/bom'
import type { GeometryModel, Vent } from '../../../contract/geometry-model'
import { isAirtight } from '../../../core/geometry/interior/panel-record'
import { sumOf } from '../../../core/numbers'
import { boxDims, emptySize } from '../../design/box-dims'
import { isMultiWayActive } from '../../design/form-values'
import { ownResult } from '../../design/simulation'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { simulatedPorts, stored } from '../../multiway/results/stored-result'
import { simulateChanges } from '../../multiway/simulation'
import { tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { publish } from '../../shell/page'
import { dl } from '../../shell/page-helpers'
import { posting, reach, reasonIn } from '../../shell/server/design-server'
import { shapeOfBill } from '../bill/bill-request'
import { drawnElements, MULTI_WAY } from '../drawn-cabinet'
import { groupVents } from '../geometry/group-vents'
import { buildGeometryModel } from '../geometry/present-geometry'

interface Sheet {
  svg: string
  file: Blob
  /** Of the file. It is never released: a window that shows it may be reloaded or saved from. */
  address: string
  name: string
}

/**
 * Has the design server draw the cabinet as it stands at this moment on one page, and hands that to `use`. Nothing is
 * kept for a later press: by then wood would be cut for a former cabinet.
 */
async function drawCabinet(use: (sheet: Sheet) => void, onFailure?: () => void): Promise<void> {
  showBusy(true)
  try {
    const missing = emptySize()
    if (missing) throw new Error(missing)
    await simulateChanges()
    const geometry = buildGeometryModel()
    const svg = await sheetOf(geometry)
    const file = new Blob([svg], { type: 'image/svg+xml' })
    const sheet = { svg, file, address: URL.createObjectURL(file), name: fileNameOf(geometry) }
    offer(sheet)
    use(sheet)
  } catch (error) {
    onFailure?.()
    alert(`Engineering drawing generation failed: ${messageOf(error)}`)
  } finally {
    showBusy(false)
  }
}

const generatePresentationSheet = () => drawCabinet(({ address }) => window.open(address, '_blank'))

function showBusy(isBusy: boolean): void {
  const button = document.querySelector<HTMLButtonElement>('#presentationBtn')
  if (!button) return
  button.disabled = isBusy
  button.textContent = isBusy ? '📐 Generating…' : tr('file_drawing')
}

async function sheetOf(geometry: GeometryModel): Promise<string> {
  // Taken now: the result must be that of the box as it was when the button was pressed.
  const simulation = ownResult()
  const vents = presentVents(geometry)
  const bom = await (await answerTo('/bom', billRequest(geometry), 'BOM calculation failed')).json()
  // While groups are on, the form's box type is that of the hidden single driver.
  const meta = { ...geometry.metadata, ...(isMultiWayActive() && { boxType: MULTI_WAY }) }
  const dividers = drawnElements().filter(isAirtight)
  const request = { geometry, bom, simulation, meta, dividers, ...(vents.length > 0 && { vents }) }
  return (await answerTo('/cad/presentation/sheet', request, 'Engineering drawing generation failed')).text()
}

/** The design's ports that its model doesn't list. */
function presentVents({ metadata }: GeometryModel): Vent[] {
  if (!isMultiWayActive()) {
    return metadata.boxType === 'bandpass' ? buildGeometryModel({ boxType: 'ported' }).ports : []
  }
  return groupVents(driverGroups, boxDims(), stored.status === 'current' ? simulatedPorts() : [])
}

async function answerTo(path: string, record: unknown, failure: string): Promise<Response> {
  const response = await reach(path, posting(record))
  if (!response.ok) throw new Error((await reasonIn(response)) || failure)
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

const downloadLink = document.querySelector<HTMLAnchorElement>('#presentationDownload')
const printButton = document.getElementById('presentationPdfBtn')

const fileNameOf = ({ cabinet }: GeometryModel) => {
  const size = [cabinet.width_mm, cabinet.height_mm, cabinet.depth_mm].map(Math.round).join('x')
  return `quorsel_engineering_${size}.svg`
}

function offer({ address, name }: Sheet): void {
  if (downloadLink) Object.assign(downloadLink, { href: address, download: name, hidden: false })
  printButton?.removeAttribute('hidden')
}

downloadLink?.addEventListener('click', event => {
  // The link itself holds the last sheet that was drawn.
  event.preventDefault()
  drawCabinet(({ file, name }) => dl(file, name))
})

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

/** Opens the print dialog on the cabinet's sheet. */
function printPresentationPdf(): void {
  // Opened by the press itself: later the browser takes it for a popup.
  const printWindow = !printButton?.hidden && window.open('', '_blank')
  if (printWindow) {
    drawCabinet(
      ({ svg }) => printIn(printWindow, svg),
      () => printWindow.close(),
    )
  } else if (printButton?.hidden) alert('Generate an engineering drawing first.')
  else alert('Popup blocked — allow popups for this site to print/save as PDF.')
}

function printIn(printWindow: Window, svg: string): void {
  printWindow.document.write(printPage(svg))
  // The content policy runs no script that is written into the new window, so the dialog is opened from here.
  printWindow.onload = () => {
    printWindow.focus()
    printWindow.print()
  }
  printWindow.document.close()
}

const published = publish({ generatePresentationSheet, printPresentationPdf })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
