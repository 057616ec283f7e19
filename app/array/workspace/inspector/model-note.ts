import { PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'

/** Tells how far the prediction of a model can be trusted, and where its figures come from. */
export function modelNote(key: string, model: LoudspeakerModel) {
  const { spl, splBasis, peakSpl, polarH, polarV, dataSource } = model
  // The prediction goes by the horn where there is one.
  const { coverageH, coverageV } = model.hornDirectivity ?? { coverageH: model.bwH, coverageV: model.bwV }
  const isDatasheet = model.profileQuality === 'datasheet'
  const text = [
    // Some of the catalogue's texts end with a full stop of their own.
    `Model: ${status(key, model).replace(/\.$/, '')}`,
    polarH ? ', polar H: data CSV' : '',
    polarV ? ', polar V: data CSV' : '',
    `. SPL acuan ${spl.toFixed(1)} dB pada 1 m`,
    splBasis ? ` (${splBasis})` : '',
    Number.isFinite(peakSpl) ? `; SPL puncak datasheet ${peakSpl?.toFixed(1)} dB` : '',
    `; sebaran hitung ${coverageH >= 360 ? 'omni' : `${coverageH}° × ${coverageV}°`}.`,
    ' Respons dan polar hasil prediksi masih pendekatan, bukan simulasi pabrikan.',
  ]
  return {
    text: text.join(''),
    source: dataSource ? `Sumber: ${dataSource}.` : '',
    isWarning: isDatasheet || Boolean(model.directivityUnverified && !polarV),
  }
}

function status(key: string, { profileQuality, directivityStatus, polarV }: LoudspeakerModel): string {
  const directivity = directivityStatus ? ` · ${directivityStatus}` : ''
  if (profileQuality === 'datasheet') {
    return `profil spesifikasi pabrikan; GLL belum diekstrak${directivity}`
  }
  if (key !== PROJECT_CABINET) return 'model generik (parametrik)'
  return `model Quorsel — data dari project aktif${polarV ? ' · polar vertikal CSV tersedia' : directivity}`
}
