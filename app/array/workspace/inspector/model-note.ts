import { inLanguage } from '../../../shell/i18n/tr'
import { PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import { isSubRange, type LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'

/** Tells how far the prediction of a model can be trusted, and where its figures come from. */
export function modelNote(key: string, model: LoudspeakerModel) {
  const { spl, splBasis, peakSpl, polarH, polarV, dataSource } = model
  // The prediction goes by the horn where there is one.
  const { coverageH, coverageV } = model.hornDirectivity ?? { coverageH: model.bwH, coverageV: model.bwV }
  const isDatasheet = model.profileQuality === 'datasheet'
  const quiet = quietness(key, model)
  const text = [
    // Some of the catalogue's texts end with a full stop of their own.
    `Model: ${status(key, model).replace(/\.$/, '')}`,
    polarH ? ', polar H: data CSV' : '',
    polarV ? ', polar V: data CSV' : '',
    `. SPL acuan ${spl.toFixed(1)} dB pada 1 m`,
    splBasis ? ` (${splBasis})` : '',
    Number.isFinite(peakSpl) ? `; SPL puncak datasheet ${peakSpl?.toFixed(1)} dB` : '',
    `; sebaran hitung ${coverageH >= 360 ? 'omni' : `${coverageH}° × ${coverageV}°`}.`,
    quiet && ` ${inLanguage(quiet)}`,
    ' Respons dan polar hasil prediksi masih pendekatan, bukan simulasi pabrikan.',
  ]
  return {
    text: text.join(''),
    source: dataSource ? `Sumber: ${dataSource}.` : '',
    isWarning: isDatasheet || quiet !== '' || Boolean(model.directivityUnverified && !polarV),
  }
}

/** Why a model plays far below what the cabinet itself can do; empty where it doesn't. */
function quietness(key: string, model: LoudspeakerModel) {
  if (model.splBasis?.includes('1 W')) return AT_ONE_WATT
  // A cabinet of driver groups plays by its own curve instead.
  return key === PROJECT_CABINET && isSubRange(model) && !model.splCurve ? AS_SUBWOOFER : ''
}

const AT_ONE_WATT = {
  id: 'Model ini berbunyi pada sensitivitasnya (1 W), sekitar 20 dB di bawah level penuhnya: levelnya tidak bisa dibandingkan dengan merek lain.',
  en: "This model plays at its sensitivity (1 W), some 20 dB below its full level: it can't be judged beside other makes.",
}

const AS_SUBWOOFER = {
  id: 'Dengan satu driver dan F3 di bawah 100 Hz kabinet ini dihitung sebagai subwoofer: di atas 150 Hz hampir tidak berbunyi.',
  en: 'With one driver and an F3 below 100 Hz this cabinet counts as a subwoofer: above 150 Hz it is all but silent.',
}

function status(key: string, { profileQuality, directivityStatus, polarV }: LoudspeakerModel): string {
  const directivity = directivityStatus ? ` · ${directivityStatus}` : ''
  if (profileQuality === 'datasheet') {
    return `profil spesifikasi pabrikan; GLL belum diekstrak${directivity}`
  }
  if (key !== PROJECT_CABINET) return 'model generik (parametrik)'
  return `model Quorsel — data dari project aktif${polarV ? ' · polar vertikal CSV tersedia' : directivity}`
}
