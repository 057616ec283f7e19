/** The lines of a text that is still arriving. A block of it may end anywhere, also inside a character. */
export async function* linesOf(body: ReadableStream<Uint8Array<ArrayBuffer>> | null): AsyncGenerator<string> {
  if (!body) return
  const reader = body.pipeThrough(new TextDecoderStream()).getReader()
  let unfinished = ''
  try {
    for (let block = await reader.read(); !block.done; block = await reader.read()) {
      const lines = (unfinished + block.value).split('\n')
      unfinished = lines.pop() ?? ''
      yield* lines
    }
    yield unfinished
  } finally {
    // Whoever reads no further ends the connection.
    await reader.cancel().catch(() => {})
  }
}
