import { storedNumber } from '../../../../core/numbers'

/**
 * Those options that must be numbers. An assistant may write them as text; one that is no number at all would silence
 * the whole prediction, so it throws a text for the user.
 */
export function givenNumbers<Name extends string>(
  options: { [name in Name]?: number | null },
  ...names: Name[]
): { [name in Name]?: number } {
  const numbers = names
    .map(name => [name, options[name] as unknown])
    .filter(([, value]) => value != null)
    .map(([name, value]) => {
      const number = storedNumber(value, Number.NaN)
      if (Number.isNaN(number)) throw new Error(`Nilai "${value}" untuk ${name} bukan angka.`)
      return [name, number]
    })
  return Object.fromEntries(numbers)
}
