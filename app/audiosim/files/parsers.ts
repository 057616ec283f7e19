// The two kinds of measurement file. The first fault refuses the whole file, and names its line.
import { inLanguage } from '../../shell/i18n/tr'
import { byFrequency, type MeasuredPoint, type MeasurementType } from './dataset'

/** Holds for both kinds. It also bounds the text that a dataset carries into the project file. */
export const MAX_CSV_BYTES = 2 * 1024 * 1024

export interface ParsedMeasurement {
  type: MeasurementType
  rows: MeasuredPoint[]
  /** The file doesn't say what it measured. */
  assumedType?: true
}

/** `Number` alone would also take "", "0x10" and "Infinity". */
const DECIMAL = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i

function decimalIn(field: string, name: string, row: number): number {
  const value = DECIMAL.test(field) ? Number(field) : Number.NaN
  if (!Number.isFinite(value)) throw new Error(`Invalid ${name} at row ${row}`)
  return value
}

/** Each line that is neither blank nor a comment, trimmed, with its number in the user's file. */
function forEachLine(text: string, commentMarks: string, take: (line: string, row: number) => void): void {
  text.split(/\r\n?|\n/).forEach((whole, index) => {
    const line = whole.trim()
    if (line && !commentMarks.includes(line[0])) take(line, index + 1)
  })
}

function pointCollector() {
  const points: MeasuredPoint[] = []
  const rows: number[] = []
  /** Nearly every file ascends, and needs no map: only a row that breaks the order can repeat a frequency. */
  let rowOfFrequency: Map<number, number> | undefined
  return {
    /** `fields` are frequency, value and, unless it is absent or empty, phase. */
    add(fields: string[], valueName: string, row: number): void {
      const frequencyHz = decimalIn(fields[0], 'frequency', row)
      if (frequencyHz <= 0) throw new Error(`Invalid frequency at row ${row}`)
      const value = decimalIn(fields[1], valueName, row)
      const phaseDeg = fields[2] ? decimalIn(fields[2], 'phase', row) : null
      if (frequencyHz <= (points.at(-1)?.frequencyHz ?? 0)) {
        rowOfFrequency ??= new Map(points.map((point, i) => [point.frequencyHz, rows[i]]))
      }
      const first = rowOfFrequency?.get(frequencyHz)
      if (first) {
        throw new Error(
          `Duplicate frequency at row ${row} (${frequencyHz}Hz already defined at row ${first})`,
        )
      }
      rowOfFrequency?.set(frequencyHz, row)
      rows.push(row)
      points.push({ frequencyHz, value, phaseDeg })
    },
    ascending(whenEmpty: string): MeasuredPoint[] {
      if (points.length === 0) throw new Error(whenEmpty)
      return points.sort(byFrequency)
    },
  }
}

interface CsvHeader {
  type: MeasurementType
  columns: number
}

function csvHeader(fields: string[], row: number): CsvHeader {
  const type = /^frequency,(spl|impedance)(,phase)?$/.exec(fields.join().toLowerCase())?.[1]
  if (type === 'spl' || type === 'impedance') return { type, columns: fields.length }
  throw new Error(
    `Unsupported header at row ${row}: expected "frequency,spl[,phase]" or "frequency,impedance[,phase]"`,
  )
}

/** By hand: `split` and `map` on every line would take a quarter of a large file's time. */
function csvFields(line: string): string[] {
  const fields: string[] = []
  let start = 0
  for (let comma = line.indexOf(','); comma >= 0; comma = line.indexOf(',', start)) {
    fields.push(line.slice(start, comma).trim())
    start = comma + 1
  }
  fields.push(line.slice(start).trim())
  return fields
}

/** Our own format: a fixed header, then one point per line. */
export function parseMeasurementCsv(text: string): ParsedMeasurement {
  const points = pointCollector()
  let header: CsvHeader | undefined
  forEachLine(text, '#', (line, row) => {
    const fields = csvFields(line)
    if (!header) header = csvHeader(fields, row)
    else if (fields.length === header.columns) points.add(fields, `${header.type} value`, row)
    else
      throw new Error(`Malformed row at row ${row}: expected ${header.columns} columns, got ${fields.length}`)
  })
  if (!header) throw new Error('Empty measurement dataset — no header row found')
  return { type: header.type, rows: points.ascending('Empty measurement dataset — no data rows found') }
}

const VALUES = /[^\s,]+/g
const VALUES_WITH_THEIR_COMMAS = /(?:\d,(?=\d)|[^\s,])+/g

/** "100 85,5" is a spreadsheet's 85.5 dB, not 85 dB at 5°. */
const hasDecimalComma = (line: string) => /\d,\d/.test(line) && /[^\s,]\s+[^\s,]/.test(line)

/** Column titles and the like: a letter comes before any digit. */
const WORDS = /^[^\p{L}\d]*\p{L}/u

const WITHOUT_WORDS = {
  id: 'hapus baris itu, atau awali dengan tanda bintang (*)',
  en: 'delete that line, or begin it with an asterisk (*)',
}

/** What measuring programs export: frequency, magnitude and perhaps phase, without a header. */
export function parseFrdOrRewTxt(text: string): ParsedMeasurement {
  const points = pointCollector()
  forEachLine(text, '*#;', (line, row) => {
    // To skip it would be a guess: some stand over ohms, or over a phase before the level.
    if (WORDS.test(line)) throw new Error(`Invalid frequency at row ${row} — ${inLanguage(WITHOUT_WORDS)}`)
    const fields = line.match(VALUES) ?? []
    if (fields.length < 2 || fields.length > 3) {
      throw new Error(
        `Malformed row at row ${row}: expected "frequency magnitude [phase]" (2 or 3 values), got ${fields.length}`,
      )
    }
    // A value that keeps its comma is no number, and is refused under its own name.
    points.add(hasDecimalComma(line) ? line.match(VALUES_WITH_THEIR_COMMAS)! : fields, 'magnitude value', row)
  })
  const rows = points.ascending('Empty .frd/.txt measurement — no data rows found')
  return { type: 'spl', rows, assumedType: true }
}
