/*
 * Checks that measured polar tables reach the right model and axis, and that wrong input changes
 * nothing. Each test begins with the example project under fake timers, and `measured` reads from
 * the catalogue whether a model has a table, horizontal first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { MODELS, presetCatalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { polarFromPoints } from '../../model/loudspeakers/measured-polar'
import { takeSimulated } from '../played-cabinet'
import { showModelsOf } from '../project-models'
import { exampleProject, P, replaceProject } from '../project-store'
import { importArrayPolar, measure } from './import-polar'

const table = polarFromPoints([{ angleDeg: 30, freqHz: 1000, splDb: -3 }])!
const box = presetCatalogue().get('pt12')!
const measured = (key: string) => [MODELS.get(key)?.polarH, MODELS.get(key)?.polarV].map(Boolean)

beforeEach(() => {
  vi.useFakeTimers()
  replaceProject(exampleProject())
})

test("a table of the project's cabinet holds only for the design that it was measured on", () => {
  const simulate = (sourceSig?: string) => {
    takeSimulated({ ...box, sourceSig })
    showModelsOf(P)
  }
  simulate('first')
  measure('quorsel', 'H', table)
  // The table was measured under 'first'. A cabinet without a signature doesn't get it either.
  for (const [signature, isMeasured] of [
    ['first', true],
    ['second', false],
    [undefined, false],
  ] as const) {
    simulate(signature)
    expect(measured('quorsel')).toEqual([isMeasured, false])
  }
  // Measuring one axis mustn't bring along the other axis's table from the design 'first'.
  simulate('second')
  measure('quorsel', 'V', table)
  expect(measured('quorsel')).toEqual([false, true])
})

test('tables are stored under their model, whatever its key', () => {
  // `JSON.parse` makes `__proto__` a key of the object's own, where an object literal would set
  // its prototype.
  P.models = JSON.parse('{ "__proto__": {} }')
  showModelsOf(P)
  measure('__proto__', 'V', table)
  expect(Object.keys(P.polarOverrides!)).toEqual(['__proto__'])
  expect([measured('__proto__'), measured('pt12')]).toEqual([
    [false, true],
    [false, false],
  ])
})

test.each<[object, string]>([
  [{ axis: 'up', data: [{ angleDeg: 0, splDb: 0 }] }, 'axis harus "horizontal" atau "vertical".'],
  [
    { axis: 'H', data: [] },
    'import_array_polar butuh `data` (array {angleDeg,splDb} atau {angleDeg,freqHz,splDb}, angle 0 = on-axis, ' +
      'splDb relatif ke on-axis) atau `csv` (string CSV "angle,63,125,...").',
  ],
  [{ axis: 'H', csv: 'angle,63' }, 'CSV kosong atau cuma header'],
])('%j is refused', (options, message) => {
  const wanted = { speakerName: 'Sub kiri', axis: 'H', ...options }
  expect(() => importArrayPolar(wanted)).toThrow(new Error(message))
  expect([measured('sub18'), P.polarOverrides]).toEqual([[false, false], undefined])
  // The options are still wrong, but the model is looked up before them, so its message comes
  // first.
  P.spk[2].model = 'gone'
  expect(() => importArrayPolar(wanted)).toThrow('Model speaker "gone" tidak ditemukan di katalog.')
})
