import * as v from 'valibot'
import { AI_TOOLS, type ArgumentsOf, type ToolName } from '../../../contract/assistant/tools'
import { isRecord } from '../../../core/is-record'

/** Throws a text that names the first argument of a wrong kind. What is no record counts as no arguments. */
export function checkedArguments<Name extends ToolName>(name: Name, sent: unknown): ArgumentsOf<Name> {
  const { issues, output } = v.safeParse(AI_TOOLS[name].parameters, isRecord(sent) ? sent : {}, {
    abortEarly: true,
  })
  if (!issues) return output as ArgumentsOf<Name>
  const [issue] = issues
  if (issue.type === 'check') throw new Error(issue.message)
  throw new Error(`Argumen "${v.getDotPath(issue)}" harus berupa ${issue.message}, bukan ${issue.received}.`)
}
