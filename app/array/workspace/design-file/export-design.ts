/*
 * Gathers the current Array design into one JSON payload and hands it to the browser as a .qsd
 * download. Each click builds the payload afresh: the project comes from a parsed snapshot, while
 * the models in use, the speakers' processing and the map display are collected beside it. The
 * name in the payload also gives the download its file name.
 */
import { page } from '../../../shell/page'
import { dl } from '../../../shell/page-helpers'
import type { ArrayProject } from '../../model/array-project'
import type { DspProfile } from '../../model/dsp-profile'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { captureSnapshot, P } from '../project-store'
import { QSD_FORMAT, QSD_VERSION } from './check'
import { fileText } from './file-text'
import { type MapDisplay, mapDisplay } from './map-display'
import { modelSnapshot } from './model-definitions'

const MEDIA_TYPE = 'application/vnd.quorsel.array+json'
/**
 * Also the last resort when a file is opened that yields no name.
 */
export const UNNAMED = 'Desain Array 3D'

/** An Array design as it travels: with everything that another machine may lack to show and predict the same. */
interface ArrayDesignFile {
  format: typeof QSD_FORMAT
  schemaVersion: typeof QSD_VERSION
  app: string
  /** ISO 8601 in UTC. */
  savedAt: string
  projectName: string
  projectId: string
  project: ArrayProject
  /** null for a model that the catalogue lacks. */
  modelDefinitions: Record<string, object | null>
  virtualDspBySpeakerId: Record<string, Partial<DspProfile>>
  display: MapDisplay
}

/**
 * Stands in for a speaker without a profile. The speakers may share this one object because it is
 * only serialised here.
 */
const NO_PROCESSING: DspProfile = { delayMs: 0, gainDb: 0, polarityInverted: false, mute: false, eq: [] }

function qsdPayload(): ArrayDesignFile {
  // A set, so ten speakers of one model carry a single definition.
  const modelKeys = new Set(P.spk.map(speaker => speaker.model))
  // The file names its speakers' models beside the project.
  const { models, cabinet, ...project } = JSON.parse(captureSnapshot())
  // Undefined when the processing page isn't there or has no output for this id; the payload then
  // takes `NO_PROCESSING`.
  const profileOf = (id: number) => page.QuorselSystemSync?.getOutputForSpeaker(id)?.processing
  return {
    format: QSD_FORMAT,
    schemaVersion: QSD_VERSION,
    app: 'QUORSEL Studio',
    savedAt: new Date().toISOString(),
    projectName: P.projectName || UNNAMED,
    projectId: P.projectId,
    project,
    modelDefinitions: Object.fromEntries([...modelKeys].map(key => [key, modelSnapshot(key, MODELS)])),
    virtualDspBySpeakerId: Object.fromEntries(P.spk.map(({ id }) => [id, profileOf(id) ?? NO_PROCESSING])),
    display: mapDisplay(),
  }
}

function exportQsd(): void {
  const design = qsdPayload()
  dl(new Blob([fileText(design)], { type: MEDIA_TYPE }), fileName(design.projectName))
}

/** "Konser Café (Jakarta)" becomes "Konser-Cafe-Jakarta.qsd". */
function fileName(projectName: string): string {
  // NFKD splits "é" into "e" and a combining accent. In the example that accent, the space and the
  // bracket form one run, which becomes a single hyphen; the closing bracket's hyphen is then
  // trimmed.
  const plain = projectName
    .normalize('NFKD')
    .replace(/[^\w-]+/g, '-')
    .replace(/^-+|-+$/g, '')
  // A name without any ASCII letter, digit, underscore or hyphen is empty by now and gives
  // "quorsel-array.qsd".
  return `${plain.slice(0, 60) || 'quorsel-array'}.qsd`
}

for (const id of ['a3d-exportQsd', 'a3d-exportUnstored']) {
  document.getElementById(id)?.addEventListener('click', exportQsd)
}
