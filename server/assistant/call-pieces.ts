import { randomUUID } from 'node:crypto'
import type { ToolCall } from '../../contract/assistant/chat'

/** The part of a call that one event of the provider's stream brings. */
export interface CallPiece {
  index: number
  id?: string
  function?: { name?: string; arguments?: string }
}

/** The calls of one reply in their order. Their pieces arrive interleaved, each with the index of its call. */
export function joinedCalls(pieces: readonly CallPiece[]): ToolCall[] {
  const indices = [...new Set(pieces.map(({ index }) => index))].sort((a, b) => a - b)
  return indices.map(index => {
    const own = pieces.filter(piece => piece.index === index)
    return {
      id: own.find(({ id }) => id)?.id ?? `call_${randomUUID()}`,
      type: 'function',
      function: {
        name: own.map(piece => piece.function?.name ?? '').join(''),
        arguments: own.map(piece => piece.function?.arguments ?? '').join(''),
      },
    }
  })
}

/** No beginning of a record is JSON by itself. */
export function hasWholeArguments(call: ToolCall): boolean {
  try {
    JSON.parse(call.function.arguments ?? '')
    return true
  } catch {
    return false
  }
}
