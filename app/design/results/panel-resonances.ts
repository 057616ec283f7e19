import type { PanelResonance, Shell } from '../../../contract/simulation'

/**
 * The front's and the side's entry, by name: a back face that differs from the front has an entry of its own between
 * them.
 */
export function frontAndSide(resonances: PanelResonance[]): [PanelResonance?, PanelResonance?] {
  const named = (...names: string[]) => resonances.find(({ name }) => names.includes(name))
  return [named('Front', 'Front/Back') ?? resonances[0], named('Side') ?? resonances[1]]
}

/** How much of a panel's ringing the lining takes, 0 to 1, by the values of the form's `damping` list. */
const DAMPING: Readonly<Record<Shell['damping'], { name: string; effect: number }>> = {
  foam: { name: 'Acoustic Foam', effect: 0.92 },
  polyester: { name: 'Polyester Fill', effect: 0.7 },
  wool: { name: 'Acoustic Wool', effect: 0.95 },
  bitumen: { name: 'Bitumen + Foam', effect: 0.98 },
  none: { name: 'tanpa damping', effect: 0.1 },
}

export const liningOf = (damping: string) =>
  Object.hasOwn(DAMPING, damping)
    ? DAMPING[damping as Shell['damping']]
    : { ...DAMPING.foam, name: 'damping saat ini' }

export interface PanelRow {
  panel: string
  frequency: string
  risk: string
  damping: string
  advice: string
}

/** The lower a panel rings, the more it colours the sound. `label` names the driver group in multi-way mode. */
export function panelRow({ name, freq }: PanelResonance, damping: string, label?: string): PanelRow {
  const lining = liningOf(damping)
  const percent = `${(100 * lining.effect).toFixed(0)}%`
  const more = `Tingkatkan damping — saat ini ${lining.name} (${percent})`
  const [risk, advice] =
    freq < 200
      ? [
          '🔴 HIGH',
          lining.effect >= 0.95
            ? `Bracing WAJIB (damping ${lining.name} sudah optimal)`
            : `Bracing WAJIB + Bitumen pad (saat ini ${lining.name}, ${percent})`,
        ]
      : freq < 500
        ? ['🟡 MED', lining.effect >= 0.9 ? `Sudah cukup (${lining.name}, ${percent})` : more]
        : ['🟢 LOW', lining.effect >= 0.5 ? `Cukup (${lining.name})` : more]
  return {
    panel: label === undefined ? name : `[${label}] ${name}`,
    frequency: `${freq} Hz`,
    risk,
    damping: percent,
    advice,
  }
}
