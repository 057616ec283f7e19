import { NO_ANSWER } from '../frame/outage-texts'
import { inLanguage } from '../i18n/tr'
import { noteFailedLoad } from './design-server'
import { isServerAway } from './outage'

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
