/*
 * Checks that `newElement` gives each kind its defaults, takes only the options that belong to the
 * kind, and makes a record that saving as JSON leaves unchanged.
 */
import { expect, test } from 'vitest'
import { type ElementOptions, newElement } from './new-element'

const common = (type: string) => ({ id: 1, type, nx: 0.5, ny: 0.5, nz: 0.35 })

// Zeros are the delicate cases: a span end, a group index and a unit index of 0 must stay, while
// an `sdCm2` of 0 gives way to 100.
test.each<[string, ElementOptions, object]>([
  ['v_shelf', { axis: 'transverse', angleDeg: 30 }, { angleDeg: 0, spanNxStart: 0, spanNxEnd: 1 }],
  ['v_shelf', { angleDeg: 30, spanNzEnd: 0 }, { axis: 'lateral', angleDeg: 30, spanNzEnd: 0, corners: null }],
  ['group_driver', { sdCm2: 0, groupIndex: 0, unitIndex: 0 }, { sdCm2: 100, groupIndex: 0, unitIndex: 0 }],
  ['group_port', {}, { label: 'Port', portLenIsActual: false }],
  ['group_port', { groupLabel: 'LF' }, { label: 'LF Port' }],
  ['hardware', { kind: 'rigging' }, { label: 'Rigging', kind: 'rigging' }],
])('a new %s takes what belongs to it of %j, and survives being saved', (type, opts, fields) => {
  const element = newElement(common(type), opts)
  expect(element).toMatchObject(fields)
  // JSON drops keys whose value is undefined, and `toStrictEqual` notices such a difference, so a
  // leftover undefined field fails here.
  expect(JSON.parse(JSON.stringify(element))).toStrictEqual(element)
})

// Plain objects inherit a `constructor`, so a lookup that didn't ask for own keys would take this
// type for a known kind.
test('an unknown kind has the common fields only, whatever it is called', () => {
  expect(newElement(common('constructor'), { label: 'x' })).toEqual({
    ...common('constructor'),
    selected: false,
  })
})
