type Given<Options> = { [Name in keyof Options]?: NonNullable<Options[Name]> }

/** The options that a caller gave. An assistant sends null for those that it leaves open. */
export const given = <Options extends object>(options: Options): Given<Options> =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value != null)) as Given<Options>
