/*
 * Checks the plot's scale, its frequency axis, the restoring of stored traces and the reading of
 * levels between points. Curves are built on `RF` itself, since graph and readings match levels to
 * frequencies by index alone.
 */
import { expect, test } from 'vitest'
import type { ArrayTrace } from '../../model/array-project'
import { RF } from '../../model/prediction/response-curve'
import { drawnTrace, frequencyAt, responseAtFrequency, responseGraph, xOf, yOf } from './response-graph'

const flat = (level: number) => RF.map(() => level)
/**
 * Leaves 600 px between x 40 and 640 for three decades, so 200 px each, and y 22 to 190 for the
 * levels.
 */
const size = { w: 652, h: 212 }

test('the scale reaches the next 6 dB over everything that is drawn, and at least 0 dB', () => {
  const quieter = { label: '', color: '', curve: flat(100) }
  // The loudest point is the trace's 108.5, which rounds up to 19 × 6 = 114; the lower edge is 48
  // below.
  const { top, bot } = responseGraph(size, flat(101), flat(99), [{ ...quieter, curve: flat(108.5) }])
  expect([top, bot]).toEqual([114, 66])
  const silent = responseGraph(size, flat(-Infinity), flat(-Infinity), [])
  expect([silent.top, silent.bot]).toEqual([0, -48])
  expect(yOf(silent, -Infinity)).toBe(190)
})

test('a place on the frequency axis reads as the frequency that is drawn there', () => {
  const graph = responseGraph(size, flat(100), flat(100), [])
  expect([20, 200, 20000].map(f => Math.round(xOf(graph, f)))).toEqual([40, 240, 640])
  expect(frequencyAt(graph, xOf(graph, 440))).toBeCloseTo(440)
})

test('a trace that was silent at some frequencies comes back from storage silent there, not at 0 dB', () => {
  // JSON writes the −Infinity as null, and the offset of 3 is added to the rest.
  const trace = { label: 'Depan', color: '#ff6b6b', offset: 3, curve: [-Infinity, 90, ...flat(100).slice(2)] }
  const { curve } = drawnTrace(JSON.parse(JSON.stringify(trace)) as ArrayTrace)
  expect(curve.slice(0, 3)).toEqual([-Infinity, 93, 103])
})

test.each([
  ['below the first point', 10, -Infinity],
  ['beside a silent point', 26, -Infinity],
  ['on a point beside a silent one', RF[1], 90],
  ['halfway between two points', Math.sqrt(RF[1] * RF[2]), 95],
  ['above the last point', 20000, 100],
])('a level is read %s', (_, frequency, level) => {
  // The geometric mean of two frequencies is their middle on a log axis, hence 95 between 90 and
  // 100.
  const curve = [-Infinity, 90, ...flat(100).slice(2)]
  expect(responseAtFrequency(curve, frequency)).toBeCloseTo(level)
})
