import type { Status } from '../../components/status'

/**
 * Tells what became of the design's writes where they were made, which is mostly another view. Those that are under way
 * together, such as a project's, share one notice: a second one would hide the first.
 */
export function pushReport(notify: (message: string) => void) {
  /** What there is to tell, with the groups that it has met. */
  const news = new Map<string, string[]>()
  let underWay = 0
  let sign = '⚠'

  /**
   * @returns whether the device holds the values and there is nothing to tell, which a confirmation would hide; a write
   * that a newer one has overtaken leaves that to it
   */
  return async function reported(label: string, push: Promise<Status | undefined>): Promise<boolean> {
    underWay += 1
    const status = await push
    underWay -= 1
    if (status && status.tone !== 'ok') news.set(status.text, [...(news.get(status.text) ?? []), label])
    if (status?.tone === 'bad') sign = '✗'
    if (!underWay && news.size) {
      notify(`${sign} ${[...news].map(([text, labels]) => `${labels.join(', ')}: ${text}`).join(' · ')}`)
      news.clear()
      sign = '⚠'
    }
    return status?.tone === 'ok'
  }
}
