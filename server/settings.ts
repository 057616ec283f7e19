import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const project = fileURLToPath(new URL('..', import.meta.url))

export interface TcpAddress {
  host: string
  port: number
}

export interface AiProvider {
  /** Requests go to this address and "/chat/completions". */
  url: string
  model: string
  /** A provider that says nothing for so long has failed. */
  silenceMs: number
  /** It reasons unless told otherwise, and then demands its reasoning back with every tool call. */
  reasons: boolean
}

const DEEPSEEK = 'https://api.deepseek.com'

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
  aiProvider: AiProvider
  /** Where the DSP controller listens. */
  vizDevice?: TcpAddress
  /** The secret of the controller's FACTORY role, exactly as given. Never logged. */
  vizSecret?: string
}

export function settingsFrom(environment: NodeJS.ProcessEnv): Settings {
  const port = Number(environment.PORT || 8420)
  if (!Number.isInteger(port) || port < 0 || port > 65535) {
    throw new Error(`PORT should be a port number, not "${environment.PORT}".`)
  }
  for (const name of ['QUORSEL_RELEASES', 'QUORSEL_AI_URL', 'QUORSEL_AI_KEY_CONSOLE']) {
    const address = environment[name]
    if (address && !/^https?:\/\/[^/]/.test(address)) {
      throw new Error(`${name} should be a web address, not "${address}".`)
    }
  }
  const aiUrl = environment.QUORSEL_AI_URL || DEEPSEEK
  return {
    port,
    window: resolve(environment.QUORSEL_WINDOW || join(project, 'dist/window')),
    data: environment.QUORSEL_DATA ?? join(project, 'data'),
    secrets: environment.QUORSEL_SECRETS ?? join(homedir(), '.config/quorsel-studio'),
    releaseService: environment.QUORSEL_RELEASES || undefined,
    aiKeyConsole: environment.QUORSEL_AI_KEY_CONSOLE || 'https://platform.deepseek.com/api_keys',
    aiProvider: {
      url: aiUrl,
      model: environment.QUORSEL_AI_MODEL || 'deepseek-flash',
      silenceMs: 120_000,
      reasons: aiUrl.startsWith(DEEPSEEK),
    },
    vizDevice: deviceAddress(environment.QUORSEL_VIZ_DEVICE),
    vizSecret: environment.QUORSEL_VIZ_SECRET || undefined,
  }
}

/** Of this command's environment. A wrong one ends the command with one line that names it. */
export function commandSettings(): Settings {
  try {
    return settingsFrom(process.env)
  } catch (error) {
    console.error((error as Error).message)
    process.exit(1)
  }
}

/** "10.0.0.7:5000", "rack.local:5000" or "[fe80::1]:5000" */
function deviceAddress(text: string | undefined): TcpAddress | undefined {
  if (!text) return undefined
  const [, bracketed, plain, digits] = /^(?:\[(.+)\]|([^\s:/]+)):(\d+)$/.exec(text) ?? []
  const port = Number(digits)
  // Without the text itself: it may be the secret, set under the wrong name.
  if (!(port >= 1 && port <= 65535)) {
    throw new Error('QUORSEL_VIZ_DEVICE should be host:port, such as 127.0.0.1:8440.')
  }
  return { host: bracketed ?? plain, port }
}
