import type { ArgumentsOf, ToolName } from '../../../contract/assistant/tools'

/** A handler for each of these tools. It answers with a text for the model, and throws one when it fails. */
export type Handlers<Names extends ToolName> = {
  [Name in Names]: (args: ArgumentsOf<Name>) => string | Promise<string>
}

type Given<Args> = { [Name in keyof Args]: Exclude<Args[Name], null> }

/** The arguments that have a value: a model sends null for those that it leaves open. */
export const given = <Args extends object>(args: Args | null | undefined) =>
  Object.fromEntries(Object.entries(args ?? {}).filter(([, value]) => value != null)) as Given<Args>
