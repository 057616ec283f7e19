/*
 * Pins what the rest of the program may expect of the preset catalogue: which models count as
 * subwoofers, in which order keys come, and that changing one catalogue leaves the next one
 * untouched.
 */
import { expect, test } from 'vitest'
import { presetCatalogue } from './loudspeaker-catalogue'
import { isSubRange } from './loudspeaker-model'

test('four presets are subwoofers; a bass cabinet up to 250 Hz is not', () => {
  const subs = [...presetCatalogue()].filter(([, model]) => isSubRange(model)).map(([key]) => key)
  expect(subs).toEqual(['nexoSTM_S118', 'nexoSTM_S118E', 'sub18', 'kx18'])
})

test('any text is an ordinary key, and a replaced model keeps its place', () => {
  const models = presetCatalogue()
  const pt12 = models.get('pt12')!
  expect(['constructor', '__proto__', 'toString'].filter(key => models.has(key))).toEqual([])
  // On a plain object, assigning "__proto__" would set the prototype instead of adding an entry.
  models.set('__proto__', { ...pt12, name: 'odd' }).set('la10', { ...pt12, name: 'new' })
  expect(models.get('__proto__')?.name).toBe('odd')
  expect([...models.keys()][0]).toBe('la10')
  expect(presetCatalogue().get('la10')?.name).not.toBe('new')
})
