import { D2R } from '../../../../../core/geometry/angles'
import { magnitudeOfDb } from '../../../../../core/signal/decibels'
import { cascadeResponseAt } from '../../../../../core/signal/filter-response'
import type { AcousticElement } from '../elements'
import { EQ_SAMPLE_RATE } from '../prediction'
import { type Cabinet, Field, type Listening } from './field'

/**
 * The sound of one cabinet, or of several that are driven alike, in two factors. The field depends on where things
 * stand and is expensive. The drive is cheap: level, EQ, the model's response, delay and polarity as one factor for
 * each frequency. An edit makes another sound and leaves this one as it was.
 */
export interface Sound {
  /** The same for as long as it is the same cabinets. */
  readonly key: string
  readonly field: Field
  readonly drive: Float64Array
  /** What the drive was made from. */
  readonly element: AcousticElement
}

/** The sound of these cabinets. It shares with the one `before` what they have in common, and is that one if all. */
export function soundOf(
  key: string,
  cabinets: readonly Cabinet[],
  listening: Listening,
  before?: Sound,
): Sound {
  const { element } = cabinets[0]
  const field = before?.field.isOf(cabinets) ? before.field : new Field(listening, cabinets)
  const isDrivenAsBefore =
    before?.field.radiation === field.radiation && isDrivenLike(before.element, element)
  if (!isDrivenAsBefore) return { key, field, drive: driveOf(element, field, listening), element }
  return field === before.field ? before : { ...before, field }
}

function driveOf({ lvl, eq, delay, pol }: AcousticElement, field: Field, listening: Listening): Float64Array {
  const drive = new Float64Array(listening.size)
  for (const [i, f] of listening.freqs.entries()) {
    const { db, deg } = cascadeResponseAt(eq, f, EQ_SAMPLE_RATE)
    const amplitude = magnitudeOfDb(lvl + db + field.radiation.roll[i])
    if (listening.coherent) {
      const phase = deg * D2R - 2 * Math.PI * f * delay
      drive[2 * i] = (pol ? -amplitude : amplitude) * Math.cos(phase)
      drive[2 * i + 1] = (pol ? -amplitude : amplitude) * Math.sin(phase)
    } else drive[i] = amplitude ** 2
  }
  return drive
}

/** The profiles come as copies, so an EQ is compared by what it holds. */
const isDrivenLike = (a: AcousticElement, b: AcousticElement) =>
  a.lvl === b.lvl &&
  a.delay === b.delay &&
  a.pol === b.pol &&
  (a.eq === b.eq || JSON.stringify(a.eq) === JSON.stringify(b.eq))

/** Groups neighbours of one speaker that share level, EQ, delay and polarity. */
export function drivenAlike(cabinets: readonly Cabinet[]): Cabinet[][] {
  const groups: Cabinet[][] = []
  for (const cabinet of cabinets) {
    const group = groups.at(-1)
    const first = group?.[0].element
    const isAlike = first?.speakerId === cabinet.element.speakerId && isDrivenLike(first, cabinet.element)
    if (group && isAlike) group.push(cabinet)
    else groups.push([cabinet])
  }
  return groups
}

/** What has to be added to the sum of the sounds `before` to make it that of the sounds `now`; what leaves comes first. */
export function difference(before: readonly Sound[], now: readonly Sound[]): Sound[] {
  const coming = new Map(now.map(sound => [sound.field, sound]))
  const leaving = before.flatMap(old => {
    const sound = coming.get(old.field)
    coming.delete(old.field)
    return sound === old ? [] : { ...old, drive: old.drive.map((value, i) => (sound?.drive[i] ?? 0) - value) }
  })
  return [...leaving, ...coming.values()]
}
