import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserServer, chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { fakeMicrophone } from './measurement/fake-microphone'

declare module 'vitest' {
  export interface ProvidedContext {
    address: string
    browser: string
  }
}

/** The real design server with the built window, and with folders of its own. */
export async function startDesignServer(settings: NodeJS.ProcessEnv = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorsel-test-'))
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    env: {
      ...process.env,
      PORT: '0',
      QUORSEL_DATA: join(folder, 'data'),
      QUORSEL_SECRETS: join(folder, 'secrets'),
      // No test may reach a controller that is set on this machine.
      QUORSEL_VIZ_DEVICE: '',
      // Nor the real AI provider.
      QUORSEL_AI_URL: 'http://127.0.0.1:1',
      ...settings,
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const stop = async () => {
    server.kill()
    await rm(folder, { recursive: true, force: true })
  }
  return { address: await addressOf(server), folder, stop }
}

/** All test files share one server and one browser. */
export default async function setup(project: TestProject) {
  const { address, browserAddress, stop } = await startWorkstation()
  project.provide('address', address)
  project.provide('browser', browserAddress)
  return stop
}

/** Starts the design server and a browser. */
export async function startWorkstation(settings?: NodeJS.ProcessEnv) {
  const server = await startDesignServer(settings)
  const browser = await launchBrowser(server.folder).catch(async error => {
    await server.stop()
    throw error
  })
  const stop = async () => {
    await browser.close()
    await server.stop()
  }
  return { address: server.address, browserAddress: browser.wsEndpoint(), stop }
}

async function launchBrowser(folder: string): Promise<BrowserServer> {
  return chromium.launchServer({
    // Without either, the one that playwright-core has installed.
    executablePath: process.env.CHROMIUM ?? ['/usr/bin/chromium'].find(existsSync),
    args: [
      // WebGL in software, and nothing else: a page composed that way too costs twice the time.
      '--disable-gpu',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--disable-background-networking',
      '--disable-quic',
      ...(await fakeMicrophone(join(folder, 'microphone.wav'))),
    ],
  })
}

function addressOf(server: ChildProcess): Promise<string> {
  return new Promise((resolve, reject) => {
    server.stdout?.on('data', chunk => {
      const address = /^Quorsel Studio: (\S+)/m.exec(String(chunk))?.[1]
      if (address) resolve(address)
    })
    server.on('exit', code => reject(new Error(`The design server ended with code ${code}.`)))
  })
}
