import { publish } from '../page'
import { t } from '../page-helpers'
import { ask } from '../server/design-server'

declare const __PACKAGE_VERSION__: string

/** The version this window was built from. */
const APP_VERSION = __PACKAGE_VERSION__

t('brandVersion', `V${APP_VERSION}`)

/** The running package's version; the label keeps the build's when the server doesn't answer. */
export async function askVersion(): Promise<void> {
  try {
    const { version } = await ask<{ version?: string }>('/app-version', { cache: 'no-store' })
    if (version) t('brandVersion', `V${version}`)
  } catch {
    // The build's version stands.
  }
}

const published = publish({ APP_VERSION })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
