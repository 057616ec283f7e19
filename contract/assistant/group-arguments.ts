/*
 * Defines the driver group that the assistant may send, for the tools that replace groups or
 * calculate with them. Text numbers are converted, and `orAbsent` or `readWith` drops some members
 * of the wrong kind where a plain check would refuse the whole group. Members that aren't named
 * are kept. The order within `Group` matters once: `lateralOffset` must follow the spread of
 * `place`, or the general text would replace its note on 0 and 0.1.
 */
import * as v from 'valibot'
import { GROUP_DRIVER_FIELDS } from '../driver-figures'
import {
  aRecord,
  choice,
  figure,
  flag,
  knownChoice,
  list,
  needed,
  numberOrText,
  orAbsent,
  readWith,
  record,
  text,
  unchecked,
} from './argument-kinds'
import { driverArguments, LEADING_FIGURES } from './driver-figures'
import { Segment } from './segment-arguments'

// Numbers may be text here: project files hold some that way, and the groups are resent as they were reported.

const place = (of: string) => ({
  lateralOffset: numberOrText(`${of}: mm to the right.`),
  verticalOffset: numberOrText(`${of}: mm downwards.`),
  acousticOffset: numberOrText(`${of}: mm backwards.`),
})

/**
 * Makes nine arguments, from portLateralOffset to hornAcousticOffset. They are spread into `Group`
 * beside the offsets of the group itself, and the marker's prefix keeps the names apart.
 */
const markerOffsets = Object.fromEntries(
  ['port', 'duct', 'horn'].flatMap(marker => [
    [`${marker}LateralOffset`, numberOrText(`Moves the drawn ${marker}, mm to the right.`)],
    [`${marker}VerticalOffset`, numberOrText(`Moves the drawn ${marker}, mm downwards.`)],
    [`${marker}AcousticOffset`, numberOrText(`Moves the drawn ${marker}, mm backwards.`)],
  ]),
)

/**
 * With no named entries, any object but a list passes, even {}; null, text and numbers don't.
 */
export const isRecord = (sent: unknown) => v.is(aRecord({}), sent)
/**
 * Turns a wrong kind into undefined, which the optional schema behind it accepts: a `driver` sent
 * as 5 counts as absent. A real record goes on to the full check, where a bad member still fails.
 */
const ifRecord = (sent: unknown) => (isRecord(sent) ? sent : undefined)
/**
 * The same for lists: `portUnits` sent as {} is dropped, while [5] is kept and fails on its entry.
 */
export const ifList = (sent: unknown) => (Array.isArray(sent) ? sent : undefined)

/**
 * An offset sent as "25" reads as 25. `exitWall` may be any text here, as `choice` only tells the
 * model its options.
 */
const PortUnit = aRecord({
  ...place("From the port's base position"),
  exitWall: choice(['back', 'side'], 'Where the port leaves the cabinet; the front when left out.'),
})

/**
 * Bare entries, which `record` makes a schema in `Group`. No `ifRecord` stands before that one, so
 * a horn of the wrong kind is refused where `internal` or `array` would be dropped.
 */
const horn = {
  mouthWidth: numberOrText('mm'),
  mouthHeight: numberOrText('mm'),
  profile: choice(['cd', 'conical', 'exponential', 'tractrix'], 'cd is constant directivity.'),
  coverageH: numberOrText('Nominal horizontal angle, degrees.'),
  coverageV: numberOrText('Nominal vertical angle, degrees.'),
}

/** A driver group as `get_design_state` reports it, and what else of it the model may set. */
export const Group = aRecord({
  id: orAbsent(text('As reported, which tells groups of one name apart; left out for a new group.')),
  label: text(
    "The group's name, unique. Under its former name a group keeps the high-pass, gain, mute, facing, basket, port and drawn places that are left out; all else is reset.",
  ),
  band: choice(['low', 'mid', 'high'], 'The range that the group serves.'),
  quantity: numberOrText('Number of identical drivers.'),
  wiring: knownChoice(['parallel', 'series'], 'Of these drivers.'),
  driver: needed(
    readWith(
      ifRecord,
      record(
        driverArguments(GROUP_DRIVER_FIELDS, numberOrText),
        `All 13 figures are needed, in g, mm and cm². ${LEADING_FIGURES}`,
      ),
    ),
    null,
  ),
  boxType: knownChoice(
    ['sealed', 'ported', 'network'],
    'Of its sub-box. "network" comes from older files only.',
  ),
  volume: numberOrText('Of the sub-box for all its drivers, L.'),
  tuningFreq: numberOrText('Of a ported sub-box, Hz.'),
  crossoverLow: numberOrText('High-pass corner, Hz; 0 for none.'),
  crossoverHigh: numberOrText('Low-pass corner, Hz; left out for none.'),
  crossoverOrder: numberOrText('Linkwitz-Riley order, 2 or 4.'),
  polarity: orAbsent(choice(['normal', 'inverted'], 'Normal when left out.')),
  ...place("The group's centre"),
  lateralOffset: numberOrText(
    "The group's centre: mm to the right of the baffle's centre line. 0 or left out is no place but the automatic one, beside the other groups. To centre a group, send 0.1.",
  ),
  delayMs: numberOrText('ms'),
  gainDb: orAbsent(figure('dB')),
  mute: orAbsent(flag('A muted group is left out of the sum.')),
  facing: unchecked(
    { anyOf: [{ type: 'number' }, { type: 'string', enum: ['front', 'left', 'right'] }] },
    'For drawings only: degrees (0 front, 90 right, 180 back) or a name.',
  ),
  basketIn: numberOrText('Outer diameter of the basket, inches.'),
  portDiamCm: numberOrText('Diameter of a round port, cm.'),
  portCount: numberOrText('Number of ports.'),
  portLengthMm: numberOrText('Port length as built, mm; it then decides the tuning.'),
  portShape: orAbsent(choice(['round', 'slot'], 'A slot needs both its sizes.')),
  slotPortWMm: numberOrText('Width of a slot, mm.'),
  slotPortHMm: numberOrText('Height of a slot, mm.'),
  portUnits: readWith(ifList, list(PortUnit, 'Where each port is drawn.')),
  ...markerOffsets,
  horn: record(horn, 'Left out, the group has no horn.'),
  internal: readWith(
    ifRecord,
    record(
      { segments: readWith(ifList, list(Segment, 'From the driver outward.')) },
      'The duct and chamber path behind the cones, simulated whatever the box type. Left out, it is deleted.',
    ),
  ),
  array: readWith(
    ifRecord,
    record(
      { units: readWith(ifList, list(aRecord(place("From the group's centre")), 'One per driver.')) },
      'Where the drivers stand.',
    ),
  ),
})
