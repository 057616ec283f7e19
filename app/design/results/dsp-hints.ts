import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { rounded, storedNumber } from '../../../core/numbers'
import type { Texts } from './metric-texts'
import { driverCount } from './rated-power'
import { powerGain } from './response-series'

/** What an amplifier and its processor need to know about one driver. */
interface Load {
  /** Rated power, W */
  Pe: number
  /** Ω */
  Re: number
  /** dB at 1 W and 1 m */
  sensitivity: number
  /** −3 dB of the box, Hz */
  f3: number
}

/** An amplifier module a quarter stronger than the driver doesn't clip before the limiter acts. */
const modulePower = (Pe: number) => (1.25 * Pe).toFixed(0)
const limit = ({ Pe, sensitivity }: Load) => sensitivity + powerGain(Pe)

/** `tag` is the mark of a former result. */
export function dspTexts(load: Load, tag = ''): Texts {
  const { Pe, Re, f3 } = load
  return {
    dspAmp: `${Pe} W RMS @ ${Re.toFixed(1)} Ω`,
    dspZ: `${Re.toFixed(1)} Ω nominal`,
    dspHPF: f3 > 0 ? `HPF @${f3}Hz, 24dB/oct LR${tag}` : '—',
    dspEQ: f3 > 0 ? `+2dB shelf @${(1.8 * f3).toFixed(0)}Hz${tag}` : '—',
    dspLim: `${limit(load).toFixed(1)} dBSPL peak`,
  }
}

/** Two lines; the part between ** and ** is bold. */
export function dspRecommendation(load: Load, tag = ''): string {
  const { Pe, Re, f3 } = load
  return (
    `Amp: **${Pe}W @ ${Re.toFixed(1)}Ω** → Use class-D module ≥${modulePower(Pe)}W.\n` +
    `HPF: ${f3}Hz${tag} LR4. Limit ${limit(load).toFixed(0)}dBSPL. DSP: ADAU1452 recommended.`
  )
}

/** All drivers of a group on one amplifier channel: n of them make 10·log10(n) dB more from the same power. */
function groupLoad(group: DriverGroup, f3: number): Load {
  const { driver, wiring } = group
  const count = driverCount(group)
  return {
    Pe: rounded(storedNumber(driver.Pe) * count, 2),
    Re: storedNumber(driver.Re) * (wiring === 'series' ? count : 1 / count),
    sensitivity: storedNumber(driver.SPL1W || driver.SPL_1W) + 10 * Math.log10(count),
    f3,
  }
}

/**
 * One hint per driver group that has a driver and a result; bands go with the groups by position. Whoever types it into
 * a processor gets the crossover that was simulated; F3 protects a group without a high-pass, with the mark `tag` of a
 * former result.
 */
export function groupHints(
  groups: DriverGroup[],
  bands: MultiwayBand[],
  tag = '',
): { label: string; hint: string }[] {
  return groups.flatMap((group, i) => {
    const band = bands[i]
    if (!group.driver || !band) return []
    const { label, crossoverLow, crossoverHigh, crossoverOrder } = group
    const load = groupLoad(group, band.unfilteredMetrics?.f3 || 0)
    const highPass = crossoverLow ? `${crossoverLow}Hz` : `${load.f3}Hz${tag}`
    const lowPass = crossoverHigh ? `, LPF ${crossoverHigh}Hz` : ''
    const hint =
      `: Amp ${load.Pe}W @ ${load.Re.toFixed(1)}Ω → modul class-D ≥${modulePower(load.Pe)}W. ` +
      `HPF ${highPass} LR${crossoverOrder || 4}${lowPass}. Limiter ≤${limit(load).toFixed(0)}dBSPL.`
    return [{ label, hint }]
  })
}
