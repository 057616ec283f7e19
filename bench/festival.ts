/*
 * Builds one large array project by replacing the room, the audience and the speakers of the
 * default project. Three hangs are mirrored about x = 0 into six flown arrays, which get their
 * splay last, because `autoSplay` takes the finished project. Each call builds its speakers anew,
 * so a caller may edit them freely.
 */
import type { ArrayProject, SubGroup } from '../app/array/model/array-project'
import { defaultProject, newSpeaker } from '../app/array/model/default-project'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { autoSplay } from '../app/array/model/splay'

/** 128 cabinets over 80 × 105 m: six flown arrays, an arc of 32 subwoofers and 16 front fills. */
export function festival(): ArrayProject {
  // Mirrored, these give 2 × (16 + 12 + 12) = 80 cabinets; 32 subwoofers and 16 fills make up the
  // 128.
  const hangs = [
    { x: 14, y: 14, z: -1, az: 0, n: 16 },
    { x: 22, y: 13, z: -2, az: 35, n: 12 },
    { x: 18, y: 11, z: 55, az: 0, n: 12, delay: 165 },
  ]
  const flown = hangs
    .flatMap(hang => [hang, { ...hang, x: -hang.x, az: -hang.az }])
    .map((hang, i) => newSpeaker(10 + i, `Array ${i + 1}`, 'la10', { ...hang, splays: [] }))
  // Taking off 15.5 centres the row: x runs from -18.6 to 18.6 in steps of 1.2. The delays below
  // grow with x², to 18.6² / 40 = 8.65 ms at the ends.
  const elementX = Array.from({ length: 32 }, (_, i) => 1.2 * (i - 15.5))
  const subs: SubGroup = {
    ...newSpeaker(20, 'Subs', 'sub18', { x: 0, y: 0.3, z: 0.5 }),
    subgrid: { rows: 1, perRow: 32, spacingX: 1.2, spacingZ: 1.2 },
    elementX,
    elementZ: elementX.map(() => 0.5),
    elementDelayMs: elementX.map(x => x ** 2 / 40),
  }
  const fills = Array.from({ length: 16 }, (_, i) =>
    newSpeaker(30 + i, `Fill ${i + 1}`, 'ff5', { x: 2 * (i - 7.5), y: 1.6, z: 0.3 }),
  )
  const project: ArrayProject = {
    ...defaultProject('festival', MODELS),
    room: { w: 90, l: 120, h: 20, stage: 14 },
    aud: { w: 80, z0: 5, z1: 110, ear: 1.6, rake: 0 },
    spk: [...flown, subs, ...fills],
  }
  for (const speaker of flown) autoSplay(speaker, project)
  return project
}
