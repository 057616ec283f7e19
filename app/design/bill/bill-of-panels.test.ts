/*
 * Checks the bill of panels against sizes worked out by hand, for a plain box, for shaped boxes,
 * for inner parts and for horns. Each case runs through one helper that fills in an empty bill and
 * turns the rows into short tuples, so an expectation reads like a line of the printed list. A
 * plain shell takes the first four rows, which is why later cases slice from index 4.
 */
import { expect, test } from 'vitest'
import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import type { DriverGroup } from '../../../contract/driver-group'
import type { MultiwayBand } from '../../../contract/multiway-result'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import { type Bill, billOfPanels } from './bill-of-panels'
import { countElements, usualBraces } from './element-counts'

/**
 * The walls take 36 mm off each size, so the cavity is 314 × 564 × 364 mm. The expected panel
 * sizes below rest on these numbers.
 */
const bd = boxDimsOf({ W: 350, H: 600, D: 400, T: 18 })
const rows = (bill: Partial<Bill>) =>
  billOfPanels({ bd, placed: [], groups: [], bands: [], ...bill }).map(
    ({ number, component, qty, size, thickness }) => [number, component, qty, size, thickness],
  )
/**
 * Later fields win over the centred position. The shared id of 1 is enough here, as no expectation
 * depends on it.
 */
const element = (type: string, fields: object = {}) => ({ id: 1, type, nx: 0.5, ny: 0.5, nz: 0.5, ...fields })

test('the six panels close a box of exactly the outer size', () => {
  const shell = rows({})
  expect(shell).toEqual([
    [1, 'Front Panel', 1, '350 × 600', '18mm'],
    [2, 'Back Panel', 1, '350 × 600', '18mm'],
    [3, 'Side Panel', 2, '364 × 564', '18mm'],
    [4, 'Top/Bot Panel', 2, '350 × 364', '18mm'],
  ])
  // Wood as a volume: the panels fill just the space between the outer and the inner box.
  const area = shell.reduce((sum, [, , qty, size]) => {
    const [a, b] = String(size).split(' × ').map(Number)
    return sum + Number(qty) * a * b
  }, 0)
  // Both sides come to 19,537,056 mm³. Panels that overlapped or left a gap at a corner would
  // break the equality.
  expect(area * 18).toBe(350 * 600 * 400 - 314 * 564 * 364)
})

test('a shaped box is listed as it is cut', () => {
  // Takes its own box, hiding the shared one, and drops number and thickness from the rows.
  const listed = (bd: BoxDims, ...placed: DesignElement[]) =>
    rows({ bd, placed }).map(([, name, qty, size]) => `${qty} ${name} ${size}`)
  // Each lid slopes by half of tan 35° and is 19.07 mm thick upright: 560 − 370 · tan 35° − 38.1 = 262.8 mm.
  expect(listed(exampleBox({ W: 420, H: 560, D: 370, shape: 'trapezoid', tiltDeg: 35 }))).toEqual([
    '1 Front 384 × 522',
    '1 Back 384 × 263',
    '1 Top 420 × 392',
    '1 Bottom 420 × 392',
    '1 Left Side 522/263 × 370',
    '1 Right Side 522/263 × 370',
  ])
  // Each cheek runs from the nose's edge to the side's: hypot(125, 150) mm.
  const nose = { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150 }
  // The nose takes 150 of the 400 mm depth, which leaves sides of 250 mm. Half of 350 − 100 gives
  // the 125 mm that each cheek runs sideways.
  expect(listed(exampleBox(nose)).slice(2)).toEqual([
    '1 Left Side 564 × 250',
    '1 Right Side 564 × 250',
    '1 Front 100 × 564',
    '1 Back 314 × 564',
    '1 Left Cheek 564 × 195',
    '1 Right Cheek 564 × 195',
  ])
  // 350 − 400 · tan 8° = 293.8 mm
  expect(listed(exampleBox({ shape: 'tapered', taperDeg: 8 }))).toContain('1 Top 350/294 × 400')
  // Inner panels follow the shell, so the brace is the last row. The cavity is 400 − 2 × 15 = 370
  // mm deep, yet the brace is only 237 mm, because at this height the slope shortens it.
  const monitor = exampleBox({ W: 560, H: 440, D: 400, T: 15, shape: 'trapezoid', tiltDeg: 35 })
  expect(listed(monitor, element('h_brace', { ny: 330 / 410 })).at(-1)).toBe('1 H-Brace 530 × 237')
})

test('each inner panel is listed as it is cut, at its own thickness, whatever the form says about bracing', () => {
  const placed = [
    // 0.25 to 0.75 of the cavity's 364 mm.
    element('h_brace', { thickMm: 15, spanNzStart: 0.25, spanNzEnd: 0.75 }),
    element('v_shelf', { role: 'acoustic_divider', axis: 'transverse' }),
    element('v_shelf', { mwAutoDivider: true, axis: 'transverse' }),
    element('v_shelf', { thickMm: 12 }),
    element('reflector', { widthMm: 120, heightMm: 80 }),
    element('reflector'),
    element('hardware', { kind: 'caster' }),
    element('hardware', { kind: 'caster' }),
    element('hardware'),
    element('damping'),
  ]
  // Damping is counted but gets no row in the list below.
  expect(countElements(placed)).toMatchObject({ dampingCount: 1, terminalCount: 0 })
  // Numbers carry on from the shell through the reflectors, while hardware has none. The reflector
  // without sizes falls back to 100 × 60, and hardware without a kind counts as a handle.
  expect(rows({ placed }).slice(4)).toEqual([
    [5, 'H-Brace', 1, '314 × 182', '15mm'],
    [6, 'Internal Divider (Acoustic Chamber)', 1, '564 × 314', '18mm'],
    [7, 'Internal Divider (antar grup driver)', 1, '564 × 314', '18mm'],
    [8, 'V-Shelf', 1, '564 × 364', '12mm'],
    [9, 'Reflector Panel #1', 1, '120 × 80', '18mm'],
    [10, 'Reflector Panel #2', 1, '100 × 60', '18mm'],
    [undefined, 'Hardware — Caster (beli/fabrikasi terpisah)', 2, '—', '—'],
    [undefined, 'Hardware — Handle (beli/fabrikasi terpisah)', 1, '—', '—'],
  ])
  // Two equal braces share one row with a quantity of 2.
  expect(rows({ placed: usualBraces(15) })[4]).toEqual([5, 'H-Brace', 2, '314 × 364', '15mm'])
})

test('driver groups add their horns, also two groups with one name', () => {
  const groups = [
    { label: 'LF' },
    { label: 'HF' },
    { label: 'HF', quantity: 2, horn: { mouthWidth: 300, mouthHeight: 150 } },
  ] as DriverGroup[]
  const bands = [
    { label: 'LF' },
    { label: 'HF' },
    { label: 'HF', directivity: { profile: 'cd' } },
    { label: 'X', directivity: { profile: 'conical' } },
  ] as MultiwayBand[]
  // The third band takes the third group, by position. A lookup by name would stop at the second
  // group, also called HF, and lose the quantity and the mouth. Band X has no group at its index
  // and falls back to one piece and dashes.
  expect(rows({ groups, bands }).slice(4)).toEqual([
    [undefined, 'Horn/Waveguide — HF (CD, beli/fabrikasi terpisah)', 2, '300×150', '—'],
    [undefined, 'Horn/Waveguide — X (CONICAL, beli/fabrikasi terpisah)', 1, '—×—', '—'],
  ])
})
