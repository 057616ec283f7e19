/*
 * Fills a cabinet and a whole design with defaults and lays the given values over them, one level
 * deep, so a given `port` replaces the default port entirely; what `exampleBox` returns comes last
 * and wins over both.
 */
import type { BoxFigures } from '../../../core/geometry/box-dims'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import type { DrawnCabinet } from '../drawn-cabinet'
import type { ModelDesign } from './cabinet/model'

// For tests and benchmarks: the form's first cabinet, with what is given changed.

export const exampleCabinet = (given: Partial<BoxFigures & DrawnCabinet> = {}): DrawnCabinet => ({
  material: 'mdf',
  boxType: 'ported',
  bracing: 'single',
  joint: 'dado',
  isLined: true,
  Sd: 530,
  port: { width: 70, height: 70, isSlot: false, count: 1, length: 15 },
  ...given,
  ...exampleBox(given),
})

/**
 * A given `cabinet` also replaces the default whole: to change one figure, pass `exampleCabinet`
 * with that figure.
 */
export const exampleDesign = (given: Partial<ModelDesign> = {}): ModelDesign => ({
  cabinet: exampleCabinet(),
  hasMassLayer: false,
  elements: [],
  groups: [],
  simulatedPorts: [],
  placements: [{ x: 0, y: 8, z: 18.2, r: 13 }],
  isWireframe: false,
  ...given,
})
