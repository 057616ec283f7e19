import { homedir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const project = fileURLToPath(new URL('..', import.meta.url))

/** What the workstation's owner may set, all from the environment. */
export interface Settings {
  port: number
  /** Folder of the built window. */
  window: string
  /** Folder of the server's own file, settings.json. Never served. */
  data: string
  /** Folder of the secret that encrypts the AI provider's key. Apart from `data`, so that a copy of one is of no use. */
  secrets: string
  /** Address of the release-information service's latest release, for the update check. */
  releaseService?: string
  /** Page on which the AI provider hands out keys. */
  aiKeyConsole: string
}

export function settingsFrom(environment: NodeJS.ProcessEnv): Settings {
  const port = Number(environment.PORT || 8420)
  if (!Number.isInteger(port) || port < 0 || port > 65535) {
    throw new Error(`PORT should be a port number, not "${environment.PORT}".`)
  }
  for (const name of ['QUORSEL_RELEASES', 'QUORSEL_AI_KEY_CONSOLE']) {
    const address = environment[name]
    if (address && !/^https?:\/\/[^/]/.test(address)) {
      throw new Error(`${name} should be a web address, not "${address}".`)
    }
  }
  return {
    port,
    window: environment.QUORSEL_WINDOW ?? join(project, 'dist/window'),
    data: environment.QUORSEL_DATA ?? join(project, 'data'),
    secrets: environment.QUORSEL_SECRETS ?? join(homedir(), '.config/quorsel-studio'),
    releaseService: environment.QUORSEL_RELEASES || undefined,
    aiKeyConsole: environment.QUORSEL_AI_KEY_CONSOLE || 'https://platform.deepseek.com/api_keys',
  }
}
