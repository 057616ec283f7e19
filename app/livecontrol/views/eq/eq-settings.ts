// What the toolbar does with all bands at once. Each operation ends with the text of the status line.
import { isRecord } from '../../../../core/is-record'
import { isEnglish } from '../../../shell/i18n/tr'
import { readDspClipboard, writeDspClipboard } from '../../components/dsp-clipboard'
import type { EqBandValue } from '../../transport/transport'
import type { EqBands } from './eq-bands'

export const EQ_KIND = 'eq'

/** Bands without a value are left out. */
export function settingsOf(bands: EqBands): { bands: Record<string, EqBandValue> } {
  const loaded = bands.values().flatMap((value, index) => (value ? [[bands.ids[index], value] as const] : []))
  return { bands: Object.fromEntries(loaded) }
}

const bandsIn = (settings: unknown) => (isRecord(settings) && isRecord(settings.bands) ? settings.bands : {})

/** Writes one band after another. `success` is claimed only when every band of the list was applied. */
async function writeAll(bands: EqBands, patchFor: (id: string) => unknown, success: string): Promise<string> {
  let applied = 0
  for (const id of bands.ids) {
    const patch = patchFor(id)
    const status = isRecord(patch) && (await bands.write(id, patch))
    if (status === 'APPLIED' || status === 'PREVIEWED') applied += 1
  }
  return applied === bands.ids.length
    ? success
    : isEnglish()
      ? `Only ${applied} of ${bands.ids.length} EQ bands were applied.`
      : `Hanya ${applied} dari ${bands.ids.length} band EQ yang diterapkan.`
}

export function copyEqSettings(bands: EqBands): string {
  const settings = settingsOf(bands)
  writeDspClipboard(EQ_KIND, settings, 'EQ')
  return `Copied all ${Object.keys(settings.bands).length} EQ bands.`
}

export async function pasteEqSettings(bands: EqBands): Promise<string> {
  const entry = readDspClipboard(EQ_KIND)
  if (!entry) return 'Copy EQ settings first.'
  const copied = bandsIn(entry.settings)
  return writeAll(
    bands,
    id => !bands.faultOf(copied[id]) && copied[id],
    `Pasted all ${bands.ids.length} EQ bands.`,
  )
}

/** Every band of the file is checked before the first is written. */
export async function loadEqSettings(bands: EqBands, settings: unknown): Promise<string> {
  const { ids } = bands
  const inFile = bandsIn(settings)
  if (!ids.every(id => id in inFile)) throw new Error(`The file must contain all ${ids.length} EQ bands.`)
  for (const [index, id] of ids.entries()) {
    const fault = bands.faultOf(inFile[id])
    if (!fault) continue
    throw new Error(
      isEnglish()
        ? `Band ${index + 1} of the file: ${fault}. Nothing was written.`
        : `Band ${index + 1} di file: ${fault}. Tidak ada yang ditulis.`,
    )
  }
  return writeAll(bands, id => inFile[id], `Loaded all ${ids.length} EQ bands from disk.`)
}

export const resetToFlat = (bands: EqBands) => writeAll(bands, id => bands.get(id) && { gain_db: 0 }, '')
