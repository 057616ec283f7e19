/** What may be null or undefined becomes optional; the rest is always there. */
type Given<Options> = { [Name in keyof Options]?: NonNullable<Options[Name]> } & {
  [Name in keyof Options as Options[Name] extends NonNullable<unknown> ? Name : never]: Options[Name]
}

/** The options that have a value: the assistant's model sends null for those that it leaves open. */
export const given = <Options extends object>(options: Options | null | undefined) =>
  Object.fromEntries(Object.entries(options ?? {}).filter(([, value]) => value != null)) as Given<Options>
