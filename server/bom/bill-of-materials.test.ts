/*
 * Checks the bill of materials from the request to its totals. `billFor` lays a test's changes
 * over one plain ported cabinet, passes the result through the `BomRequest` check and bills it;
 * `bought` reduces that bill to amounts and names. The sheet counts go straight to `sheetsFor`,
 * past the schema and the shell.
 */
import { expect, test } from 'vitest'
import { BomRequest } from '../../contract/bom'
import { checked } from '../refusal'
import { billOfMaterials } from './bill-of-materials'
import { sheetsFor } from './sheet-layout'

const PLAIN = {
  W: 350,
  H: 600,
  D: 400,
  wallT: 18,
  material: 'birch',
  boxType: 'ported',
  portDiam: 7,
  portLen: 15,
}
const billFor = (changes: object = {}) => billOfMaterials(checked(BomRequest, { ...PLAIN, ...changes }))
const bought = (changes: object) => billFor(changes).accessories.map(({ name, qty }) => `${qty} ${name}`)

test('braces and shelves are listed as they are cut, where the request knows that', () => {
  const brace = {
    name: 'H-Brace',
    qty: 2,
    w: 314,
    h: 236.7,
    t: 12,
    area: 74_000,
    desc: 'back edge mitred 86 deg',
  }
  const plain = billFor()
  const bill = billFor({ braceCount: 3, innerPanels: [brace] })
  // The list wins over `braceCount`: two braces as listed, not three. Their `area` goes into the
  // total but not into the row.
  expect(bill.panels.slice(6)).toEqual([{ ...brace, area: undefined }])
  // Two braces of 74,000 mm² are 0.148 m²; the totals are rounded to two decimals, hence the loose
  // comparison.
  expect(bill.totalArea).toBeCloseTo(plain.totalArea + 0.148, 1)
  expect([plain, bill].map(({ notCounted }) => notCounted.slice(0, 2))).toEqual([
    ['braces', 'dividers'],
    ['terminal cups', 'damping'],
  ])
})

test('the inner panels follow the shell, and the totals are the sums of the rows', () => {
  const bill = billFor({
    braceCount: 2,
    dividerPresent: true,
    terminalCount: 2,
    dampingCount: 3,
    portCount: 2,
  })
  // Inner sizes are the outer ones less two walls of 18: 350 − 36 = 314, 400 − 36 = 364, 600 − 36
  // = 564.
  expect(bill.panels.slice(6)).toMatchObject([
    { name: 'H-Brace', qty: 2, w: 314, h: 364, t: 18 },
    { name: 'Internal Divider', qty: 1, w: 564, h: 364 },
  ])
  expect(bill.accessories.slice(0, 3)).toMatchObject([
    { name: 'Port Tube', qty: 2, unit: 'Ø70 mm, 150 mm long' },
    { name: 'Terminal Cup', qty: 2, price: 50_000 },
    { name: 'Damping Material', qty: 3 },
  ])
  const accTotal = bill.accessories.reduce((sum, { price }) => sum + price, 0)
  expect(bill).toMatchObject({
    sheets: 1,
    woodTotal: 150_000,
    accTotal,
    total: 150_000 + accTotal,
    totalArea: 1.52,
    notCounted: [],
  })
})

test('accessories follow the request', () => {
  // The twelve joints are 5.2 m long.
  const always = ['1 Wood Glue', '52 Wood Screws']
  // The joints measure 5,184 mm: at one screw per 100 mm that rounds up to 52.
  expect(bought({ boxType: 'bandpass' })).toEqual(['1 Port Tube', ...always])
  expect(bought({ slotW: 200 })).toEqual(['1 Slot Port', ...always])
  // The first two give no port row at all; a count of 0 gives one that the filter on `qty` drops.
  for (const changes of [{ boxType: 'sealed' }, { portDiam: 0 }, { portCount: 0 }])
    expect(bought(changes)).toEqual(always)
})

test('a trapezoid gives its edges, and a panel larger than a sheet says that it is joined', () => {
  expect(billFor({ tilt: 8 }).panels[4].desc).toBe(
    'trapezoid: front edge 563.9, back edge 507.7, 400 mm apart',
  )
  const { panels } = billFor({ H: 3000 })
  expect(panels.map(({ desc }) => desc)).toEqual([
    '',
    '',
    ...Array(4).fill('larger than a sheet: joined from 2 pieces'),
  ])
})

// Two lengths of 1220 fill the 2440 exactly, two of 1218.5 leave 3 mm for the saw. Six pieces of
// 1300 × 700 have the area of 1.8 sheets, yet no two of them fit on one.
test.each([
  ['a whole sheet needs no kerf', [2440, 1220, 1], 1],
  ['two halves leave no room for the saw', [1220, 1220, 2], 2],
  ['they do when the kerf is taken off', [1218.5, 1220, 2], 1],
  ['by area these would be two sheets', [1300, 700, 6], 6],
  ['pieces are turned to fit', [1200, 600, 4], 1],
  ['a joined panel counts with its pieces', [4000, 2000, 1], 4],
  ['a thousand braces', [314, 364, 1000], 48],
])('sheets: %s', (_, [w, h, qty], sheets) => {
  expect(sheetsFor([{ w, h, qty }])).toBe(sheets)
})

// Each text need only be part of the message. Two walls of 175 use up the width of 350.
test.each([
  [{ braceCount: 1.5 }, 'braceCount: should be a whole number from 0 to 1000'],
  [{ dampingCount: 1001 }, 'dampingCount: should be a whole number from 0 to 1000'],
  [{ W: '350' }, 'W: should be a number'],
  [{ tilt: -89.999 }, 'tilt: makes the back larger than 20000 mm'],
  [{ wallT: 175 }, 'T 175 leave no cavity'],
])('%j is refused', (changes, error) => {
  expect(() => billFor(changes)).toThrow(error)
})
