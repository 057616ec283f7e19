/*
 * Saves DSP settings as a JSON download and loads them back from a file the user picks. The
 * format, version and kind written on saving are what loading checks before it hands the settings
 * over.
 */
import { dl } from '../../shell/page-helpers'
import { jsonOf } from '../../shell/storage/file-json'

const FORMAT = 'quorsel-dsp-settings'

interface DspSettingsFile {
  format: typeof FORMAT
  version: 1
  kind: string
  label: string
  /** ISO 8601 in UTC */
  savedAt: string
  settings: unknown
}

export function downloadDspSettings(kind: string, settings: unknown, label: string): void {
  const savedAt = new Date().toISOString()
  const file: DspSettingsFile = { format: FORMAT, version: 1, kind, label, savedAt, settings }
  const blob = new Blob([JSON.stringify(file, null, 2)], { type: 'application/json' })
  // The date in the name is the UTC day, which near midnight can differ from the local one.
  dl(blob, `quorsel-${kind}-${savedAt.slice(0, 10)}.json`)
}

function readSettingsFile(text: string, kind: string): DspSettingsFile {
  const file = jsonOf(text)
  // Settings that are null, 0, false or an empty string are refused too.
  if (file?.format === FORMAT && file.version === 1 && file.kind === kind && file.settings) return file
  throw new Error('This file is not a compatible QUORSEL settings file.')
}

/** Asks for a file. Every failure, also one of `onLoad`, goes to `onError`; a closed dialog calls neither. */
export function loadDspSettings(
  kind: string,
  onLoad: (settings: unknown, file: DspSettingsFile) => unknown,
  onError: (error: unknown) => void,
): void {
  const picker = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: '.json,application/json',
  })
  const load = async () => {
    const picked = picker.files?.[0]
    if (!picked) return
    const file = readSettingsFile(await picked.text(), kind)
    // Awaited so that a rejected promise from `onLoad` also reaches `onError`.
    await onLoad(file.settings, file)
  }
  picker.addEventListener('change', () => load().catch(onError), { once: true })
  picker.click()
}
