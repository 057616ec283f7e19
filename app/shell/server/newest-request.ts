/**
 * Of several requests for the same thing only the newest counts. The returned function runs one; it resolves to
 * undefined when a newer one has been made meanwhile, also when the overtaken one failed. Its signal aborts then.
 *
 *     const newest = newestRequest()
 *     const reply = await newest(signal => post('/simulate', design, signal))
 *     if (!reply) return
 */
export function newestRequest() {
  let current: AbortController | undefined
  return async <T>(ask: (signal: AbortSignal) => Promise<T>): Promise<T | undefined> => {
    current?.abort()
    const mine = new AbortController()
    current = mine
    try {
      const reply = await ask(mine.signal)
      return current === mine ? reply : undefined
    } catch (error) {
      if (current === mine) throw error
      return undefined
    }
  }
}
