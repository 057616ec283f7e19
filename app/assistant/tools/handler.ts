import type { ArgumentsOf, ToolName } from '../../../contract/assistant/tools'

/** A handler for each of these tools. It answers with a text for the model, and throws one when it fails. */
export type Handlers<Names extends ToolName> = {
  [Name in Names]: (args: ArgumentsOf<Name>) => string | Promise<string>
}
