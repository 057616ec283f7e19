import { wait } from './wait'

/** So long a piece of long work may keep the page waiting, ms. */
const TURN_MS = 12
/** A text stays so long, ms: nobody reads faster, and each one has the page laid out and painted again. */
const TEXT_MS = 100

/**
 * Does long work in turns with the page. `work` yields after every small step, with the text of its progress when
 * that changed; `show` gets the newest text at a pause. Returns false when the work was overtaken meanwhile.
 */
export async function inTurns(
  work: Iterator<string | undefined, void>,
  show: (progress: string) => void,
  isOvertaken: () => boolean,
): Promise<boolean> {
  let progress: string | undefined
  let shown: string | undefined
  let nextText = 0
  for (;;) {
    // Asked for before the work, the timer is due when that ends; asked for after it, it would idle for 4 ms.
    const pause = wait()
    const turnEnds = performance.now() + TURN_MS
    do {
      const step = work.next()
      if (step.done) return true
      progress = step.value ?? progress
    } while (performance.now() < turnEnds)
    if (progress !== undefined && progress !== shown && turnEnds >= nextText) {
      show(progress)
      shown = progress
      nextText = turnEnds + TEXT_MS
    }
    await pause
    if (isOvertaken()) return false
  }
}
