import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayMetrics } from '../../../contract/multiway-result'
import { ratedPower } from '../../design/results/driver-totals'
import type { Texts } from '../../design/results/metric-texts'
import { tr } from '../../shell/i18n/tr'

export interface Chip {
  tone: 'blue' | 'green' | 'purple' | 'orange'
  text: string
  title?: string
}

type Groups = readonly DriverGroup[]

/** dB SPL that a level at 1 W becomes with this power. It knows nothing of excursion or heat. */
export const levelAt = (levelAt1W: number, watts: number): number =>
  watts > 0 ? levelAt1W + 10 * Math.log10(watts) : levelAt1W

/** The loudest level for a chip and for a row: the simulated one, or else an estimate from the rated power. */
function maximum(metrics: MultiwayMetrics, groups: Groups) {
  const simulated = metrics.combinedMaxSPL_dB?.toFixed(1)
  if (simulated) {
    const freq = metrics.combinedMaxSPL_freqHz
    return {
      chip: `Max SPL (@${freq}Hz): ${simulated} dB`,
      row: `${simulated} dBSPL @ ${freq}Hz (combined)`,
      title:
        'Dijepit per-grup ke batas excursion/thermal masing-masing (crossover-aware) sebelum dijumlahkan koheren, ' +
        'plus koreksi akustik kabinet — bukan sekadar skala daya dari Peak SPL@1W',
    }
  }
  const watts = ratedPower(groups)
  const estimate = levelAt(metrics.combinedPeakSPL_1W, watts).toFixed(1)
  return {
    chip: `Max SPL (${Math.round(watts)}W, 1m, estimasi kasar): ${estimate} dB`,
    row: `${estimate} dBSPL @ ${Math.round(watts)}W, 1m (estimasi kasar)`,
    title:
      'Estimasi kasar: Peak SPL@1W diskalakan dari total daya (Pe x quantity) — belum ada hasil combinedMaxSPL_dB',
  }
}

const rejection = (side: string, dB: number, movedBy: string): Chip => ({
  tone: Math.abs(dB) > 3 ? 'green' : 'orange',
  text: `F↔${side}: ${dB.toFixed(1)} dB`,
  title: `Cuma bergerak kalau ada grup dengan ${movedBy}`,
})

export function summaryChips(metrics: MultiwayMetrics, groups: Groups): Chip[] {
  const { chip, title } = maximum(metrics, groups)
  return [
    { tone: 'blue', text: `F3: ${metrics.f3} Hz` },
    { tone: 'blue', text: `F10: ${metrics.f10} Hz` },
    { tone: 'green', text: `Peak SPL@1W: ${metrics.combinedPeakSPL_1W.toFixed(1)} dB` },
    { tone: 'green', text: chip, title },
    { tone: 'purple', text: `Bands: ${metrics.groupCount}` },
    rejection('Back', metrics.avgFrontToBackRejection_dB, 'acousticOffset (depan-belakang)'),
    rejection('Left', metrics.avgFrontToLeftRejection_dB, 'lateralOffset (side-firing)'),
    rejection('Right', metrics.avgFrontToRightRejection_dB, 'lateralOffset (side-firing)'),
  ]
}

/** What the designer's chips and the live metrics hold until the groups have a result: no figure of another design. */
const WITHOUT_RESULT: Texts = {
  mF3: 'F3: — Hz',
  mFb: 'F10: — Hz',
  mMaxSPL: 'Max SPL: — dB',
  mlF3: '—',
  mlF10: '—',
  mlMaxSPL: '—',
}

function resultTexts(metrics: MultiwayMetrics, groups: Groups, tag: string): Texts {
  const { f3, f10 } = metrics
  const { chip, row } = maximum(metrics, groups)
  return {
    mF3: `F3: ${f3} Hz${tag}`,
    mFb: `F10: ${f10} Hz${tag}`,
    mMaxSPL: chip + tag,
    mlF3: `${f3} Hz${tag}`,
    mlF10: `${f10} Hz${tag}`,
    mlMaxSPL: row + tag,
  }
}

/** The designer's chips and the rows of the live metrics, with the mark `tag` of a former result. */
export function liveMetricTexts(
  metrics: MultiwayMetrics | undefined,
  groups: Groups,
  tag: string,
  shellLitres: number,
): Texts {
  const groupCount = metrics?.groupCount ?? groups.length
  return {
    ...(metrics ? resultTexts(metrics, groups, tag) : WITHOUT_RESULT),
    mQtc: `Bands: ${groupCount}`,
    mPort: 'Multi-Way ✓',
    mlType: `Multi-Way (${groupCount} bands)`,
    mlFb: '— (per-grup, lihat Multi-Way card)',
    mlQtc: '—',
    mlSens: '— (per-grup)',
    mlPort: '— (per-grup)',
    mlPV: '— (per-grup)',
    mlZpk: '— (per-grup)',
    mlPanelF: '— (per-grup)',
    mlVol: `${shellLitres.toFixed(1)} L net (shell, semua grup)`,
  }
}

/** What the user asks of the amplifier: dB SPL at 1 m, dB and W. Without `watts` the drivers' rating counts. */
interface PowerWish {
  target?: number
  margin?: number
  watts?: number
}

export function powerBudgetChips(metrics: MultiwayMetrics, groups: Groups, wish: PowerWish): Chip[] {
  const rated = ratedPower(groups)
  const { target, margin = 0, watts = rated } = wish
  const maxSPL = metrics.combinedMaxSPL_dB ?? levelAt(metrics.combinedPeakSPL_1W, rated)
  // dB. At their limits the drivers turn more power into heat or a longer stroke, not into sound.
  const missing = Math.max(0, levelAt(0, rated) - levelAt(0, watts))
  const achieved = maxSPL - missing
  const isManual = wish.watts !== undefined
  const used = (source: string) =>
    `Daya dipakai: ${Math.round(watts)}W (${source}) → ${achieved.toFixed(1)}dB @1m`
  const power: Chip = isManual
    ? {
        tone: 'blue',
        text: `${used('input manual')} (estimasi kasar, daya beda dari rating driver)`,
        title: tr('mw_manual_power_tooltip'),
      }
    : {
        tone: 'blue',
        text: used('auto: rating driver'),
        title: 'Default: total rating driver (Pe x quantity semua grup), dari combinedMaxSPL_dB',
      }
  if (target === undefined) return [power]
  const weakPoint = weakness(metrics, missing, target)
  return [power, verdictChip({ metrics, maxSPL, rated, achieved, weakPoint }, target, margin)]
}

/** "Max SPL" is the level at one frequency. Names another at which the system doesn't come up to the target. */
function weakness(metrics: MultiwayMetrics, missing: number, target: number): string {
  const { combinedMinSPL_dB, combinedMinSPL_freqHz, combinedMinSPL_limitingGroup, combinedMinSPL_byPower } =
    metrics
  // Where the stroke or the port holds the sound back, less power takes nothing from it at first.
  const [level, hertz, group] =
    combinedMinSPL_byPower.spl - missing < combinedMinSPL_dB
      ? [combinedMinSPL_byPower.spl - missing, combinedMinSPL_byPower.freq, combinedMinSPL_byPower.group]
      : [combinedMinSPL_dB, combinedMinSPL_freqHz, combinedMinSPL_limitingGroup]
  return level < target ? ` (${group}: max ${level.toFixed(1)}dB @${Math.round(hertz)}Hz)` : ''
}

interface Reached {
  metrics: MultiwayMetrics
  /** dB SPL at the drivers' rated power, W, at the loudest frequency */
  maxSPL: number
  rated: number
  /** dB SPL at the power that there is, at the loudest frequency */
  achieved: number
  /** Where that power stays below the target; empty for nowhere */
  weakPoint: string
}

function verdictChip(reached: Reached, target: number, margin: number): Chip {
  const { metrics, maxSPL, rated, achieved, weakPoint } = reached
  const { combinedMinSPL_dB: minSPL, combinedMinSPL_byPower: byPower } = metrics
  const needed = target + margin
  const deficit = achieved < needed ? `, defisit ${(needed - achieved).toFixed(1)}dB` : ''
  const isEnough = !deficit && !weakPoint
  const wanted = `${target}dB${margin ? ` (+${margin}dB margin)` : ''}`
  const verdict = isEnough ? '✓ cukup' : `✗ kurang${deficit}${weakPoint}`
  // dB that the rated power leaves where it leaves the least. The margin is asked of the loudest frequency alone.
  const spare = Math.min(maxSPL - needed, byPower.spl - target)
  const neededWatts = Math.ceil(rated / 10 ** (spare / 10))
  return {
    tone: isEnough ? 'green' : 'orange',
    // No power takes the drivers past their maximum.
    text: `${needed > maxSPL || target > minSPL ? '' : `Perlu ≈${neededWatts}W untuk `}${wanted} — ${verdict}`,
    title: `neededW dihitung dari Max SPL (${maxSPL.toFixed(1)}dB), titik terlemah (${byPower.spl.toFixed(1)}dB), target + margin, bukan angka tetap`,
  }
}
