import * as v from 'valibot'
import { inLanguage, type Wording } from './language'

/** A failure whose text is meant for the user. Anything else thrown in a route is our own fault and stays in the log. */
export class Refusal extends Error {
  readonly status: number

  /**
   * @param text in both languages; a string is in the user's already, or for programs alone
   * @param status HTTP status. 200 is for a request in good order whose design can't be computed.
   */
  constructor(text: Wording | string, status = 400) {
    super(typeof text === 'string' ? text : inLanguage(text))
    this.status = status
  }
}

/** Checks a record from outside; the refusal names the value that is wrong. */
export function checked<Schema extends v.GenericSchema>(
  schema: Schema,
  record: unknown,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, record, { abortPipeEarly: true })
  if (result.success) return result.output
  const issue = result.issues[0]
  const path = v.getDotPath(issue)
  const text = path && issue.received === 'undefined' ? 'is missing' : issue.message
  throw new Refusal(path ? `${path}: ${text}` : text)
}
