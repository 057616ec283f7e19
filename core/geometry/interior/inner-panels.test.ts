/*
 * Runs a mixed list of elements through the bill for one wedge-shaped box and compares the rows
 * with sizes, counts and workshop notes written out by hand.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import { boxDimsOf } from '../box-dims'
import { innerPanels } from './inner-panels'

const element = (type: string, fields: Partial<DesignElement> = {}): DesignElement => ({
  ...{ id: 1, type, nx: 0.5, ny: 0.5, nz: 0.5 },
  ...fields,
})

test('the bill has each inner panel at the size of its cut file, and alike ones in one row', () => {
  // A floor monitor, 530 × 410 × 370 mm inside, whose lids close toward the back.
  const bd = boxDimsOf({ W: 560, H: 440, D: 400, T: 15, shape: 'trapezoid', tiltDeg: 35 })
  const rows = innerPanels(
    [
      element('driver'),
      element('h_brace'),
      element('h_brace'),
      element('h_brace', { ny: 330 / 410, thickMm: 18 }),
      element('h_brace', { ny: 1.3 }),
      element('v_shelf', { role: 'acoustic_divider', thickMm: 15 }),
    ],
    bd,
  )
  // Six elements leave three rows: the driver is no panel, the brace at 1.3 of the height lies
  // above the ceiling and has no area, and the two plain braces agree in every field.
  expect(rows.map(({ name, qty, w, h, t, desc }) => [`${qty} ${name}`, w, h, t, desc])).toEqual([
    ['2 H-Brace', 530, 370, 18, ''],
    ['1 H-Brace', 530, 236.7, 18, 'back edge mitred 70.7 deg, or square and 52 mm shorter'],
    ['1 Internal Divider', 397.7, 370, 15, 'no rectangle: cut it from its DXF'],
  ])
})
