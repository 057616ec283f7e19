import { FOLLOWING_FIGURES, LEADING_FIGURES } from '../../../contract/assistant/driver-figures'
import type { Port } from '../../../contract/simulation'
import { builtPort, openingText } from '../../design/built-port'
import { isMultiWayActive } from '../../design/form-values'
import { getBox, getPort } from '../../design/present-design'
import { PROJECT_BOX_FIELDS, PROJECT_DIM_FIELDS } from '../../project/project-file'

const PORT_FIELDS = ['portDiam', 'portCount', 'slotPortW', 'portLengthMm']
/** What the simulation of these box types doesn't read. */
const UNREAD: Partial<Record<string, readonly string[]>> = {
  sealed: ['tuningFreq', ...PORT_FIELDS],
  transmission: PORT_FIELDS,
  network: ['boxVolume', 'tuningFreq', ...PORT_FIELDS],
}

/** The user reads the same under the box type, beside that button. */
const PATH_COUNTS_FIRST =
  'Yang disimulasikan tetap jalur duct dan chamber yang sudah dibuat, bukan tipe box ini. User bisa menghapusnya dengan tombol "Hapus jalur itu".'

/** Why these fields of the form, as they have just been written, change nothing that is simulated. */
export function whyIdle(ids: readonly string[]): string | undefined {
  if (!isMultiWayActive()) return whyUnread(ids, getBox(), getPort())
  // The groups share the shell alone.
  return ids.every(id => PROJECT_DIM_FIELDS.includes(id))
    ? undefined
    : 'Mode Multi-Way aktif: yang disimulasikan adalah grup driver, bukan isian single driver ini.'
}

/** Each reason for which the simulation of this box passes over one of the fields. */
export function whyUnread(
  ids: readonly string[],
  { type, internal }: { type: string; internal?: { segments?: unknown } },
  { lengthMm }: { lengthMm?: number },
): string | undefined {
  const reasons = ids.flatMap(id => {
    if (FOLLOWING_FIGURES.includes(id)) return LEADING_FIGURES
    // A path ahead of the cone alone leaves the box behind it as it is.
    const path = id === 'boxType' ? internal : internal?.segments
    if (path && type !== 'network' && PROJECT_BOX_FIELDS.includes(id)) return PATH_COUNTS_FIRST
    if (UNREAD[type]?.includes(id)) {
      return `Box "${type}" tidak memakai ${PORT_FIELDS.includes(id) ? 'port' : id}.`
    }
    if (id !== 'tuningFreq' || !lengthMm) return []
    return `Tuning mengikuti panjang port aktual (${lengthMm} mm), bukan Fb.`
  })
  return [...new Set(reasons)].join(' ') || undefined
}

/** Names a slot whose height was given as the port's diameter: "12 cm" alone would pass for a bore. */
export function slotNote(ids: readonly string[], asked: Port): string | undefined {
  const port = builtPort(asked)
  return port.isSlot && ids.includes('portDiam')
    ? `Port ini slot ${openingText(port)}: diameter-nya adalah tinggi slot.`
    : undefined
}
