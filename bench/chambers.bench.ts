/*
 * Times the search for a cabinet's chambers together with the heatmap made from it. A plain fill
 * of the whole grid gives the cost to compare it with.
 */
import { divider, part } from '../app/chambers/example-cabinet'
import { floodedChambers, obstaclesOf } from '../app/chambers/flood-fill/flooded-chambers'
import { cellCount, GRID_MM, gridOver } from '../app/chambers/flood-fill/grid'
import { fillRegions } from '../app/chambers/flood-fill/regions'
import { pressureHeatmap } from '../app/chambers/pressure-heatmap'
import { exampleBox } from '../core/geometry/shell/example-boxes'
import { measure } from './measure'

const cabinet = exampleBox({ W: 600, H: 1000, D: 700 })
/**
 * Upright, crosswise, part-height and slanted panels are mixed on purpose; the slanted one's span
 * runs from -0.1 to 1.1, past both ends of the depth.
 */
const elements = [
  divider({ nx: 0.3 }),
  divider({ axis: 'transverse', nz: 0.6, spanNyEnd: 0.8 }),
  divider({ nx: 0.65, angleDeg: 25, spanNzStart: -0.1, spanNzEnd: 1.1 }),
  part('h_brace', 1, { ny: 0.33 }),
  part('h_brace', 2, { ny: 0.66, spanNzEnd: 0.7 }),
]
const groups = [0.15, 0.5, 0.85].map(nx => ({ label: 'LF', nx, nz: 0 }))

const grid = gridOver(cabinet, GRID_MM)
/**
 * Naming all the layers makes the reference visit the full height of the grid.
 */
const everyLayer = [...Array(grid.nY).keys()]

measure(`reference: the plain fill of all ${cellCount(grid)} cells`, () =>
  fillRegions(grid, obstaclesOf(elements, grid), everyLayer),
)
measure('heatmap of 360 L, three dividers, two braces (under 2 ms)', () =>
  pressureHeatmap(floodedChambers(elements, cabinet, groups)),
)
