/*
 * Times building the cabinet's 3-D views for one fairly demanding design: solid, wireframe,
 * chambers alone and exploded. A loop that only makes boxes serves as a yardstick for the
 * machine's speed.
 */
import { BoxGeometry } from 'three'
import { CabinetModel } from '../app/drawings/model3d/cabinet/model'
import { exampleCabinet, exampleDesign } from '../app/drawings/model3d/example-design'
import { buildAssembly } from '../app/drawings/model3d/exploded/assembly'
import { newDriverGroup, newHornConfig } from '../app/multiway/groups/driver-groups'
import { measure } from './measure'

const groups = [
  { ...newDriverGroup('Low'), boxType: 'ported' as const },
  newDriverGroup('Mid'),
  { ...newDriverGroup('High'), horn: newHornConfig() },
]
/**
 * Each of the three groups gets a row of four drivers, 12 in all, with the rows at y = -15, 0 and
 * 15.
 */
const design = exampleDesign({
  cabinet: exampleCabinet({ shape: 'trapezoid', tiltDeg: 8, bracing: 'x' }),
  hasMassLayer: true,
  elements: [{ id: 1, type: 'v_shelf', role: 'acoustic_divider', nx: 0.5, ny: 0.5, nz: 0.5 }],
  groups,
  placements: groups.flatMap(({ label }, row) =>
    [-12, -4, 4, 12].map(x => ({ x, y: 15 * (row - 1), z: 18.2, r: 4, label })),
  ),
})
const model = new CabinetModel()

measure('reference loop: 100 new boxes', () => Array.from({ length: 100 }, () => new BoxGeometry()))
measure('3-D wedge with 12 drivers (under 20 ms)', () => model.rebuild(design))
measure('the same in wireframe (under 20 ms)', () => model.rebuild({ ...design, isWireframe: true }))
// Works on the model that the measurements above have already built, so it has to come after them.
measure("a step of the divider's drag", () => model.rebuildChambers(design))
measure('exploded assembly (under 20 ms)', () => buildAssembly(design.cabinet, 0.55))
