import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { rounded, storedNumber } from '../../../core/numbers'
import { driverCount } from './driver-totals'
import type { Texts } from './metric-texts'

/** What an amplifier and its processor need to know about one driver. */
interface Load {
  /** Rated power, W */
  Pe: number
  /** Ω */
  Re: number
  /** −3 dB of the box, Hz */
  f3: number
  /** What protects the driver: Hz, and dB SPL that neither rated power nor Xmax lets it pass */
  highPass: number
  maxSPL: number
}

/** An amplifier module a quarter stronger than the driver doesn't clip before the limiter acts. */
const modulePower = (Pe: number) => (1.25 * Pe).toFixed(0)
/** In whole dB: rounded up it would be past the limit. */
const limit = (maxSPL: number) => Math.floor(maxSPL)

/** `tag` is the mark of a former result. */
export function dspTexts({ Pe, Re, f3, highPass, maxSPL }: Load, tag = ''): Texts {
  return {
    dspAmp: `${Pe} W RMS @ ${Re.toFixed(1)} Ω`,
    dspZ: `${Re.toFixed(1)} Ω nominal`,
    dspHPF: f3 > 0 ? `HPF @${highPass}Hz, 24dB/oct LR${tag}` : '—',
    dspEQ: f3 > 0 ? `+2dB shelf @${(1.8 * f3).toFixed(0)}Hz${tag}` : '—',
    dspLim: `${maxSPL.toFixed(1)} dBSPL peak${tag}`,
  }
}

/** Two lines; the part between ** and ** is bold. */
export function dspRecommendation({ Pe, Re, highPass, maxSPL }: Load, tag = ''): string {
  return (
    `Amp: **${Pe}W @ ${Re.toFixed(1)}Ω** → Use class-D module ≥${modulePower(Pe)}W.\n` +
    `HPF: ${highPass}Hz${tag} LR4. Limit ${limit(maxSPL)}dBSPL${tag}. DSP: ADAU1452 recommended.`
  )
}

/** All drivers of a group on one amplifier channel. */
function groupLoad(group: DriverGroup): Pick<Load, 'Pe' | 'Re'> {
  const { driver, wiring } = group
  const count = driverCount(group)
  return {
    Pe: rounded(storedNumber(driver.Pe) * count, 2),
    Re: storedNumber(driver.Re) * (wiring === 'series' ? count : 1 / count),
  }
}

/** Hz: where the group that begins at this corner is told a higher one, the group below plays on up to there. */
function lowPassOf(crossoverHigh: number, groups: DriverGroup[], bands: MultiwayBand[]): number {
  const above = bands.filter((_, i) => groups[i]?.crossoverLow === crossoverHigh)
  const lowest = Math.min(...above.map(({ highPass }) => highPass))
  return above.length ? Math.max(crossoverHigh, lowest) : crossoverHigh
}

/**
 * One hint per driver group that has a driver and a result; bands go with the groups by position. Whoever types it into
 * a processor gets the crossover that was simulated, unless it destroys the driver. What comes from the simulation has
 * the mark `tag` of a former result.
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
    const { Pe, Re } = groupLoad(group)
    const corner = (hertz: number, typed: number | null) => `${hertz}Hz${hertz === typed ? '' : tag}`
    const highPass = corner(band.highPass, crossoverLow)
    const lowPass = crossoverHigh
      ? `, LPF ${corner(lowPassOf(crossoverHigh, groups, bands), crossoverHigh)}`
      : ''
    const hint =
      `: Amp ${Pe}W @ ${Re.toFixed(1)}Ω → modul class-D ≥${modulePower(Pe)}W. ` +
      `HPF ${highPass} LR${crossoverOrder || 4}${lowPass}. Limiter ≤${limit(band.limiterSPL)}dBSPL${tag}.`
    return [{ label, hint }]
  })
}
