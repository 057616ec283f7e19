/*
 * Runs the key store on real files in a temporary folder, and its settings routes through injected
 * requests. Each test gets an empty folder of its own, so no key or secret carries over. A new
 * store on the same folder stands in for a restart, and failures are made by spoiling the files by
 * hand.
 */
import { mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { AiKey } from './ai-key'
import { openDoor } from './door'
import { settingsRoutes } from './settings-routes'

let folder: string
/**
 * A function, because `folder` has no value until `beforeEach` has run.
 */
const folders = () => ({ data: join(folder, 'data'), secrets: join(folder, 'secrets') })
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorsel-key-'))
})
afterEach(() => rm(folder, { recursive: true }))

test('keeps the key encrypted, for its owner only, across restarts', async () => {
  await new AiKey(folders()).store('sk-very-secret')
  expect(await new AiKey(folders()).read()).toBe('sk-very-secret')

  const file = join(folder, 'data/settings.json')
  expect(await readFile(file, 'utf8')).not.toContain('very-secret')
  // Windows has no file modes.
  if (process.platform !== 'win32') {
    // The mask keeps the bits of group and others: 0o600 gives 0, while 0o644 would give 0o044.
    for (const path of [file, join(folder, 'secrets/secret')]) expect((await stat(path)).mode & 0o077).toBe(0)
  }

  await new AiKey(folders()).forget()
  expect(await new AiKey(folders()).read()).toBeUndefined()
})

test('two first keys at once: the later one stays readable', async () => {
  const key = new AiKey(folders())
  // Neither call finds a secret yet. If they overlapped, each would make one, and the stored text
  // might belong to the secret that was overwritten.
  await Promise.all([key.store('sk-first-key'), key.store('sk-second-key')])
  expect(await key.read()).toBe('sk-second-key')
})

test('a file with rubbish, or of another machine, counts as no key', async () => {
  const key = new AiKey(folders())
  await key.store('sk-very-secret')
  // Leaves the encrypted file whole but without the secret that opens it.
  await rm(join(folder, 'secrets'), { recursive: true })
  expect(await key.read()).toBeUndefined()
  await writeFile(join(folder, 'data/settings.json'), '{"aiKey":7')
  expect(await key.read()).toBeUndefined()
})

test('a key that can neither be stored nor deleted is answered with the folder and the reason', async () => {
  // `mkdir` fails on this path for both requests, since deleting a key also writes a file.
  await writeFile(join(folder, 'data'), 'a file where the folder should be')
  const app = await openDoor()
  settingsRoutes(app, new AiKey(folders()), { aiKeyConsole: '' })
  for (const request of [
    { method: 'POST', payload: { apiKey: 'sk-very-secret' } },
    { method: 'DELETE' },
  ] as const) {
    const reply = await app.inject({ ...request, url: '/api/settings/api-key' })
    expect(reply.json(), request.method).toEqual({
      success: false,
      error: expect.stringMatching(/quorsel-key-\w+[\\/]data .*E(EXIST|NOTDIR): /),
    })
  }
})
