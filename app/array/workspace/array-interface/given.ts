type Given<Options> = { [Name in keyof Options]?: NonNullable<Options[Name]> }

/** The options that a caller gave. An assistant sends null for those that it leaves open. */
export const given = <Options extends object>(options: Options): Given<Options> =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value != null)) as Given<Options>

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
      const number = typeof value === 'string' && value.trim() ? Number(value) : value
      if (!Number.isFinite(number)) throw new Error(`Nilai "${value}" untuk ${name} bukan angka.`)
      return [name, number]
    })
  return Object.fromEntries(numbers)
}
