// Whether the design server is away, as the last request to it found. Nothing asks on its own: an idle window is silent.

let isAway = false
const watchers: (() => void)[] = []
const owed = new Set<() => unknown>()

export const isServerAway = () => isAway

/** Is told when the server has gone, and when it is back. */
export function watchOutage(watcher: () => void): void {
  watchers.push(watcher)
}

/** For what has just failed: if that was for want of the server, `retry` runs once when it answers again. */
export function retryAfterOutage(retry: () => unknown): void {
  if (isAway) owed.add(retry)
}

export function noteServerAway(isAwayNow: boolean): void {
  if (isAwayNow === isAway) return
  isAway = isAwayNow
  for (const watcher of watchers) watcher()
  const retries = [...owed]
  owed.clear()
  for (const retry of retries) queueMicrotask(retry)
}
