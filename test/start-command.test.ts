import { spawnSync } from 'node:child_process'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from 'vitest'

test.each([
  // It would install and build under the running workstation.
  { command: 'start', before: 0 },
  // The window's server would be another program.
  { command: 'dev', before: 1 },
])('$command ends at a port that is taken', async ({ command, before }) => {
  const running = createServer()
  await new Promise<void>(ready => running.listen(0, '127.0.0.1', ready))
  const { port } = running.address() as AddressInfo
  const { status, output } = spawnSync(process.execPath, ['scripts/run.mjs', command], {
    env: { ...process.env, PORT: String(port - before) },
    encoding: 'utf8',
  })
  running.close()
  expect(status).toBe(1)
  expect(output.join('')).toMatch(/^Port \d+ is in use: the workstation may be running already.*\n$/)
})
