/*
 * Checks where the panels lie, as x, y and z ranges in centimetres, on an example box 35 wide, 60
 * high and 40 deep with walls of 1.8.
 */
import { expect, it } from 'vitest'
import { exampleCabinet } from '../example-design'
import { extentOf } from '../extent-of'
import { buildAssembly } from './assembly'

const partOf = (name: string, joint: string, explode = 0) =>
  buildAssembly(exampleCabinet({ joint }), explode).find(part => part.name === name)!

it('is the assembled box at 0, and stands out by 0.85 of the largest size at 1', () => {
  expect(extentOf(partOf('TOP', 'butt')).join(' ')).toBe('-17.5,17.5 28.2,30 -20,20')
  expect(extentOf(partOf('L SIDE', 'dovetail')).join(' ')).toBe('-17.5,-15.7 -30,30 -20,20')
  // The largest size is the height, so the baffle moves out by 0.85 · 60 = 51.
  expect(extentOf(partOf('FRONT (BAFFLE)', 'butt', 1))[2]).toEqual([18.2 + 51, 20 + 51])
})

it('leaves a dado on the outer face, and a rabbet lip on the inner one', () => {
  const [, end] = partOf('R SIDE', 'dado').children
  // The wood left is 2/3 · 1.8 = 1.2 thick and centred 1.8 / 6 = 0.3 inward of the panel's middle:
  // −0.9 to 0.3.
  expect(extentOf(end).join(' ')).toBe('-0.9,0.3 28.2,30 -20,20')
  expect(partOf('BACK', 'rabbet').children.map(piece => extentOf(piece).join(' '))).toEqual([
    '-15.7,15.7 -28.2,28.2 0,0.9',
    '-14.8,14.8 -27.3,27.3 -0.9,0',
  ])
})

it('has one brace for every kind of bracing but none', () => {
  const counts = ['none', 'x', 'double'].map(
    bracing => buildAssembly(exampleCabinet({ bracing }), 0.5).length,
  )
  expect(counts).toEqual([6, 7, 7])
})
