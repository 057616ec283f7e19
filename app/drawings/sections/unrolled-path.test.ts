/*
 * Checks where unroll puts the ends of a chain and how fitPath scales and centres it on the
 * canvas.
 */
import { expect, it } from 'vitest'
import type { DuctSegment } from '../../../contract/network-segment'
import { fitPath, unroll } from './unrolled-path'

const CANVAS = { width: 640, height: 480 }
const duct = (length: number, turnAngle = 0): DuctSegment => ({
  ...{ type: 'duct', areaStart: 60, areaEnd: 0, fill: 'none' },
  ...{ length, turnAngle },
})

it('turns where a duct joins one before it, clockwise on the screen', () => {
  const chamber = { type: 'chamber', volume: 0.05 } as const
  // Lengths 0 and 5 are laid out as 100 and 10. The turns of the first duct and of the one after
  // the chamber have no effect.
  const nodes = unroll([duct(0, 90), duct(5, 90), duct(20), chamber, duct(30, 90), duct(40, -90)])
  const ends = nodes.map(({ end }) => [end.x, end.y].map(Math.round).join())
  expect(ends).toEqual(['100,0', '100,10', '100,30', '100,107', '100,137', '140,137'])
  expect(nodes[0]).toMatchObject({ areaEnd: 60 })
})

it('centres a short path at the largest scale, and fits a long one inside the margins', () => {
  const short = fitPath(unroll([duct(100)]), CANVAS)
  expect([short.scale, short.place({ x: 0, y: 0 })]).toEqual([1.4, { x: 250, y: 240 }])
  // The 2600 mm run spans x = 60 to 580, a scale of 0.2, so the 500 mm leg takes 100 px, centred
  // on y = 240.
  const nodes = unroll([duct(2600), duct(500, 90)])
  expect(fitPath(nodes, CANVAS).place(nodes[1].end)).toEqual({ x: 580, y: 290 })
})
