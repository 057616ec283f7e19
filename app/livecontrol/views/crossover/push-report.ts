import type { Status } from '../../components/status'

/**
 * Tells what became of the design's writes where they were made, which is mostly another view. Those that are under way
 * together, such as a project's, share one notice: a second one would hide the first.
 */
export function pushReport(notify: (message: string) => void) {
  /** The groups that each failure has met. */
  const failures = new Map<string, string[]>()
  let underWay = 0

  /** @returns whether the device holds the values; a write that a newer one has overtaken leaves that to it */
  return async function reported(label: string, push: Promise<Status | undefined>): Promise<boolean> {
    underWay += 1
    const status = await push
    underWay -= 1
    if (status?.tone === 'bad') failures.set(status.text, [...(failures.get(status.text) ?? []), label])
    if (!underWay && failures.size) {
      notify(`✗ ${[...failures].map(([text, labels]) => `${labels.join(', ')}: ${text}`).join(' · ')}`)
      failures.clear()
    }
    return status?.tone === 'ok'
  }
}
