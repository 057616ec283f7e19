import { NO_ANSWER } from '../frame/outage-texts'
import { inLanguage } from '../i18n/tr'
import { checkServer, noteFailedLoad } from './design-server'
import { isServerAway, retryAfterOutage } from './outage'

/** An update replaces the files of the former build, which an open window goes on asking for. */
const UPDATED = {
  id: 'Workstation ini lebih baru daripada jendela ini: simpan, muat ulang halaman, lalu buka filenya.',
  en: 'The workstation is newer than this window: save, reload the page, then open the file.',
}

/** Why code didn't come, once `noteFailedLoad` has asked for the server. */
export const whyCodeIsMissing = () => inLanguage(isServerAway() ? NO_ANSWER : UPDATED)

/** Waits for an `import()` or the like. One that fails throws the reason, and after an outage `retry` runs. */
export async function fetchedCode<Module>(loading: Promise<Module>, retry?: () => unknown): Promise<Module> {
  try {
    return await loading
  } catch (cause) {
    await noteFailedLoad(retry)
    throw new Error(whyCodeIsMissing(), { cause })
  }
}

/**
 * For an `import()` long after start-up. Many browsers remember for good that one has failed, so before the first the
 * server is asked whether it is there.
 */
export function codeForLater<Module>(load: () => Promise<Module>) {
  let code: Module | undefined
  return async (retry?: () => unknown): Promise<Module> => {
    if (code) return code
    await checkServer()
    if (isServerAway()) {
      if (retry) retryAfterOutage(retry)
      throw new Error(inLanguage(NO_ANSWER))
    }
    code = await fetchedCode(load(), retry)
    return code
  }
}
