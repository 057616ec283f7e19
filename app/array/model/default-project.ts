/*
 * Builds a complete sample project around the caller's id. Each speaker is its placement laid over
 * neutral settings, and the arrays start with empty `splays`. Once the room and audience exist,
 * `autoSplay` runs on the speakers whose model is an array in the catalogue passed in.
 */
import type { ArrayMic, ArrayProject, ArraySpeaker, Headroom } from './array-project'
import type { Catalogue } from './loudspeakers/loudspeaker-catalogue'
import { autoSplay } from './splay'

/** The example project: a hall with flown arrays, subwoofers and front fills. Its ids run from 1 to 9. */
export function defaultProject(projectId: string, models: Catalogue): ArrayProject {
  const project: ArrayProject = {
    projectId,
    room: { w: 32, l: 46, h: 14, stage: 8 },
    aud: { w: 26, z0: 3, z1: 40, ear: 1.2, rake: 2 },
    spk: [
      newSpeaker(1, 'Array kiri', 'la10', { x: -8, y: 10, z: -0.6, az: 4, n: 12, splays: [] }),
      newSpeaker(2, 'Array kanan', 'la10', { x: 8, y: 10, z: -0.6, az: -4, n: 12, splays: [] }),
      newSpeaker(3, 'Sub kiri', 'sub18', { x: -4, y: 0.3, z: -0.6 }),
      newSpeaker(4, 'Sub kanan', 'sub18', { x: 4, y: 0.3, z: -0.6 }),
      newSpeaker(5, 'Front fill kiri', 'ff5', { x: -3, y: 1, z: 0.3, az: 10, tilt: 5 }),
      newSpeaker(6, 'Front fill kanan', 'ff5', { x: 3, y: 1, z: 0.3, az: -10, tilt: 5 }),
    ],
    mic: [mic(7, 'Depan', 8), mic(8, 'Tengah', 22), mic(9, 'Belakang', 37)],
    traces: [],
    walls: [],
    zones: [],
    areas: [],
    headroom: usualHeadroom(),
  }
  // This needs the finished project, since `autoSplay` takes it whole. A model key that the
  // catalogue lacks is skipped; with the presets only speakers 1 and 2 qualify.
  for (const s of project.spk) if (models.get(s.model)?.kind === 'array') autoSplay(s, project)
  return project
}

/**
 * A new object per call, so that two projects never share one headroom.
 */
export const usualHeadroom = (): Headroom => ({ targetSpl: 100, signal: 'pink' })

type Placement = Pick<ArraySpeaker, 'x' | 'y' | 'z'> & Partial<ArraySpeaker>

/** A speaker at its neutral settings, but for what `placement` says. */
export const newSpeaker = (id: number, name: string, model: string, placement: Placement): ArraySpeaker => ({
  id,
  name,
  model,
  gain: 0,
  delay: 0,
  pol: false,
  mute: false,
  az: 0,
  tilt: 0,
  ...placement,
})

/**
 * On the centre line at 1.2 m, the same figure as the audience's `ear`.
 */
const mic = (id: number, name: string, z: number): ArrayMic => ({ id, name, x: 0, y: 1.2, z })
