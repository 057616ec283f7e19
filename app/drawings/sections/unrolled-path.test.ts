import { expect, it } from 'vitest'
import type { DuctSegment } from '../../../contract/network-segment'
import { fitPath, unroll } from './unrolled-path'

const CANVAS = { width: 640, height: 480 }
const duct = (length: number, turnAngle = 0): DuctSegment => ({
  ...{ type: 'duct', areaStart: 60, areaEnd: 0, fill: 'none' },
  ...{ length, turnAngle },
})

it('turns at the end of a duct, clockwise on the screen', () => {
  const nodes = unroll([duct(0, 90), duct(5), { type: 'chamber', volume: 0.05 }])
  expect(nodes.map(({ end }) => [end.x, end.y].map(Math.round).join())).toEqual(['100,0', '100,10', '100,87'])
  expect(nodes[0]).toMatchObject({ areaEnd: 60 })
})

it('centres a short path at the largest scale, and fits a long one inside the margins', () => {
  const short = fitPath(unroll([duct(100)]), CANVAS)
  expect([short.scale, short.place({ x: 0, y: 0 })]).toEqual([1.4, { x: 250, y: 240 }])
  const nodes = unroll([duct(2600, 90), duct(500)])
  expect(fitPath(nodes, CANVAS).place(nodes[1].end)).toEqual({ x: 580, y: 290 })
})
