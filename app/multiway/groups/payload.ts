/*
 * Turns a group of the design into the record that the server takes, or throws when it can't be
 * sent. groupToApiPayload first has checkDriver confirm that the driver is complete, then picks
 * the fields one by one, while groupPort and arrayOf choose between the forms that a port and an
 * array can have. Fields that aren't picked, such as id, facing and basketIn, stay here, so a new
 * field of a group isn't sent until it is added.
 */
import { GROUP_DRIVER_FIELDS, inServerUnit, underServerNames } from '../../../contract/driver-figures'
import type { DriverGroup } from '../../../contract/driver-group'
import type { GroupPayload } from '../../../contract/multiway-request'
import { isRecord } from '../../../core/is-record'
import { groupHasRealUnitPositions } from '../layout/array-units'
import { segmentsOf } from './driver-groups'
import { hornGeometry } from './horn-presets'

/** One group as the design server takes it. Throws a text for the user when its driver is incomplete. */
export function groupToApiPayload(group: DriverGroup): GroupPayload {
  // Must come first: the lines below read the group and its driver's figures without a check of
  // their own.
  checkDriver(group)
  const segments = segmentsOf(group)
  // Where || gives the fallback, 0 counts as unset: a corner of 0 becomes null and an order of 0
  // becomes 4.
  return {
    label: group.label,
    band: group.band,
    quantity: group.quantity,
    wiring: group.wiring,
    driver: underServerNames(GROUP_DRIVER_FIELDS, field => inServerUnit(field, group.driver[field])),
    box: {
      type: group.boxType,
      volume: group.volume,
      tuningFreq: group.boxType === 'ported' ? group.tuningFreq : null,
      ...(segments.length > 0 && { internal: { segments } }),
    },
    port: groupPort(group),
    crossoverLow: group.crossoverLow || null,
    crossoverHigh: group.crossoverHigh || null,
    crossoverOrder: group.crossoverOrder || 4,
    polarity: group.polarity === 'inverted' ? 'inverted' : 'normal',
    acousticOffset: group.acousticOffset || 0,
    lateralOffset: group.lateralOffset || 0,
    verticalOffset: group.verticalOffset || 0,
    portLateralOffset: group.portLateralOffset || 0,
    portVerticalOffset: group.portVerticalOffset || 0,
    portAcousticOffset: group.portAcousticOffset || 0,
    delayMs: group.delayMs || 0,
    gainDb: group.gainDb || 0,
    mute: Boolean(group.mute),
    horn: group.horn ? hornGeometry(group.horn) : null,
    array: arrayOf(group),
  }
}

function checkDriver(group: DriverGroup): void {
  // Comes before the label is read, which would throw a bare TypeError on null.
  if (!isRecord(group)) throw new Error('groups berisi entri yang bukan object')
  const name = `Grup "${group.label || '(tanpa label)'}"`
  if (!isRecord(group.driver)) {
    const required = GROUP_DRIVER_FIELDS.join(', ')
    throw new Error(`${name} tidak punya object "driver" (parameter T/S wajib diisi: ${required})`)
  }
  // A figure of 0 passes. All missing figures are collected, so one message names them together.
  const missing = GROUP_DRIVER_FIELDS.filter(field => (group.driver[field] ?? null) === null)
  if (missing.length) throw new Error(`${name} driver-nya kurang field: ${missing.join(', ')}`)
}

/**
 * Zero, negative numbers and NaN become undefined, so the callers can simply test for truth.
 */
const positive = (value: number | null | undefined) => (value && value > 0 ? value : undefined)

/** A slot that lacks one of its sizes is sent as the round port. Without a length the server recommends one. */
export function groupPort(group: DriverGroup): GroupPayload['port'] {
  const lengthMm = positive(group.portLengthMm)
  // Spreading undefined adds no key, so a length of 0 isn't sent at all.
  const rest = { count: group.portCount || 1, ...(lengthMm && { lengthMm }) }
  const widthMm = positive(group.slotPortWMm)
  const heightMm = positive(group.slotPortHMm)
  // Both sizes are needed: a slot 120 wide without a height goes out with a diameter, 7 if none is
  // stored.
  return group.portShape === 'slot' && widthMm && heightMm
    ? { shape: 'slot', widthMm, heightMm, ...rest }
    : { diameter: group.portDiamCm || 7, ...rest }
}

/** Drivers that nobody has moved are one source: their default row is only a drawing. */
function arrayOf(group: DriverGroup): GroupPayload['array'] {
  // A group's array may be null, which can't be destructured.
  const { units, layout, axis, spacingMm } = group.array ?? {}
  // Moved units win over the layout: a linear array with one moved unit is sent as its units,
  // without axis or spacing.
  if (groupHasRealUnitPositions(group)) return { units }
  return layout === 'linear' ? { layout, axis: axis || 'vertical', spacingMm: spacingMm || 0 } : null
}
