type Given<Options> = { [Name in keyof Options]: Exclude<Options[Name], null> }

/** The options that have a value: the assistant's model sends null for those that it leaves open. */
export const given = <Options extends object>(options: Options | null | undefined) =>
  Object.fromEntries(Object.entries(options ?? {}).filter(([, value]) => value != null)) as Given<Options>
