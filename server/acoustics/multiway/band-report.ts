/*
 * Turns one solved band into the record that the window shows: curves, figures and a single text
 * of warnings. The curves are made first, since the impedance summary and the warning of a low
 * load read them. Port advice is worked out with and without the filters, and the limiter's level
 * may come from a copy of the band with another high-pass. The band handed in stays as it was.
 */
import type { MultiwayBand } from '../../../contract/multiway-result'
import { HIGHEST_WOOFER_FS } from '../../../core/limits'
import { impedanceSummary } from '../../../core/signal/impedance-summary'
import { inLanguage } from '../../language'
import { bassDipNote } from '../results/bass-dip'
import { tuningByLength } from '../results/built-length'
import { FREQUENCIES, levels, replyCurves, roundedHalfUp } from '../results/curves'
import { highestSafeLevel, lowLoadWarning, safeHighPass, tweeterWarning } from '../results/driver-safety'
import { type PortRoom, portAdvice } from '../results/port-advice'
import { type Band, undelayedAt } from './band'
import type { Group } from './checked-groups'
import { isShut, TREBLE } from './crossovers'
import { travelTimes } from './directions'
import { holdsFrom, hornDirectivity } from './horn'
import { arrivalDelay } from './pressure'

/** One band's curves, figures and warnings, as the window gets them. */
export function bandReport(band: Band, room: PortRoom): MultiwayBand {
  const { group, box } = band
  const curves = bandCurves(band)
  const load = impedanceSummary(FREQUENCIES, curves.impedance)
  const { port } = box.cabinet
  // Judged without the filters, so it belongs to the unfiltered figures; without a port it is
  // undefined, and those fields are left out.
  const recommendation = port && portAdvice(group.port, port, { box, room })
  const passed = (i: number) => band.filters[i].magnitude
  // A tweeter is closed at its back, whatever box was typed: no paper has that port.
  const built = box.driver.resonance > HIGHEST_WOOFER_FS ? undefined : port
  // The same advice with the drive scaled by each filter's magnitude. Only its note is used, among
  // the warnings.
  const filtered = built && portAdvice(group.port, built, { box, room, passed })
  const highPass = safeHighPass(box, group)
  const danger = tweeterWarning(box, group)
  // Checks with nothing to say give an empty or missing value and drop out; the rest are read in
  // this order.
  const warning = [
    crossedFilters(group),
    wooferCoil(group),
    lowLoadWarning(curves.impedance),
    danger,
    smallHorn(group),
    filtered?.note,
    playsFromF3(band) && bassDipNote(box),
  ]
    .filter(Boolean)
    .join(' ')
  return {
    label: group.label,
    ...curves,
    ...(warning && { warning }),
    ...(group.horn && { directivity: hornDirectivity(group.horn) }),
    unfilteredMetrics: {
      f3: roundedHalfUp(box.f3, 1),
      maxSPL: roundedHalfUp(box.maxSPL, 1),
      ...(recommendation && {
        portRecommendation: recommendation,
        ...tuningByLength(group.port, group.box.tuningFreq ?? 0, box.cabinet.tuning),
      }),
    },
    highestSafeSPL: safeLevel(band),
    highPass,
    limiterSPL: safeLevel(danger ? behindHighPass(band, highPass) : band),
    impedanceSummary: load,
  }
}

/** Whether neither corner cuts into the bass of the group's box. */
const playsFromF3 = ({ group: { crossoverLow, crossoverHigh }, box: { f3 } }: Band) =>
  (crossoverLow || 0) <= f3 && (crossoverHigh || Number.POSITIVE_INFINITY) > 2 * f3

/**
 * Only `undelayed` is worked out anew. `filters` and `sound` in the copy still belong to the old
 * corner, which does for `safeLevel`, as that reads the box, the group and `undelayed`.
 */
function behindHighPass(band: Band, crossoverLow: number): Band {
  const crossed = { ...band, group: { ...band.group, crossoverLow } }
  // The filters are already multiplied into `undelayed`, so it must be computed from `crossed`;
  // from `band` the old corner would return.
  return { ...crossed, undelayed: undelayedAt(crossed, FREQUENCIES) }
}

const safeLevel = (band: Band) =>
  roundedHalfUp(highestSafeLevel(band.box, band.group, levelsBeforeGain(band)), 1)

/** dB SPL at 1 W through the filters: a limiter stands behind the trim of the level. */
const levelsBeforeGain = ({ group, undelayed }: Band) =>
  levels(undelayed.front).map(level => level - group.gainDb)

function bandCurves({ group, box: { response }, places, gain, filters, sound }: Band) {
  const travel = travelTimes(places, 'front')
  // The order of the spreads matters: the front sound replaces the box's unfiltered pressures,
  // while its impedance stays. Delays add up in seconds, so a `delayMs` of 5 adds 0.005. The
  // stroke is a peak, so polarity doesn't enter: a gain of 0.5 and a magnitude of 0.5 leave a
  // quarter of it.
  return replyCurves({
    ...response,
    ...sound.front,
    groupDelay: response.groupDelay.map(
      (own, i) => own + filters[i].delay + group.delayMs / 1000 + arrivalDelay(FREQUENCIES[i], travel),
    ),
    excursion: response.excursion.map((stroke, i) => stroke * gain * filters[i].magnitude),
  })
}

function crossedFilters(group: Group): string {
  if (!isShut(group)) return ''
  const { crossoverLow, crossoverHigh } = group
  return inLanguage({
    id: `High-pass ${crossoverLow} Hz ada di atas low-pass ${crossoverHigh} Hz, jadi hampir tidak ada yang lewat.`,
    en: `The high-pass at ${crossoverLow} Hz lies above the low-pass at ${crossoverHigh} Hz, so that little gets through.`,
  })
}

function smallHorn({ horn, crossoverLow }: Group): string {
  if (!horn) return ''
  // Rounded before the comparison, so that the text and the test use one number: 800.4 becomes
  // 800, and a high-pass at 800 Hz brings no warning. A missing high-pass counts as 0 and falls
  // below.
  const corner = roundedHalfUp(holdsFrom(horn.coverageH, horn.mouthWidth), 0)
  if (crossoverLow >= corner) return ''
  return inLanguage({
    id:
      `Horn menjaga ${horn.coverageH}° horizontalnya hanya di atas ${corner} Hz, tetapi ` +
      `${crossoverLow ? `dipakai mulai ${crossoverLow} Hz` : 'tidak punya high-pass'}: naikkan crossover atau pakai mulut yang lebih lebar.`,
    en:
      `The horn holds its horizontal ${horn.coverageH}° only above ${corner} Hz, but ` +
      `${crossoverLow ? `is used from ${crossoverLow} Hz` : 'has no high-pass'}: cross over higher or take a wider mouth.`,
  })
}

/** A card keeps the woofer's figures until others are entered. */
function wooferCoil({ driver: { Le }, crossoverLow, crossoverHigh }: Group): string {
  // An empty low-pass counts as open to the top. With a high-pass at 2000 Hz and an Le of 0.7 mH,
  // no low-pass brings the warning, while one at 5000 Hz doesn't.
  const playsTreble = crossoverLow >= 500 && (!crossoverHigh || crossoverHigh >= TREBLE)
  if (!playsTreble || Le <= 0.5) return ''
  return inLanguage({
    id: `Le ${Le} mH seperti milik woofer dan mengurangi level treble: cocokkan dengan datasheet driver-nya.`,
    en: `Its Le of ${Le} mH is like a woofer's and takes level from the treble: compare it with the driver's data sheet.`,
  })
}
