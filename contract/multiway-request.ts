import * as v from 'valibot'
import type { MultiwayMetrics, MultiwayResult } from './multiway-result'
import { NetworkChain } from './network-segment'
import { flag, number, numberOrZero, text } from './plain-values'
import { DriverParams, Port, Shell } from './simulation'

/** mm: positive to the right, downwards and backwards. */
const position = { lateralOffset: numberOrZero, verticalOffset: numberOrZero, acousticOffset: numberOrZero }

const Horn = v.object(
  {
    /** mm */
    mouthWidth: numberOrZero,
    mouthHeight: numberOrZero,
    profile: v.nullish(
      v.picklist(
        ['cd', 'conical', 'exponential', 'tractrix'],
        'should be cd, conical, exponential or tractrix',
      ),
      'cd',
    ),
    /** Nominal angles, degrees. */
    coverageH: numberOrZero,
    coverageV: numberOrZero,
  },
  'should be a record of the horn',
)

/** Where a group's drivers stand: each at its place from the group's centre, or in an even row. */
const Units = v.object(
  {
    units: v.optional(v.array(v.object(position, 'should be a position'), 'should be a list of positions')),
    layout: v.optional(v.literal('linear', 'should be linear or absent')),
    /** The row runs sideways unless this is "vertical". */
    axis: v.optional(text),
    spacingMm: v.optional(number),
  },
  'should be a record of the units',
)

const SubBox = v.object(
  {
    /** Whatever isn't "ported" is sealed. */
    type: v.nullish(text),
    /** L, for all drivers of the group together */
    volume: numberOrZero,
    /** Hz; null in a sealed box */
    tuningFreq: numberOrZero,
    /** A chain is simulated whenever it is there, whatever `type` says. */
    internal: v.nullish(v.object({ segments: v.optional(NetworkChain) }, 'should be a record with segments')),
  },
  'should be a record of the box',
)

/** One driver group in SI units. An emptied field arrives as null or 0. */
export const GroupPayload = v.object(
  {
    label: v.nullish(text, ''),
    band: v.nullish(text),
    /** Empty is 1. */
    quantity: v.nullish(v.union([number, v.literal('')], 'should be a number'), 0),
    wiring: v.fallback(v.nullish(v.picklist(['parallel', 'series']), 'parallel'), 'parallel'),
    driver: v.object(
      v.entriesFromList(v.keyof(v.omit(DriverParams, ['Cms'])).options, numberOrZero),
      'should be a record of driver data',
    ),
    box: SubBox,
    port: Port,
    /** High-pass and low-pass corner, Hz; null for none. */
    crossoverLow: numberOrZero,
    crossoverHigh: numberOrZero,
    /** Linkwitz-Riley, 2 or 4. */
    crossoverOrder: v.nullish(number, 4),
    polarity: v.nullish(v.picklist(['normal', 'inverted'], 'should be normal or inverted'), 'normal'),
    ...position,
    /** Places on a drawing: the sound of a port is counted where its drivers stand. */
    portLateralOffset: numberOrZero,
    portVerticalOffset: numberOrZero,
    portAcousticOffset: numberOrZero,
    delayMs: numberOrZero,
    gainDb: numberOrZero,
    mute: v.nullish(flag, false),
    horn: v.nullish(Horn),
    /** Null is one source at the group's centre. */
    array: v.nullish(Units),
  },
  'should be a record of a driver group',
)

/** The one shell that holds all groups. A preview sends none of it. */
const MultiwayOptions = v.object(
  {
    /** Says what the server does in any case: units are summed where they stand. */
    arraySummation: v.optional(flag),
    ...v.partial(v.pick(Shell, ['material', 'damping', 'bracing', 'massLoadingKgM2'])).entries,
    ...v.entriesFromList(['wallThick', 'W', 'H', 'D'], v.nullish(number)),
  },
  'should be a record of the shell',
)

const Groups = v.pipe(
  v.array(GroupPayload, 'should be a list of driver groups'),
  v.minLength(1, 'should hold at least one group'),
  v.maxLength(32, issue => `holds ${issue.received} groups: it should be at most ${issue.requirement}`),
)

export const MultiwayRequest = v.object(
  { groups: Groups, options: v.optional(MultiwayOptions, {}) },
  'The request should be a record with groups and options.',
)

export const SweepRequest = v.object(
  {
    ...MultiwayRequest.entries,
    /** The first group of this label has its delay replaced. */
    targetLabel: text,
    /** ms */
    delayValues: v.pipe(
      v.array(number, 'should be a list of delays'),
      v.minLength(2, 'should hold at least two delays'),
      v.maxLength(1000, issue => `holds ${issue.received} delays: it should be at most ${issue.requirement}`),
    ),
  },
  'The request should be a record with groups, targetLabel and delayValues.',
)

/** As the window writes them; the server reads them with every default filled in. */
export type GroupPayload = v.InferInput<typeof GroupPayload>
export type MultiwayRequest = v.InferInput<typeof MultiwayRequest>
export type SweepRequest = v.InferInput<typeof SweepRequest>

export type Rejections = Pick<MultiwayMetrics, `avgFrontTo${'Back' | 'Left' | 'Right'}Rejection_dB`>

/** What the simulation would answer with this delay in the target's. */
export interface SweepEntry extends Rejections {
  delayMs: number
  /** dB SPL in the four directions at `freq` Hz; null without a crossover. */
  atCrossover: { freq: number; front: number; rear: number; left: number; right: number } | null
  alignmentWarnings: string[]
}

export interface SweepResult {
  /** The axis along which the target stands apart from the other groups. */
  primaryAxis: 'front-back' | 'left-right'
  /** 0 when the target has no filter. */
  crossoverFreqHz: number
  /** In the order of the delays. */
  results: SweepEntry[]
}

export type MultiwayReply = { success: true; data: MultiwayResult } | { success: false; error: string }
export type SweepReply = { success: true; data: SweepResult } | { success: false; error: string }
