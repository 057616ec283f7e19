/*
 * Checks which cabinets a series of clicks leaves selected, and which one is current. The cases
 * share one selection object, so it is put back before each of them.
 */
import { beforeEach, expect, test } from 'vitest'
import { type ClickKeys, chooseCabinet, clearMultiSel, selection } from './selection'

const held = (keys: Partial<ClickKeys>): ClickKeys => ({
  shiftKey: false,
  ctrlKey: false,
  metaKey: false,
  ...keys,
})
const shift = held({ shiftKey: true })
const ctrl = held({ ctrlKey: true })

// clearMultiSel leaves the current cabinet and touch mode alone, so both are reset here.
beforeEach(() => {
  clearMultiSel()
  selection.selCabinet = null
  selection.multiSelTouchMode = false
})

test.each([
  [
    'a plain click selects one',
    [
      [1, 3],
      [1, 5],
    ],
    [5],
    5,
  ],
  [
    'Shift selects from the anchor, in either direction',
    [
      [1, 5],
      [1, 2, shift],
    ],
    [2, 3, 4, 5],
    2,
  ],
  [
    'the anchor of a range stays',
    [
      [1, 3],
      [1, 6, shift],
      [1, 2, shift],
    ],
    [2, 3],
    2,
  ],
  [
    'Ctrl adds',
    [
      [1, 3],
      [1, 6, ctrl],
    ],
    [3, 6],
    6,
  ],
  [
    'Ctrl removes, and the first one left is current',
    [
      [1, 3],
      [1, 6, ctrl],
      [1, 6, ctrl],
    ],
    [3],
    3,
  ],
  [
    'Ctrl removes the last one',
    [
      [1, 3],
      [1, 3, ctrl],
    ],
    [],
    undefined,
  ],
  [
    'another speaker starts afresh',
    [
      [1, 3],
      [2, 6, shift],
    ],
    [6],
    6,
  ],
] as [string, [number, number, ClickKeys?][], number[], number | undefined][])(
  '%s',
  (_, clicks, chosen, current) => {
    for (const click of clicks) chooseCabinet(...click)
    // The spread keeps the order of the Set, so a range from 5 back to 2 must still come out
    // ascending.
    expect([...selection.multiSelCabinets]).toEqual(chosen)
    expect(selection.selCabinet?.index).toBe(current)
  },
)

test('In touch mode a tap adds or removes', () => {
  selection.multiSelTouchMode = true
  // The first tap starts a selection for speaker 7 with cabinet 1, the second adds 2, the third
  // takes 1 away.
  for (const index of [1, 2, 1]) chooseCabinet(7, index)
  expect([...selection.multiSelCabinets]).toEqual([2])
})
