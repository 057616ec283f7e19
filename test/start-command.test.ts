/*
 * Runs the start script and the installer as child processes and judges them by exit code, output
 * and the files they leave. Conditions are forged from outside: an `--import` data URL changes
 * Node before the script loads, and a pretend npm stands first in the PATH. The installation test
 * is one sequence in a single temporary folder, where each run begins with what the former one
 * left, so its steps can't be reordered.
 */
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, join, resolve } from 'node:path'
import { expect, test } from 'vitest'
import { settingsFrom } from '../server/settings'

test.each([
  // It would install and build under the running workstation.
  { command: 'start', before: 0, platform: 'linux', other: 'PORT=8430 npm start' },
  // The window's server would be another program.
  { command: 'dev', before: 1, platform: 'win32', other: 'cmd /c "set PORT=8430&& npm run dev"' },
])('$command ends at a port that is taken, in $platform', async ({ command, before, platform, other }) => {
  const running = createServer()
  await new Promise<void>(ready => running.listen(0, '127.0.0.1', ready))
  const { port } = running.address() as AddressInfo
  // Lets both hints be tested on any machine, as the script sees this platform instead of the real
  // one.
  const asOn = `data:text/javascript,Object.defineProperty(process, 'platform', { value: '${platform}' })`
  // `spawnSync` blocks this process's event loop, but the system keeps the port taken while the
  // server is open. For `dev`, PORT is one below the taken port: with 5001 taken it is told 5000
  // and must still refuse.
  const { status, output } = spawnSync(process.execPath, ['--import', asOn, 'scripts/run.mjs', command], {
    env: { ...process.env, PORT: String(port - before) },
    encoding: 'utf8',
  })
  running.close()
  expect(status).toBe(1)
  // `output` is [null, stdout, stderr], and `join` turns the null into nothing. The pattern allows
  // exactly two lines, so no other output may slip in.
  expect(output.join('')).toMatch(/^Port \d+ is in use: the workstation may be running already.*\n.*\n$/)
  expect(output.join('')).toContain(`settings of its own: ${other}\n`)
})

test('without a setting the workstation is at port 8420, where every stored venue is', () => {
  expect(settingsFrom({}).port).toBe(8420)
  // No port is free in this process, so it ends at the one that it would use, whatever this machine's 8420 does.
  const noneFree = `data:text/javascript,import { Server } from 'node:net';
    Server.prototype.listen = function () { this.emit('error', { code: 'EADDRINUSE' }) }`
  for (const command of ['start', 'dev']) {
    const line = ['--import', noneFree, 'scripts/run.mjs', command]
    const { stderr } = spawnSync(process.execPath, line, {
      env: { ...process.env, PORT: '' },
      encoding: 'utf8',
    })
    expect(stderr, command).toMatch(/^Port 8420 is in use/)
  }
})

test('an installation that was broken off or lacks a package leaves what is installed, and the next one completes', async context => {
  context.skip(process.platform === 'win32', 'Its npm is a shell script, and a signal breaks it off.')
  const folder = mkdtempSync(join(tmpdir(), 'quorsel-install-'))
  const inFolder = (path: string) => join(folder, path)
  mkdirSync(inFolder('bin'))
  mkdirSync(inFolder('node_modules'))
  writeFileSync(inFolder('node_modules/former'), '')
  writeFileSync(inFolder('package.json'), '{}')
  // One package is for this platform and one is for another. The later runs must succeed without
  // the second.
  const packages = { 'node_modules/new': { os: [process.platform] }, 'node_modules/other': { os: ['other'] } }
  writeFileSync(inFolder('package-lock.json'), JSON.stringify({ packages }))
  const pretendNpm = (script: string) =>
    writeFileSync(inFolder('bin/npm'), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  // The module is imported by its absolute path because the working directory is the temporary
  // folder, where it has to install.
  const install = () =>
    spawn(
      process.execPath,
      ['-e', `import('${resolve('scripts/installation.mjs')}').then(m => m.install())`],
      {
        cwd: folder,
        env: { ...process.env, PATH: `${inFolder('bin')}${delimiter}${process.env.PATH}` },
      },
    )

  pretendNpm('rm node_modules/former; echo half; sleep 60')
  const brokenOff = install()
  // The signal must come after the pretend npm has deleted `former`, or there would be nothing to
  // restore.
  await new Promise<void>(atWork =>
    brokenOff.stdout.on('data', text => String(text).includes('half') && atWork()),
  )
  brokenOff.kill('SIGINT')
  // An exit code of 1 shows that the process handled the signal itself; one killed by it would
  // give null.
  expect((await once(brokenOff, 'exit'))[0]).toBe(1)
  // `former` is back although npm had removed it, and no `.complete` is there.
  expect([readdirSync(inFolder('node_modules')), readdirSync(inFolder('dist'))]).toEqual([['former'], []])

  // npm ends well without an optional package that it couldn't fetch.
  pretendNpm('rm node_modules/former')
  // npm itself ended with 0 here, so the failure comes from comparing the folder with the lock
  // file.
  expect((await once(install(), 'exit'))[0]).toBe(1)
  expect(readdirSync(inFolder('node_modules'))).toEqual(['former'])

  pretendNpm('touch node_modules/new')
  expect((await once(install(), 'exit'))[0]).toBe(0)
  expect(readdirSync(inFolder('node_modules'))).toEqual(['.complete', 'former', 'new'])

  // As copied from another kind of machine.
  rmSync(inFolder('node_modules/new'))
  // `.complete` is still there from the run before, yet the missing package has to be noticed and
  // npm run again.
  expect((await once(install(), 'exit'))[0]).toBe(0)
  expect(readdirSync(inFolder('node_modules'))).toEqual(['.complete', 'former', 'new'])
  rmSync(folder, { recursive: true })
})
