import * as v from 'valibot'
import type { DesignElement } from '../../contract/design-element'
import { DRIVER_FIELDS } from '../../contract/driver-figures'
import type { DriverGroup } from '../../contract/driver-group'
import type { NetworkSegment } from '../../contract/network-segment'
import { isEnglish, tr } from '../shell/i18n/tr'
import { jsonOf } from '../shell/storage/file-json'

export const PROJECT_FORMAT_VERSION = 1

/** Ids of the form controls that a project keeps, in the order of the file. */
export const PROJECT_DRIVER_FIELDS: string[] = DRIVER_FIELDS
export const PROJECT_BOX_FIELDS = [
  'boxType',
  'alignment',
  'boxVolume',
  'tuningFreq',
  'portDiam',
  'portCount',
  'slotPortW',
  'portLengthMm',
]
export const PROJECT_DIM_FIELDS = [
  'boxW',
  'boxH',
  'boxD',
  'wallThick',
  'material',
  'damping',
  'bracingType',
  'cornerJoint',
  'boxShape',
  'wedgeTiltDeg',
  'taperWidthDeg',
  'noseWidthMm',
  'noseLengthMm',
  'massLoadingKgM2',
]
export const PROJECT_FIELDS = [...PROJECT_DRIVER_FIELDS, ...PROJECT_BOX_FIELDS, ...PROJECT_DIM_FIELDS]
/** All else that the form says of a cabinet. A file names one only while it isn't as in a new window. */
export const OPTIONAL_PROJECT_FIELDS = [
  ['driverPreset', 'basketIn'],
  ['finishType', 'cornerProt', 'grilleType', 'mountType', 'xoverType', 'xoverFreq'],
  ['projName', 'designerName', 'drawScale'],
  ['chkBrace', 'chkFoam', 'chkPort', 'chkBitumen', 'chkTerminal', 'chkXover', 'chkReinforce', 'chkFeet'],
  ['mwTargetSPL', 'mwTargetMarginDB', 'mwAmpPowerW'],
].flat()

/*
 * What the file's records must look like. Only what is there is checked: a value may be absent or null, as older files
 * and emptied inputs leave it, and members that nothing here names are kept as they are. Whatever the workstation can
 * save has to pass, or a saved project couldn't be opened again.
 */
const text = v.nullish(v.string())

const finite = v.pipe(v.number(), v.finite())

/** A number, or the text of an input that holds one. */
const figure = v.nullish(
  v.union([
    finite,
    v.pipe(
      v.string(),
      v.check(typed => Number.isFinite(Number(typed))),
    ),
  ]),
)

const each = <Value>(names: string[], value: Value) => Object.fromEntries(names.map(name => [name, value]))
const figures = (...names: string[]) => each(names, figure)
const numbers = (...names: string[]) => each(names, v.nullish(finite))

/** The library takes a list for a record with numbers as names. */
const notList = v.custom<object>(value => !Array.isArray(value))

const recordWith = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(notList, v.looseObject(entries))

const mapOf = <Value extends v.GenericSchema>(value: Value) => v.pipe(notList, v.record(v.string(), value))

/** Gives a checked record its owner's type. The owner reads it with fallbacks for what a file may lack. */
const takenAs = <Owned>(schema: v.GenericSchema) => schema as v.GenericSchema<Owned>

const StoredSegment = recordWith({
  type: v.picklist(['duct', 'chamber']),
  fill: text,
  ...numbers('length', 'areaStart', 'areaEnd', 'turnAngle', 'azimuthDeg', 'elevationDeg'),
  ...numbers('volume', 'widthMm', 'heightMm', 'depthMm'),
})

const Chain = v.nullish(v.array(takenAs<NetworkSegment>(StoredSegment)))

const StoredElement = recordWith({
  id: v.nullish(v.pipe(v.number(), v.safeInteger())),
  type: v.string(),
  label: text,
  mwAutoDivider: v.nullish(v.boolean()),
  holes: v.nullish(v.array(recordWith({}))),
  ...figures('nx', 'ny', 'nz'),
})

const Elements = v.nullish(v.array(takenAs<DesignElement>(StoredElement)))

/** The assistant's groups are kept also when their simulation refuses a value; the status text then names it. */
const plainValues = (...names: string[]) => each(names, v.nullish(v.union([finite, v.string(), v.boolean()])))

const StoredHorn = v.nullish(recordWith({}))
const StoredPath = v.nullish(recordWith({ segments: v.nullish(v.array(recordWith({}))) }))

const StoredGroup = recordWith({
  id: v.optional(v.unknown()),
  chamberId: text,
  label: text,
  mute: v.nullish(v.boolean()),
  driver: v.nullish(recordWith(plainValues(...PROJECT_DRIVER_FIELDS))),
  horn: StoredHorn,
  hornAside: StoredHorn,
  internal: StoredPath,
  internalAside: StoredPath,
  array: v.nullish(recordWith({ units: v.nullish(v.array(recordWith({}))) })),
  portUnits: v.nullish(v.array(recordWith({}))),
  ...plainValues(
    'band',
    'boxType',
    'quantity',
    'volume',
    'tuningFreq',
    'crossoverLow',
    'crossoverHigh',
    'crossoverOrder',
  ),
  ...plainValues('acousticOffset', 'lateralOffset', 'verticalOffset', 'delayMs', 'gainDb'),
})

const MeasurementDataset = recordWith({
  id: text,
  type: text,
  label: text,
  data: v.nullish(v.array(recordWith(figures('frequencyHz', 'value', 'phaseDeg')))),
  reference: v.nullish(recordWith({})),
  metadata: v.nullish(recordWith({})),
})

/** The one store of a cabinet design that can be opened again. Its members stand in this order. */
const ProjectFile = recordWith({
  meta: v.nullish(
    recordWith({
      name: text,
      /** ISO 8601, UTC */
      created: text,
      formatVersion: v.optional(v.unknown()),
      projectId: text,
    }),
  ),
  /** What the controls hold, by id. */
  fields: mapOf(v.nullable(v.union([v.string(), finite, v.boolean()]))),
  /** The chains of ducts and chambers behind and ahead of the cone. */
  networkSegments: Chain,
  networkFrontSegments: Chain,
  designerElements: Elements,
  multiWay: v.nullish(
    recordWith({
      enabled: v.nullish(v.boolean()),
      groups: v.nullish(v.array(takenAs<DriverGroup>(StoredGroup))),
      /** While nothing was entered in the groups that the mode began with. */
      isUntouched: v.nullish(v.boolean()),
      dismissedAutoDividers: v.nullish(v.array(v.string())),
      /** The single cabinet's driver, ports and braces, which come back when the mode is left. */
      singleModeSnapshot: Elements,
      /** The multi-way cabinet's ports, braces and dividers, which come back when the mode is entered. */
      multiModeSnapshot: Elements,
      /** With what the user has changed on them. */
      autoDividers: Elements,
    }),
  ),
  /** Chamber id to its kind. */
  chambers: v.nullish(mapOf(v.picklist(['sealed', 'ported']))),
  measurements: v.nullish(
    recordWith({ formatVersion: v.optional(v.unknown()), datasets: v.nullish(v.array(MeasurementDataset)) }),
  ),
  chatHistory: v.nullish(v.array(v.unknown())),
})

export type MeasurementDataset = v.InferOutput<typeof MeasurementDataset>
export type ProjectFile = v.InferOutput<typeof ProjectFile>

/** Reads a project from a file's text. Throws what is wrong with it, as a text for the user. */
export function readProject(fileText: string): ProjectFile {
  const file = jsonOf(fileText)
  if (!file?.fields) throw new Error(tr('load_invalid_project_file'))
  // Measurements are no part of the design: without a list of them it opens with none.
  if (!Array.isArray(file.measurements?.datasets)) delete file.measurements
  const { issues } = v.safeParse(ProjectFile, file, { abortEarly: true })
  if (issues) throw invalid(v.getDotPath(issues[0]) ?? 'project')
  return file
}

/** The refusal of a file for one of its members, given by its path. */
export const invalid = (path: string) =>
  new Error(isEnglish() ? `"${path}" isn't valid` : `isi "${path}" tidak valid`)
