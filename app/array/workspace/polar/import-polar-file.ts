/*
 * Reads a picked CSV file as a polar table, hands it to `measure` for the model of the selected
 * speaker, and tells the user in an alert how it went. An error in reading, parsing or measuring
 * ends in an alert as well.
 */
import { tr } from '../../../shell/i18n/tr'
import { messageOf } from '../../../shell/message-of'
import { g } from '../../../shell/page-helpers'
import { onFilePicked } from '../../../shell/storage/picked-file'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { parseCsvPolar } from '../../model/loudspeakers/polar-csv'
import { finishSaving, P } from '../project-store'
import { selection } from '../selection'
import { measure } from './import-polar'

/** Measures the model of the selected speaker. */
async function importPolarFile(file: File): Promise<void> {
  // Looked up before the file is read: the selection may change meanwhile.
  const { kind, id } = selection.sel
  const speaker = kind === 'spk' ? P.spk.find(speaker => speaker.id === id) : null
  const model = speaker && MODELS.get(speaker.model)
  if (!model) return alert(tr('csv_select_speaker_first'))
  // Whatever isn't V counts as horizontal.
  const axis = g('a3d-csvAxis') === 'V' ? 'V' : 'H'
  try {
    const table = parseCsvPolar(await file.text())
    measure(speaker.model, axis, table)
    const side = axis === 'H' ? 'horizontal' : 'vertikal'
    const size = `${table.angles.length} sudut × ${table.freqs.length} frekuensi`
    // The model has its table by now, so a save that didn't succeed only adds a warning to the
    // message of success.
    const notice = finishSaving() ? '' : `\n\n${tr('array_not_stored')}`
    alert(`Polar ${side} berhasil diimpor untuk "${model.name}" (${size}).${notice}`)
  } catch (error) {
    alert(`Gagal membaca CSV: ${messageOf(error)}`)
  }
}

onFilePicked('a3d-csvFile', importPolarFile)
