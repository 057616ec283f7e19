/** So long a piece of long work may keep the page waiting, ms. */
const TURN_MS = 12

const pageHadItsTurn = () => new Promise(resolve => setTimeout(resolve))

/**
 * Does long work in turns with the page. `work` yields after every small step, with the text of its progress when
 * that changed; `show` gets the newest text at every pause. Returns false when the work was overtaken meanwhile.
 */
export async function inTurns(
  work: Iterator<string | undefined, void>,
  show: (progress: string) => void,
  isOvertaken: () => boolean,
): Promise<boolean> {
  for (;;) {
    const turnEnds = performance.now() + TURN_MS
    let progress: string | undefined
    do {
      const step = work.next()
      if (step.done) return true
      progress = step.value ?? progress
    } while (performance.now() < turnEnds)
    if (progress !== undefined) show(progress)
    await pageHadItsTurn()
    if (isOvertaken()) return false
  }
}
