import { jsonCopy } from '../../../../core/json-copy'
import type { ArrayProject, ArrayTrace } from '../../model/array-project'
import { activeElements } from '../../model/prediction/elements'
import { acousticScene } from '../active-speakers'
import { scaleTop } from '../maps/coverage-maps'
import { chosen } from '../maps/map-bar'
import { P } from '../project-store'
import { micSummary } from './microphones'
import { speakerSummary } from './speaker-summary'

const NOTE =
  'Proyek Array ini terpisah dari proyek kabinet utama: tidak ikut disimpan atau dimuat bersama file proyek, ' +
  'dan hanya tersimpan di penyimpanan lokal browser.'

/** The whole workspace as the assistant reads it. */
export const getState = (elements = activeElements(acousticScene())) => ({
  room: { ...P.room },
  audience: { ...P.aud },
  speakers: P.spk.map(speakerSummary),
  mics: P.mic.map(mic => micSummary(mic, elements)),
  coverageScaleTopDb: scaleTop,
  lastComputedBand: chosen('band'),
  lastComputedMode: chosen('mode'),
  note: NOTE,
})

/** The project as it is held in memory, the values of the running program included. */
export const getRawProject = (): ArrayProject => jsonCopy(P)

/** The stored predictions. Their lists are shared: read them only. */
export const getTraces = (): ArrayTrace[] => P.traces.map(trace => ({ ...trace }))
