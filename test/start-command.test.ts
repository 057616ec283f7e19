import { spawnSync } from 'node:child_process'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from 'vitest'

test('a second start installs and builds nothing under the running workstation', async () => {
  const running = createServer()
  await new Promise<void>(ready => running.listen(0, '127.0.0.1', ready))
  const { port } = running.address() as AddressInfo
  const { status, output } = spawnSync(process.execPath, ['scripts/run.mjs', 'start'], {
    env: { ...process.env, PORT: String(port) },
    encoding: 'utf8',
  })
  running.close()
  expect(status).toBe(1)
  expect(output.join('')).toMatch(/^Port \d+ is in use: the workstation may be running already.*\n$/)
})
