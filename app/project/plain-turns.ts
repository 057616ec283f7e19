import * as v from 'valibot'

const PlainTurn = v.object({
  role: v.picklist(['user', 'assistant']),
  content: v.pipe(v.string(), v.regex(/\S/)),
})
export type PlainTurn = v.InferOutput<typeof PlainTurn>

/**
 * What user and assistant said. State snapshots, tool calls and their results stay out: they speak of a design that has
 * changed by the time the conversation is opened again.
 */
export function plainTurns(history: readonly unknown[]): PlainTurn[] {
  return history.flatMap(entry => {
    const turn = v.safeParse(PlainTurn, entry)
    return turn.success ? turn.output : []
  })
}
