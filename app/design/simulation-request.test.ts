/*
 * Checks how the form's texts and the designer's knowledge of the interior become the records of a
 * simulation request. `form` stands in for the page, and a field it doesn't list reads as empty.
 * The cases cover conversion of units, the choice of chamber volumes, and which optional keys are
 * sent at all.
 */
import { describe, expect, test } from 'vitest'
import type { ChamberModel } from '../../contract/chamber-model'
import type { NetworkSegment } from '../../contract/network-segment'
import {
  boxRecord,
  driverParams,
  isPortBeyondDivider,
  portRecord,
  shellRecord,
  simulatedVolumes,
} from './simulation-request'

const form = (fields: Record<string, string>) => (id: string) => fields[id] ?? ''

// Grams become kilograms and square centimetres square metres: 85 gives 0.085, 530 gives 0.053.
// `Pe` isn't in the form and still has to arrive as 0.
test('driver data leave in SI units, emptied fields as 0', () => {
  const sent = driverParams(form({ Fs: '40', Mms: '85', Xmax: '8.5', Sd: '530', Cms: '0.18', SPL1W: '97.5' }))
  expect(sent).toMatchObject({ Fs: 40, Mms: 0.085, Xmax: 0.0085, Sd: 0.053, Cms: 0.18 / 1000, SPL_1W: 97.5 })
  expect(sent.Pe).toBe(0)
})

describe('simulated litres', () => {
  const elements = [
    { id: 3, type: 'h_brace', nx: 0, ny: 0, nz: 0 },
    { id: 7, type: 'driver', nx: 0, ny: 0, nz: 0 },
  ]
  /** Of 10 and 20 L, each with these drivers and ports. */
  const divided = (valid: boolean, ...owned: number[][]) => ({
    elements,
    braceVolume: 2,
    chambers: {
      valid,
      chambers: owned.map((ids, i) => ({
        driverIds: ids.filter(id => id === 7),
        portIds: ids.filter(id => id === 8),
        actualVb: 10 * (i + 1),
      })),
    } as ChamberModel,
  })
  // An undivided 60 L box loses its 2 L of braces and gives 58. In a divided one the driver's
  // chamber comes first, except in a bandpass box where that chamber alone has the port: driver
  // and port in the 20 L chamber give 20, 10 for a ported box but 10, 20 for a bandpass.
  test.each<[string, string, number, object, number[]]>([
    ['the box less its braces', 'ported', 60, { braceVolume: 2.5 }, [57.5]],
    ['1 L when the braces fill the box', 'ported', 3, { braceVolume: 3 }, [1]],
    ['1 L for an emptied field', 'ported', 0, {}, [1]],
    ["the driver's chamber, then the other one", 'ported', 60, divided(true, [], [7, 8]), [20, 10]],
    [
      'the closed chamber of a bandpass box, then the vented one',
      'bandpass',
      60,
      divided(true, [8], [7]),
      [20, 10],
    ],
    [
      'the same when the driver counts to the vented one',
      'bandpass',
      60,
      divided(true, [], [7, 8]),
      [10, 20],
    ],
    ['the whole box when the chambers are in doubt', 'bandpass', 60, divided(false, [], [7]), [58]],
    ['the whole box when no chamber owns the driver', 'ported', 60, divided(true, [], []), [58]],
    ['the whole box when there is one chamber', 'ported', 60, divided(true, [7]), [58]],
  ])('%s', (_, type, boxVolume, interior, litres) => {
    const { volume, volumeBeyondDivider } = simulatedVolumes(type, boxVolume, interior)
    // An absent second volume adds nothing to the list, so its length also shows whether the box
    // counted as divided.
    expect([volume, volumeBeyondDivider ?? []].flat()).toEqual(litres)
  })

  test('a port in the other chamber than the driver is noticed', () => {
    // A port in the other chamber counts even when the driver's own has one too.
    const apart = [divided(true, [8], [7]), divided(true, [7, 8], [8])]
    const together = [divided(true, [], [7, 8]), divided(true, [7, 8]), {}]
    expect([...apart, ...together].map(isPortBeyondDivider)).toEqual([true, true, false, false, false])
  })
})

test('a chain that was built goes along whatever the box type', () => {
  const rear: NetworkSegment[] = [{ type: 'chamber', volume: 10 }]
  const fields = form({ boxType: 'sealed', boxVolume: '60' })
  expect(boxRecord(fields, {}, { rear, front: [] }).internal).toEqual({ segments: rear })
  expect(boxRecord(fields, {}, { rear: [], front: rear }).internal).toEqual({ frontSegments: rear })
  // `toEqual` takes a key holding undefined for a missing one, so the key itself is looked for. An
  // empty chain must not send it, since `internal` displaces the volume beyond the divider.
  expect('internal' in boxRecord(fields, {}, { rear: [] })).toBe(false)
})

// Centimetres become millimetres: a slot width of 12.5 is sent as 125. Without a diameter the
// slot's height falls back to 7 cm, or 70 mm, while `diameter` itself stays 0.
test.each([
  ['round', { portDiam: '10', portCount: '12', slotPortW: '' }, { diameter: 10, count: 12 }],
  [
    'slot',
    { portDiam: '7', portCount: '1', slotPortW: '12.5' },
    { diameter: 7, count: 1, shape: 'slot', widthMm: 125, heightMm: 70 },
  ],
  [
    'slot without a height, and a built length',
    { portCount: '1', slotPortW: '20', portLengthMm: '250' },
    { diameter: 0, count: 1, shape: 'slot', widthMm: 200, heightMm: 70, lengthMm: 250 },
  ],
])('%s port', (_, fields, sent) => {
  expect(portRecord(form(fields))).toEqual(sent)
})

test.each([
  ['rectangular', { tiltDeg: 0, taperDeg: 0, noseWidthMm: 0, noseLengthMm: 0 }],
  ['trapezoid', { tiltDeg: 8, taperDeg: 0, noseWidthMm: 0, noseLengthMm: 0 }],
  ['tapered', { tiltDeg: 0, taperDeg: 6, noseWidthMm: 0, noseLengthMm: 0 }],
  ['pentagon', { tiltDeg: 8, taperDeg: 0, noseWidthMm: 100, noseLengthMm: 150 }],
])('a %s box sends the values of its own shape alone', (boxShape, sent) => {
  // The fields are filled in for each shape, so a zero in the record shows that the shape left
  // that value out.
  const values = { wedgeTiltDeg: '8', taperWidthDeg: '6', noseWidthMm: '100', noseLengthMm: '150' }
  expect(shellRecord(form({ boxShape, ...values }))).toMatchObject(sent)
})
