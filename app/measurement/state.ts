import type { EqFilter } from '../../core/signal/filter-response'
import type { AlarmRule } from './alarms/rules'
import type { InputDevice } from './audio/hosts'
import type { BandLevel } from './dsp/octave-bands'
import type { EqTraceSettings } from './eq/settings'
import type { MetricCode } from './levels/metrics'
import type { MicSlot } from './mic-slot'
import type { MeasTrace } from './traces/trace'

export const MAX_MICS = 4

/** The two analyser panels of the RTA tab. */
export const PANELS = ['A', 'B'] as const
export type Panel = (typeof PANELS)[number]
export type MeasTab = 'rta' | 'tf' | 'align' | 'xover' | 'eq'

interface AudioState {
  /** The audio engine: made when the user first needs it, never closed. */
  ctx: AudioContext | null
  genType: string
  /** dBFS */
  genLevelDb: number
  genOn: boolean
  genNode: AudioScheduledSourceNode | null
  genGain: GainNode | null
  /** "internal" (the generator) or the id of the device that carries REF. */
  refMode: string
  /** A platform input as REF: its capture, split into channels where it has several, ends in `refGain`. */
  refStream: MediaStream | null
  refSource: AudioNode | null
  refSplitter: ChannelSplitterNode | null
  refGain: GainNode | null
  /** What `refSource` feeds: the splitter or the gain. */
  refRouteTarget: AudioNode | null
  /** From 0. */
  refChannel: number
  refChannelCount: number
  /** Carries the one REF signal, wherever it comes from, to every slot and to `refAnalyser`. */
  refBus: GainNode | null
  refAnalyser: AnalyserNode | null
  mics: MicSlot[]
  _micIdSeq: number
  deviceList: InputDevice[]
}

interface DisplayState {
  activeTab: MeasTab
  /** The frame loop's next frame; null while it doesn't run. */
  _rafId: number | null
  rtaVisibility: Record<Panel, { mic: boolean; ref: boolean }>
  rtaChartStyle: 'bar' | 'line' | null
  /** Per band: the held level before calibration, and when it was set on the audio clock, ms. */
  peakHoldDb: Partial<Record<Panel, number[]>>
  peakHoldTime: Partial<Record<Panel, number[]>>
  /** One list of band levels per column, newest last. */
  spectroCols: Partial<Record<Panel, number[][]>>
  _refRtaCache?: { key: string; energy: BandLevel[]; active: boolean }
  /** Zoom factors; one below 1 draws as 1. */
  rtaYZoom: Record<Panel, number>
  tfMagYZoom: number
  tfIrXZoom: number
  xoverYZoom?: number
  eqYZoom?: number
  /** The pointer on a canvas, by its id, and its x on canvases that share an axis, by their group. */
  hover: Record<string, { x: number; y: number } | undefined>
  hoverGroup: Record<string, number | undefined>
}

interface LevelState {
  splCardConfig: Record<Panel, MetricCode[]>
  /** The id of each card's microphone; null follows the sidebar's meter. */
  splCardMic: Record<Panel, (number | null)[]>
  /** dBFS at which a card warns when no alarm rule names its metric. */
  splWarnDb: number
  splAlarms: AlarmRule[]
  splAlarmActive: boolean
  /** The key of the standard that the rules were taken from; empty when they are custom. */
  splAlarmStandard: string
  _alarmIdSeq: number
  settingsTab?: string
}

/** Sets and maps go by the traces' ids. */
interface TraceState {
  traces: MeasTrace[]
  _traceIdSeq: number
  tfOverlaySelected: Set<number>
  /** The pinned reference; null takes the latest arrival. */
  alignReference: number | null
  alignMicPosition: string
  xoverSelected: Set<number>
  xoverReferenceId: number | null
  xoverDelayMs: Record<number, number | undefined>
  xoverPolarityFlip: Record<number, boolean | undefined>
  eqFilters: Record<number, EqFilter[]>
  eqGlobal: Record<number, EqTraceSettings>
}

const FIRST_CARDS: MetricCode[] = ['LAfast', 'LAeq1m', 'LAeq15m', 'LCeq15m']

/** All that the workspace knows. The page offers it as `Meas`; it is never replaced and never saved as a whole. */
export const M: AudioState & DisplayState & LevelState & TraceState = {
  ctx: null,
  genType: 'pink',
  genLevelDb: -30,
  genOn: false,
  genNode: null,
  genGain: null,
  refMode: 'internal',
  refStream: null,
  refSource: null,
  refSplitter: null,
  refGain: null,
  refRouteTarget: null,
  refChannel: 0,
  refChannelCount: 1,
  refBus: null,
  refAnalyser: null,
  mics: [],
  _micIdSeq: 1,
  deviceList: [],

  activeTab: 'rta',
  _rafId: null,
  rtaVisibility: { A: { mic: true, ref: true }, B: { mic: true, ref: true } },
  rtaChartStyle: null,
  peakHoldDb: {},
  peakHoldTime: {},
  spectroCols: {},
  rtaYZoom: { A: 1, B: 1 },
  tfMagYZoom: 1,
  tfIrXZoom: 1,
  hover: {},
  hoverGroup: {},

  splCardConfig: { A: [...FIRST_CARDS], B: [...FIRST_CARDS] },
  splCardMic: { A: FIRST_CARDS.map(() => null), B: FIRST_CARDS.map(() => null) },
  splWarnDb: -20,
  splAlarms: [],
  splAlarmActive: true,
  splAlarmStandard: '',
  _alarmIdSeq: 1,

  traces: [],
  _traceIdSeq: 1,
  tfOverlaySelected: new Set(),
  alignReference: null,
  alignMicPosition: 'Posisi 1',
  xoverSelected: new Set(),
  xoverReferenceId: null,
  xoverDelayMs: {},
  xoverPolarityFlip: {},
  eqFilters: {},
  eqGlobal: {},
}

/** Hosts and controls hand ids over as numbers or as text. */
export const micById = (id: unknown) => M.mics.find(slot => slot.id === Number(id))

export const traceById = (id: unknown) => M.traces.find(trace => trace.id === Number(id))

export const deviceById = (deviceId: string) => M.deviceList.find(device => device.deviceId === deviceId)

export const isRefInternal = () => !M.refMode || M.refMode === 'internal'
