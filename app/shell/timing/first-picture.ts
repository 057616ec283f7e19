// The window opens on the venue and its map. Dear work for the views behind it waits, so as not to hold that up.

/** A window in a background tab gets no frames, and a very large venue takes its time, ms. */
const PATIENCE_MS = 3000

const waiting = new Set<() => void>()
let isOver = false

/** Does the work now or, while the first picture is on its way, once after it, however often it was asked for. */
export function afterFirstPicture(work: () => void): void {
  if (isOver) work()
  else waiting.add(work)
}

/** Called when the venue shows its first map, and when the user turns to another view. */
export function stopWaitingForFirstPicture(): void {
  isOver = true
  // Each in a task of its own: the page answers the user in between.
  for (const work of waiting) setTimeout(work)
  waiting.clear()
}

setTimeout(stopWaitingForFirstPicture, PATIENCE_MS)
