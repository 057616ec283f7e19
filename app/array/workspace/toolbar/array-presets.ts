import { rounded } from '../../../../core/numbers'
import type { ArrayProject, ArraySpeaker } from '../../model/array-project'

/** Outfills stand at this share of the audience's half width. */
const OUTFILL_SHARE = 0.85
const SUB_SPACING = 1.2

/** A speaker to be created: its catalogue model, its name and place, m and degrees. */
interface PresetSpeaker extends Partial<ArraySpeaker> {
  model: string
  name: string
}

/** The speakers that a role in a system asks for. An unknown role is a main array. */
export function arrayPreset(role: string, { aud, spk }: Pick<ArrayProject, 'aud' | 'spk'>): PresetSpeaker[] {
  const named = (base: string) => nextSpkName(base, spk)
  switch (role) {
    case 'delay':
      return [{ model: 'pt12', name: named('Delay'), y: 4, z: (aud.z0 + aud.z1) / 2, tilt: -5 }]
    case 'outfill': {
      const x = rounded((aud.w / 2) * OUTFILL_SHARE, 2)
      return [
        { model: 'ff5', name: named('Outfill kiri'), x: -x, y: 3, z: 1, az: -25, tilt: 3 },
        { model: 'ff5', name: named('Outfill kanan'), x, y: 3, z: 1, az: 25, tilt: 3 },
      ]
    }
    case 'subarray': {
      const group = `Sub array ${nextGroupIndex('Sub array', spk)}`
      return [1, 2, 3, 4].map(number => ({
        model: 'sub18',
        name: `${group} #${number}`,
        x: rounded((number - 2.5) * SUB_SPACING, 2),
        y: 0.3,
        z: 0.5,
      }))
    }
    case 'frontfill':
      return [{ model: 'ff5', name: named('Front fill'), y: 1, z: 0.3, tilt: 8 }]
    default:
      return [{ model: 'la10', name: named('Main array'), y: 10, z: -0.6, n: 8 }]
  }
}

/** "Delay 2" when "Delay 1" and "Delay 3" exist. */
function nextSpkName(base: string, speakers: readonly ArraySpeaker[]): string {
  const names = new Set(speakers.map(({ name }) => name))
  let number = 1
  while (names.has(`${base} ${number}`)) number++
  return `${base} ${number}`
}

/** 4 when "Sub array 1 #1" and "Sub array 3 #1" exist: a gap may belong to a group that was only renamed in part. */
function nextGroupIndex(prefix: string, speakers: readonly ArraySpeaker[]): number {
  const numbers = speakers
    .filter(({ name }) => name.startsWith(`${prefix} `))
    .map(({ name }) => /^(\d+) #/.exec(name.slice(prefix.length + 1))?.[1] ?? 0)
  return Math.max(0, ...numbers.map(Number)) + 1
}
