/*
 * Pins down which element a press designates, and how driver markers are fanned out and turned.
 * The table places parts in the middle of a sheet, presses at an offset from there and compares
 * the id that elementAt finds. Hit shapes are registered before the cases run, since the scores
 * are shares of their sizes. The last two tests call the symbol-choice helpers directly, without a
 * sheet.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import { registerHitRadius, registerHitRect, registerSymbol } from '../../symbols/registry'
import { sheetOf, toCanvas, type View } from '../../symbols/sheet/mapping'
import { elementAt } from './hit-test'
import { groupDriverFanCount, groupDriverFanNx, isSideFiringAngle } from './symbol-choice'

// Plain shapes in place of the symbols' own: what is tested is the order among them.
registerHitRadius('damping', () => 100)
// The two radii tell the views apart: the driver with facing 90 is pressed 80 px off on the side
// sheet, which hits only if the front's 100 is used instead of 16.
registerHitRadius('driver', (_, view) => (view === 'front' ? 100 : 16))
// The rectangle hangs below the anchor. A press at [0, 90] scores 40 / 50 = 0.8 there, worse than
// the shelf's 0 px, so the port can win only because precise kinds are judged first.
registerHitRect('port', (_el, _view, { pt }) => ({ x: pt.x - 10, y: pt.y, w: 20, h: 100 }))
// An empty painter is enough: on the back, elementAt drops each element that has no renderer for
// that view.
registerSymbol('port', 'back', () => {})

const bd = exampleBox()
type Part = Partial<DesignElement> & { type: string }
const [shelf, port, damping] = ['v_shelf', 'port', 'damping'].map(type => ({ type }))
const square = [
  [0.1, 0.1],
  [0.9, 0.1],
  [0.9, 0.9],
  [0.1, 0.9],
].map(([nx, nz]) => ({ nx, nz }))

// Every part has its anchor in the middle, and the press is given in px from there.
test.each<[string, View, Part[], [number, number], number | undefined]>([
  ['a port beats the shelf it sits on', 'plan', [port, shelf], [0, 90], 0],
  ['a free brace beats a port inside it', 'plan', [{ type: 'h_brace', polyPoints: square }, port], [0, 0], 0],
  ['of two alike the later wins', 'plan', [damping, damping], [5, 5], 1],
  ['the rim of a symbol beats 3 px beside a line', 'plan', [damping, shelf], [3, 90], 0],
  ['a line is hit within 14 px', 'plan', [shelf], [13, 200], 0],
  ['and not at 14 px', 'plan', [shelf], [14, 200], undefined],
  [
    'a shelf is hit beyond the back wall',
    'plan',
    [{ ...shelf, spanNzStart: 1.2, spanNzEnd: 0.6 }],
    [0, 300],
    0,
  ],
  ['a brace only along its span', 'front', [{ type: 'h_brace', spanNxStart: 0.5 }], [-60, 0], undefined],
  ['a turned shelf along its strip', 'plan', [{ ...shelf, angleDeg: 45 }], [-100, 100], 0],
  ['and not along its mirror image', 'plan', [{ ...shelf, angleDeg: 45 }], [100, 100], undefined],
  [
    'a free shelf between its ends',
    'plan',
    [{ ...shelf, planPoints: { p1: square[0], p2: square[1] } }],
    [50, -180],
    0,
  ],
  ['the back shows only ports', 'back', [port, { type: 'driver' }], [0, 0], 0],
  ['a side-firing driver is face-on from the side', 'side', [{ type: 'driver', facing: 90 }], [80, 0], 0],
  ['a fan is one target', 'plan', [{ type: 'group_driver', quantity: 2 }], [100, 0], 0],
  ['without an anchor nothing is hit', 'plan', [{ type: 'horn_wing', nx: undefined }], [0, 0], undefined],
])('%s', (_, view, parts, [dx, dy], hit) => {
  const [sheet, middle] = [sheetOf(view, 866, 584, bd), { nx: 0.5, ny: 0.5, nz: 0.5 }]
  // The id is the index in the table, so the expected number names a part. The part is spread
  // last, which lets an explicit nx: undefined remove the anchor.
  const elements = parts.map((part, id) => ({ id, ...middle, ...part }))
  const { x, y } = toCanvas(sheet, middle)
  expect(elementAt(sheet, elements, { x: x + dx, y: y + dy })?.id).toBe(hit)
})

test('a group fans out about its anchor, unless the marker is one unit', () => {
  const marker = { id: 1, type: 'group_driver', nx: 0.5, ny: 0.5, nz: 0, quantity: 9 }
  // A quantity of 9 is capped at 6 icons. A unitIndex of 0 still marks a single unit, so a mere
  // truthiness check would fail here.
  expect([marker, { ...marker, unitIndex: 0 }].map(el => groupDriverFanCount(el, false))).toEqual([6, 1])
  expect(groupDriverFanNx(marker, bd, 0, 2)).toBeCloseTo(0.2479, 4)
  // Spacing is about 0.504 of the width, as 0.5 - 0.504 / 2 = 0.2479 shows above. With three icons
  // the outer ones would stand at -0.004 and 1.004, and are clamped to the walls.
  expect([0, 1, 2].map(k => groupDriverFanNx(marker, bd, k, 3))).toEqual([0, 0.5, 1])
})

test('no diagonal counts as side-firing', () => {
  const facings = [0, 45, 46, 'left', 135, -135, 180, 270] as const
  // Angles are taken modulo 180 and both limits are exclusive: 270 becomes 90 and counts, while
  // -135 becomes 135 and doesn't.
  expect(facings.filter(facing => isSideFiringAngle({ facing }))).toEqual([46, 'left', 270])
})
