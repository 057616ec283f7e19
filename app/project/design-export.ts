/*
 * Builds a JSON summary of the design and downloads it. The export first waits for the
 * single-driver simulation, then reads the form through the page's optional getters; a missing
 * getter gives undefined, which leaves its key out of the text. In multi-way mode with groups it
 * adds these and their last result, whatever its status.
 */
import { isMultiWayActive } from '../design/form-values'
import { isSimulated, simData, simulateSingleChanges, simulationFailure } from '../design/simulation'
import { isEnglish } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { dl, toast } from '../shell/page-helpers'

const noProject = () =>
  isEnglish()
    ? ' · A summary, no project: Load Project can’t open it.'
    : ' · Hanya ringkasan, bukan project: Load Project tidak bisa membukanya.'

/** A one-way summary: the simulation's request as it would be sent now, and what it is answered. */
async function exportJSON(): Promise<void> {
  await simulateSingleChanges()
  // Without a result the file is still written, with `metrics` as {} and `panelResonances` as [].
  const result = isSimulated() ? simData : null
  const groups = page.driverGroups ?? []
  const summary = {
    meta: { name: 'Quorsel Studio Design', created: new Date().toISOString(), version: '2.0' },
    driver: page.getDriver?.(),
    box: page.getBox?.(),
    port: page.getPort?.(),
    options: page.getOpts?.(),
    metrics: result?.metrics ?? {},
    panelResonances: result?.panelResonances ?? [],
    ...(isMultiWayActive() &&
      groups.length > 0 && {
        multiWaySystem: {
          enabled: true,
          groups,
          simulationResults: page.multiwayData ?? null,
          resultStatus: page.__mwResultStatus ?? 'none',
        },
      }),
  }
  dl(new Blob([JSON.stringify(summary, null, 2)], { type: 'application/json' }), 'quorsel_design.json')
  // This failure is the single-driver simulation's, so multi-way mode doesn't report it.
  const failure = !isMultiWayActive() && simulationFailure()
  toast(
    (failure
      ? `⚠ JSON ${isEnglish() ? 'exported without results' : 'diekspor tanpa hasil simulasi'}: ${failure}`
      : '✓ JSON exported') + noProject(),
  )
}

const published = publish({ exportJSON })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
