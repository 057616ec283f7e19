/*
 * Checks the figures that place the camera in the 3-D view, from above and from the side. They
 * follow from the default project, framed from z = -8 to 40 m; tests that need another venue
 * spread it into a changed copy. Two tests also project corners through a real camera, where the
 * screen reaches from -1 to 1.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { defaultProject } from '../../model/default-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { arrayFrameParams, FIELD_OF_VIEW, heightOverVenue, overview, sideExtent } from './framing'

const project = defaultProject('example', MODELS)

test('every view frames everything from the stage to the last row around the first array', () => {
  const framing = arrayFrameParams(project, MODELS)
  expect(framing).toMatchObject({ targetX: -8, midY: 6, midZ: 16, spanY: 6, spanZ: 24 })
  // Half the depth, 24 m, outweighs half the height: 24 × 1.15 / sin 22.5° = 72.1.
  expect(framing.fitDist).toBeCloseTo(72.1, 1)
  expect(overview(framing, project, 2).position.map(Math.round)).toEqual([-51, 42, -24])
  // Half the width, 13 m, beats 24 / 2 = 12 m of depth: 13 × 1.15 / tan 22.5° = 36.1.
  expect(heightOverVenue(framing, 26, 2)).toBeCloseTo(36.1, 1)
  // The venue's depth fills most screens, its height a very wide one.
  expect(sideExtent(framing, 2).halfW).toBeCloseTo(27.6)
  expect(sideExtent(framing, 10).halfH).toBeCloseTo(7.8)
})

test('a balcony is seen to its last row, also from above, where it is nearer', () => {
  const balcony = {
    id: 9,
    name: 'Balkon',
    w: 40,
    z0: 35,
    z1: 50,
    ear: 1.2,
    rake: 20,
    elev: 8,
    thickness: 0.6,
  }
  const framing = arrayFrameParams({ ...project, areas: [balcony] }, MODELS)
  expect(framing).toMatchObject({ midZ: 21, spanZ: 29 })
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, 1.5)
  // Exactly overhead, the up vector would give no sideways direction; the millimetre towards -x
  // turns the depth across the screen.
  camera.position.set(-1e-3, heightOverVenue(framing, 26, 1.5), 21)
  camera.lookAt(0, 0, 21)
  camera.updateMatrixWorld()
  const top = 8 + 1.2 + 15 * Math.tan((20 * Math.PI) / 180)
  for (const x of [-20, 20]) {
    const corner = new Vector3(x, top, 50).project(camera)
    expect(Math.max(Math.abs(corner.x), Math.abs(corner.y))).toBeLessThan(1 / 1.1)
  }
})

test('a venue without speakers is framed around its centre line', () => {
  const empty = { ...project, spk: [], aud: { ...project.aud, z1: 1 } }
  // Depth is at least 10 m from the stage's back at -8, so it ends at 2 and not at 1.
  expect(arrayFrameParams(empty, MODELS)).toMatchObject({ targetX: 0, midY: 3, midZ: -3, spanZ: 5 })
})

test('an upright viewport is filled from the far corner of the stage to that of the audience', () => {
  const { target, position } = overview(arrayFrameParams(project, MODELS), project, 0.75)
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, 0.75)
  camera.position.set(...position)
  camera.lookAt(...target)
  camera.updateMatrixWorld()
  const across = [new Vector3(11.2, 0, -8), new Vector3(-13, 0, 40)].map(corner => corner.project(camera).x)
  expect(Math.max(...across.map(Math.abs))).toBeCloseTo(1 / 1.05)
})
