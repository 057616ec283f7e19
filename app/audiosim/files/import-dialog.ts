/*
 * Takes a measurement file from the file picker to the list in two steps. A picked file is checked
 * for size, read and parsed, and then waits in `pending` while the user fills in the reference
 * form. Confirming builds the dataset from both and adds it to the list; cancelling, or opening or
 * closing the dialog, drops what waits. The form is shown when a file starts to wait and hidden
 * when it is dropped.
 */
import { messageOf } from '../../shell/message-of'
import { g, t, toast } from '../../shell/page-helpers'
import { takePickedFile } from '../../shell/storage/picked-file'
import { createMeasurementDataset } from './dataset'
import { addMeasurement, showMeasurements } from './dataset-list'
import { MAX_CSV_BYTES, type ParsedMeasurement, parseFrdOrRewTxt, parseMeasurementCsv } from './parsers'

/** A file that has been read and waits for its reference form. */
interface PendingImport extends ParsedMeasurement {
  sourceFilename: string
  rawText: string
}

/**
 * Room for one file: a later one that parses takes the place of the one that waits.
 */
let pending: PendingImport | null = null

const element = (id: string) => document.getElementById(id)!
const field = (id: string) => element(id) as HTMLInputElement

export function openMeasurementsModal(): void {
  element('measurementsModal').hidden = false
  cancelMeasurementImport()
  showMeasurements()
}

export function closeMeasurementsModal(): void {
  element('measurementsModal').hidden = true
  cancelMeasurementImport()
}

export const triggerMeasurementImport = () => element('measurementCsvInput').click()
export const triggerFrdImport = () => element('measurementFrdInput').click()

interface FileKind {
  parse(text: string): ParsedMeasurement
  /** What the notices call its size limit, and the kind itself. */
  limitName: string
  name: string
}

const CSV: FileKind = { parse: parseMeasurementCsv, limitName: 'import CSV measurement', name: 'measurement' }
const FRD: FileKind = { parse: parseFrdOrRewTxt, limitName: 'import', name: '.frd/.txt' }

export const handleMeasurementCsvFile = (picker: HTMLInputElement) => readPickedFile(picker, CSV)
export const handleFrdFile = (picker: HTMLInputElement) => readPickedFile(picker, FRD)

const MIB = 1024 * 1024

async function readPickedFile(picker: HTMLInputElement, kind: FileKind): Promise<void> {
  const file = takePickedFile(picker)
  if (!file) return
  try {
    // Checked before the text is read, so an oversized file never gets into memory as a string. A
    // file of 3 MiB is reported as 3.00MB against a limit of 2MB.
    if (file.size > MAX_CSV_BYTES) {
      const [size, limit] = [(file.size / MIB).toFixed(2), MAX_CSV_BYTES / MIB]
      throw new Error(`File terlalu besar (${size}MB) — batas ${kind.limitName} adalah ${limit}MB`)
    }
    const rawText = await file.text()
    // `parse` throws at the first fault, before the form is touched, so a file that was already
    // waiting stays.
    askForReference({ ...kind.parse(rawText), sourceFilename: file.name, rawText })
  } catch (error) {
    toast(`✗ Gagal import ${kind.name}: ${messageOf(error)}`)
  }
}

function askForReference(read: PendingImport): void {
  pending = read
  const { type, assumedType, rows, sourceFilename } = read
  // Takes off one known extension in any case: "a.b.FRD" becomes "a.b". If the user empties the
  // field, the dataset falls back on the full file name.
  field('measRefLabel').value = sourceFilename.replace(/\.(csv|frd|txt)$/i, '')
  // Otherwise the conditions typed for the former file would pass to this one.
  for (const id of ['measRefDistance', 'measRefAxis', 'measRefExcitation', 'measRefLevel'])
    field(id).value = ''
  const assumption = assumedType ? ' (diasumsikan — .frd/.txt tidak mencantumkan tipe)' : ''
  t('measImportSummary', `${type.toUpperCase()}${assumption} · ${rows.length} titik · ${sourceFilename}`)
  element('measImportForm').hidden = false
}

export function confirmMeasurementImport(): void {
  if (!pending) return
  const typed = (id: string) => g(id).trim()
  // A blank distance has to be caught before `Number`, which would turn "" into 0 and so into a
  // stated distance.
  const dataset = createMeasurementDataset({
    ...pending,
    label: typed('measRefLabel'),
    reference: {
      distanceM: typed('measRefDistance') ? Number(typed('measRefDistance')) : null,
      excitation: typed('measRefExcitation'),
      levelReference: typed('measRefLevel'),
      axis: typed('measRefAxis'),
    },
  })
  toast(`✓ Measurement diimpor: ${dataset.label} (${dataset.data.length} titik)`)
  // Clears `pending`, so a second confirmation stops at the check above and can't add the file
  // twice.
  cancelMeasurementImport()
  addMeasurement(dataset)
}

export function cancelMeasurementImport(): void {
  pending = null
  element('measImportForm').hidden = true
}
