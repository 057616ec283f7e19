/*
 * Puts sound levels into words and figures for the assistant. The maxima of a single driver and of
 * the bands of a multi-way system are written as text that sets the simulated maximum beside the
 * electrical headroom, with a margin wherever a target is given. The room estimate stands apart:
 * it returns a record, built by adding room gain, boundary loading and distance loss to an
 * anechoic level. Everything is worked out from the arguments, and no state is kept.
 */
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import type { SimMetrics } from '../../../contract/simulation'
import { clamp, rounded, signed } from '../../../core/numbers'
import { powerGain } from '../../design/results/response-series'

type Target = number | null | undefined

/**
 * Positive when the level exceeds the target: 118 against 120 leaves a margin of -2.
 */
const margin = (level: number, target: number) =>
  `vs target ${target}dB: ${signed(level - target, 1)}dB margin`

export function singleDriverMaximum(maxSPL: number, SPL1W: number, Pe: number, target: Target): string {
  return [
    `Max SPL REAL (otoritatif, dari simulasi excursion-limited): ${maxSPL.toFixed(1)}dB`,
    'Breakdown textbook (untuk intuisi, BUKAN dua angka yang dijumlahkan):',
    `- SPL1W (sensitivitas @1W/1m): ${SPL1W}dB`,
    `- + 10·log10(Pe=${Pe}W) headroom elektrikal: +${powerGain(Pe).toFixed(1)}dB`,
    `- = SPL1W + electrical headroom (TANPA batasan Xmax): ${(SPL1W + powerGain(Pe)).toFixed(1)}dB`,
    '- Kontribusi Xmax TIDAK bisa dijumlahkan sebagai satu angka tetap (excursion berubah terhadap frekuensi, terbesar dekat Fs/Fb) — sudah dihitung benar di dalam Max SPL REAL di atas, bukan angka terpisah.',
    ...(target == null ? [] : ['', `- ${margin(maxSPL, target)}`]),
  ].join('\n')
}

/** The two would seem to contradict each other: a woofer's own maximum may lie below that of a system it plays in. */
export const WHOLE_BAND =
  'Maksimum tiap grup berlaku untuk seluruh band-nya sekaligus, seperti batas limiter. "Max SPL" sistem dihitung per frekuensi, jadi bisa lebih tinggi.'

/**
 * Bands and groups are matched by index, so both lists must be in the same order. A band without a
 * group or driver data still gets its line, with dashes for what is unknown.
 */
export function maximumPerBand(bands: MultiwayBand[], groups: DriverGroup[], target: Target): string {
  const lines = bands.map(({ label, highestSafeSPL }, index) => {
    const { SPL1W, Pe } = groups[index]?.driver ?? {}
    const electrical = SPL1W == null || Pe == null ? '—' : powerGain(Pe).toFixed(1)
    const compared = target == null ? '' : ` | ${margin(highestSafeSPL, target)}`
    return `${label}: SPL1W=${SPL1W ?? '—'}dB, Pe=${Pe ?? '—'}W (+${electrical}dB electrical headroom) → Max SPL REAL (dari simulasi excursion-limited, sudah termasuk efek Xmax) = ${highestSafeSPL.toFixed(1)}dB${compared}`
  })
  return [
    'Max SPL per band (Max SPL REAL adalah angka otoritatif — sudah dari simulasi excursion-limited, bukan rumus aditif sederhana):',
    ...lines,
    '',
    WHOLE_BAND,
  ].join('\n')
}

/** A lumped estimate; its room gain is reckoned from a room of 50 m³ and 0.4 s. */
export function roomLevel(
  { maxSPL, maxSPL_breakdown: breakdown }: Pick<SimMetrics, 'maxSPL' | 'maxSPL_breakdown'>,
  args: ArgumentsOf<'calculate_room_spl'>,
) {
  // A missing volume becomes 0 and so fails the check below; the other arguments have usable
  // defaults.
  const volume = args.volume_m3 ?? 0
  const [T60, distance] = [args.T60_s ?? 0.5, args.listeningDistance_m ?? 3]
  // Each boundary adds 3dB, so the clamp limits the loading to 9dB even if 5 is sent.
  const boundaries = clamp(args.boundaries ?? 2, 0, 3)
  if (volume <= 0) throw new Error('volume_m3 wajib diisi (> 0) — volume ruangan dalam m³.')
  if (T60 < 0) throw new Error('T60_s tidak boleh negatif.')
  const anechoic = breakdown?.netMaxSPL_dB ?? maxSPL
  // A room of 100 m³ and 0.5 s gains 3 + 9 × 1.25 × 0.5 = 8.6dB; one of 50 m³ and 0.4 s reaches
  // the cap of 12. Volumes below 1 m³ count as 1 here, but not in the Schroeder frequency.
  const roomGain = clamp(3 + 9 * (T60 / 0.4) * (50 / Math.max(volume, 1)), 3, 12)
  // At 3 m this is -9.5dB. Within 1 m it stays 0, which keeps the logarithm from turning into a
  // gain or meeting a distance of zero.
  const distanceLoss = distance > 1 ? -6 * Math.log2(distance) : 0
  return {
    anechoic_dB: rounded(anechoic, 2),
    anechoicSource: breakdown
      ? 'netMaxSPL_dB (sudah termasuk akustik internal kabinet, WO-040)'
      : 'maxSPL_dB (excursion-limited saja, maxSPL_breakdown belum tersedia)',
    roomGain_dB: rounded(roomGain, 2),
    boundaryLoading_dB: rounded(3 * boundaries, 2),
    distanceLoss_dB: rounded(distanceLoss, 2),
    netRoomSPL_dB: rounded(anechoic + roomGain + 3 * boundaries + distanceLoss, 2),
    schroederFreq_Hz: Math.round(2000 * Math.sqrt(T60 / volume)),
    room: { volume_m3: volume, T60_s: T60, boundaries, listeningDistance_m: distance },
    confidence: 'low',
    note: 'Model room-acoustics lumped (room gain + boundary loading + distance loss), BUKAN simulasi ruang (tidak memodelkan mode ruang eksternal, posisi speaker di ruang, atau furnitur/material permukaan). Presisi realistis ±5dB — tidak bisa dibandingkan langsung dengan spec pabrikan yang diukur anechoic tanpa koreksi ini, tapi jangan anggap angka ini presisi tinggi.',
  }
}
