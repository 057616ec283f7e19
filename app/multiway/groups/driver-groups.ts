import type { DriverGroup, HornConfig } from '../../../contract/driver-group'
import type { NetworkSegment } from '../../../contract/network-segment'
import { storedNumber, sumOf } from '../../../core/numbers'
import { DEFAULT_DRIVER } from '../../design/default-driver'
import { newSegment } from '../../design/network/segment-chain'
import { publish } from '../../shell/page'
import { HORN_PRESETS, hornGeometry } from './horn-presets'

/** The one truth of the multi-way design. Its order is the order of the bands everywhere. */
export let driverGroups: DriverGroup[] = []

export function replaceDriverGroups(groups: DriverGroup[]): void {
  driverGroups = groups
}

let idCounter = 1

/** An id is never given twice while the window is open, not even after its group has gone. */
export const nextGroupId = (): string => `grp-${idCounter++}`

/** Every group keeps its id or gets one that no other has: the designer's markers hang on it. */
export function identifyGroups(groups: { id?: unknown }[]): void {
  for (const { id } of groups) {
    idCounter = Math.max(idCounter, 1 + Number(/^grp-(\d{1,15})$/.exec(String(id))?.[1] ?? 0))
  }
  const taken = new Set<unknown>()
  for (const group of groups) {
    if (typeof group.id !== 'string' || group.id === '' || taken.has(group.id)) group.id = nextGroupId()
    taken.add(group.id)
  }
}

export const newDriverGroup = (label?: string, id = nextGroupId()): DriverGroup => ({
  id,
  chamberId: null,
  label: label || 'Group',
  band: 'low',
  quantity: 1,
  wiring: 'parallel',
  driver: { ...DEFAULT_DRIVER },
  boxType: 'ported',
  volume: 60,
  tuningFreq: 42,
  crossoverLow: null,
  crossoverHigh: null,
  crossoverOrder: 4,
  polarity: 'normal',
  acousticOffset: 0,
  lateralOffset: 0,
  verticalOffset: 0,
  delayMs: 0,
  gainDb: 0,
  mute: false,
  facing: 'front',
  portLateralOffset: 0,
  portVerticalOffset: 0,
  portAcousticOffset: 0,
  ductLateralOffset: 0,
  ductVerticalOffset: 0,
  ductAcousticOffset: 0,
  hornLateralOffset: 0,
  hornVerticalOffset: 0,
  hornAcousticOffset: 0,
  horn: null,
  internal: null,
  basketIn: null,
  array: null,
})

/** A group's chain of ducts and chambers; empty when it has none. */
export function segmentsOf(group: Partial<DriverGroup> | undefined): NetworkSegment[] {
  const segments = group?.internal?.segments
  return Array.isArray(segments) ? segments : []
}

/** Litres that a group takes of the cabinet: those of its chain, or else the typed ones. */
export function litresOf(group: DriverGroup): number {
  const segments = segmentsOf(group)
  return segments.length ? sumOf(segments, segmentLitres) : storedNumber(group.volume)
}

function segmentLitres(segment: NetworkSegment): number {
  if (segment.type === 'chamber') return storedNumber(segment.volume)
  const area = (storedNumber(segment.areaStart) + storedNumber(segment.areaEnd)) / 2
  // mm · cm²
  return (storedNumber(segment.length) * area) / 10_000
}

export const newHornConfig = (): HornConfig => hornGeometry(HORN_PRESETS.cd_90x40)

const published = publish({
  get driverGroups() {
    return driverGroups
  },
  set driverGroups(groups) {
    driverGroups = groups
  },
  get _groupIdCounter() {
    return idCounter
  },
  set _groupIdCounter(next) {
    idCounter = next
  },
  nextGroupId,
  identifyGroups,
  // Its callers may pass more, as `map` does.
  newDriverGroup: (label?: string) => newDriverGroup(label),
  newGroupSegment: newSegment,
  newHornConfig,
  HORN_PRESETS,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
