import { isRecord } from '../../core/is-record'
import { jsonCopy } from '../../core/json-copy'
import { numberOr0 } from '../../core/numbers'
import type { EqFilter } from '../../core/signal/filter-response'
import { publish } from '../shell/page'
import { keep } from '../shell/storage/keep'
import { onStoredElsewhere, readStored } from '../shell/storage/local-storage'
import type { ArrayProject, ArraySpeaker } from './model/array-project'
import type { DspProfile } from './model/dsp-profile'

/** One output per speaker of the imported design. No device channel is ever assigned: the profiles are virtual. */
interface VirtualOutput {
  outputId: string
  speakerId: string
  label: string
  model: string
  kind: string
  cabinetCount: number
  virtual: true
  deviceId: null
  deviceChannelId: null
}

interface SyncDesignInfo {
  source: 'Array3D'
  projectId: string
  /** ISO 8601 in UTC. */
  importedAt: string
  projectName: string
  room: object
  audience: object
  speakerIds: string[]
}

interface SystemSyncState {
  schemaVersion: 1
  /** Grows by 1 with every change and keeps counting after a reload. */
  revision: number
  design: SyncDesignInfo | null
  outputs: VirtualOutput[]
  processingByOutput: Record<string, DspProfile>
}

/** An Array project, perhaps from a file that lacks some of it. */
type ImportedDesign = Partial<Omit<ArrayProject, 'spk'>> & { spk?: ImportedSpeaker[] }
type ImportedSpeaker = Pick<ArraySpeaker, 'id'> & Partial<ArraySpeaker> & { kind?: string }

type Listener = (state: SystemSyncState) => void

const STORE_KEY = 'quorsel_system_sync_v1'
const MAX_FILTERS = 64
const FILTER_TYPES: readonly string[] = ['peaking', 'lowshelf', 'highshelf', 'lowpass', 'highpass']

const own = <T>(record: Record<string, T>, key: string): T | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined

/**
 * The processing (delay, gain, polarity, mute, EQ) of every speaker of one imported Array design, shared by the
 * Array prediction, the measurement workspace and Live Control. Readers get copies; changes go through here.
 */
export function createSystemSync() {
  let state = storedState()
  const listeners = new Set<Listener>()

  function changed(): void {
    state.revision += 1
    keep(STORE_KEY, JSON.stringify(state))
    tell()
  }

  function tell(): void {
    const news = jsonCopy(state)
    for (const listener of [...listeners]) {
      try {
        listener(news)
      } catch (error) {
        console.error('SystemSync listener:', error)
      }
    }
  }

  onStoredElsewhere(STORE_KEY, () => {
    state = storedState()
    tell()
  })

  function withProcessing(output: VirtualOutput | undefined) {
    if (!output) return null
    const processing: Partial<DspProfile> = own(state.processingByOutput, output.outputId) ?? {}
    return jsonCopy({ ...output, processing })
  }

  const sync = {
    getState: (): SystemSyncState => jsonCopy(state),

    getOutput: (id: string) => withProcessing(state.outputs.find(output => output.outputId === id)),

    /** Matches the speaker id alone, as text, whatever project the design came from. */
    getOutputForSpeaker: (speakerId: number | string) =>
      withProcessing(state.outputs.find(output => String(output.speakerId) === String(speakerId))),

    /** Calls `listener` after every change; returns a function that ends that. */
    subscribe(listener: Listener): () => boolean {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    /** A speaker keeps its profile as long as project id and speaker id stay, unless a profile comes along. */
    importArrayDesign(design: ImportedDesign, profilesBySpeakerId: Record<string, unknown> = {}) {
      const projectId = String(design.projectId || 'legacy-array')
      const speakers = Array.isArray(design.spk) ? design.spk : []
      const outputs = speakers.map(speaker => outputOf(speaker, projectId))
      const profiles = outputs.map(({ outputId, speakerId }): [string, DspProfile] => {
        const imported = own(profilesBySpeakerId, speakerId)
        const profile = imported
          ? normalizeProfile(imported)
          : (own(state.processingByOutput, outputId) ?? normalizeProfile({}))
        return [outputId, profile]
      })
      state.design = {
        source: 'Array3D',
        projectId,
        importedAt: new Date().toISOString(),
        projectName: design.projectName || 'Array 3D',
        room: jsonCopy(design.room ?? {}),
        audience: jsonCopy(design.aud ?? {}),
        speakerIds: outputs.map(output => output.speakerId),
      }
      state.outputs = outputs
      state.processingByOutput = Object.fromEntries(profiles)
      changed()
      return jsonCopy(state)
    },

    /** Brings back a former state, for an undo. */
    putBack(former: SystemSyncState): void {
      state = { ...jsonCopy(former), revision: state.revision }
      changed()
    },

    updateOutput(id: string, patch: Partial<DspProfile>): DspProfile {
      const current = own(state.processingByOutput, id)
      if (!current) throw new Error('Output virtual tidak ditemukan.')
      const profile = { ...current, ...patch, eq: patch.eq ? jsonCopy(patch.eq) : current.eq }
      state.processingByOutput[id] = profile
      changed()
      return jsonCopy(profile)
    },

    setOutputEq: (id: string, eq: EqFilter[]): DspProfile => sync.updateOutput(id, { eq }),
  }
  return sync
}

export type SystemSync = ReturnType<typeof createSystemSync>

function storedState(): SystemSyncState {
  try {
    const stored = JSON.parse(readStored(STORE_KEY) ?? 'null')
    if (stored?.schemaVersion === 1 && Array.isArray(stored.outputs) && isRecord(stored.processingByOutput)) {
      return stored
    }
  } catch {
    // Unreadable counts as absent.
  }
  return { schemaVersion: 1, revision: 0, design: null, outputs: [], processingByOutput: {} }
}

function outputOf(speaker: ImportedSpeaker, projectId: string): VirtualOutput {
  return {
    outputId: `array3d:${projectId}:${speaker.id}`,
    speakerId: String(speaker.id),
    label: speaker.name || `Grup ${speaker.id}`,
    model: speaker.model || '—',
    kind: speaker.subgrid ? 'subgrid' : speaker.kind || 'speaker',
    cabinetCount: speaker.subgrid ? (speaker.elementX?.length ?? 0) : speaker.n || 1,
    virtual: true,
    deviceId: null,
    deviceChannelId: null,
  }
}

/** A profile from a design file, every field repaired or replaced by its default. */
function normalizeProfile(value: unknown): DspProfile {
  const profile = isRecord(value) ? value : {}
  // The cut comes before the check: it bounds the work that a file can ask for.
  const filters = Array.isArray(profile.eq) ? profile.eq.slice(0, MAX_FILTERS) : []
  return {
    delayMs: numberOr0(Number(profile.delayMs)),
    gainDb: numberOr0(Number(profile.gainDb)),
    polarityInverted: Boolean(profile.polarityInverted),
    mute: Boolean(profile.mute),
    eq: filters.flatMap(normalizeFilter),
  }
}

function normalizeFilter(value: unknown): EqFilter[] {
  if (!isRecord(value) || !FILTER_TYPES.includes(value.type as string)) return []
  const [freq, gainDb, q] = [value.freq, value.gainDb, value.q].map(Number)
  const valid = freq > 0 && freq <= 24_000 && Number.isFinite(gainDb) && q > 0 && Number.isFinite(q)
  return valid
    ? [{ type: value.type as EqFilter['type'], freq, gainDb, q, bypass: Boolean(value.bypass) }]
    : []
}

const published = publish({ QuorselSystemSync: createSystemSync() })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
