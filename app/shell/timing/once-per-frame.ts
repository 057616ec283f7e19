/** Runs `work` in the next frame, once, however often it is asked for until then. */
export function oncePerFrame(work: () => void): () => void {
  let isQueued = false
  return () => {
    if (isQueued) return
    isQueued = true
    requestAnimationFrame(() => {
      isQueued = false
      work()
    })
  }
}
