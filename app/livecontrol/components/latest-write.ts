/**
 * Coalesces the writes of a drag: each key has one under way at most, and of those asked for meanwhile only the
 * latest follows it. `onSettled` is called when a key has nothing left to write.
 */
export function latestWrites<Key>(onSettled?: () => void) {
  /** A key stands here for as long as one of its writes is under way. */
  const pending = new Map<Key, (() => Promise<unknown>) | undefined>()

  return async function queueDragWrite(key: Key, write: () => Promise<unknown>): Promise<void> {
    const isUnderWay = pending.has(key)
    pending.set(key, write)
    if (isUnderWay) return
    for (let next = pending.get(key); next; next = pending.get(key)) {
      pending.set(key, undefined)
      await next().catch(error => console.error('[Live Control] write failed:', error))
    }
    pending.delete(key)
    onSettled?.()
  }
}
