// Runs before anything is installed, as `installation.mjs` does: plain JavaScript, Node's own modules only.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { install } from './installation.mjs'
import { COUNT_FILE } from './test-count.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
process.chdir(root)

/** Runs a tool in the foreground and returns its exit code. By its own file: Windows has no `npx` without a shell. */
function tryTool(file, ...args) {
  const line = [`node_modules/${file}`, ...args]
  const { status, error } = spawnSync(process.execPath, line, { stdio: 'inherit' })
  if (error) console.error(`${file}: ${error.message}`)
  return status ?? 1
}

/** A failure ends this command with the same code. */
function runTool(file, ...args) {
  const status = tryTool(file, ...args)
  if (status !== 0) process.exit(status)
}

const firstPort = Number(process.env.PORT || 8420)

/**
 * Asked first: installing and building would take away files that a running workstation still serves, and a window
 * would work with whatever program answers on its server's port.
 */
async function checkPort(port, command) {
  const probe = createServer()
  const isTaken = await new Promise(answer => {
    probe.once('error', ({ code }) => answer(code === 'EADDRINUSE'))
    probe.listen({ host: '127.0.0.1', port }, () => probe.close(() => answer(false)))
  }).catch(() => false) // no port number at all: the server says so
  if (!isTaken) return
  // `set` alone would hold for the next start in that window too, and a blank before && would belong to the port.
  const withPort =
    process.platform === 'win32' ? `cmd /c "set PORT=8430&& ${command}"` : `PORT=8430 ${command}`
  console.error(
    `Port ${port} is in use: the workstation may be running already, at http://127.0.0.1:${port}/.\n` +
      // A browser keeps the storage of each port apart.
      `For another port, with a venue and settings of its own: ${withPort}`,
  )
  process.exit(1)
}

const newest = path =>
  statSync(path).isDirectory()
    ? Math.max(0, ...readdirSync(path).map(name => newest(join(path, name))))
    : statSync(path).mtimeMs

function build() {
  // Each build empties the folder first, and one that breaks off leaves no mark.
  const mark = 'dist/window/.complete'
  const sources = ['app', 'contract', 'core', 'vite.config.ts', 'package-lock.json']
  if (existsSync(mark) && statSync(mark).mtimeMs > Math.max(...sources.map(newest))) return
  console.log('Building the window…')
  const begin = new Date()
  runTool('vite/bin/vite.js', 'build', '--logLevel', 'warn')
  writeFileSync(mark, '')
  // What was edited meanwhile may not be in it.
  utimesSync(mark, begin, begin)
}

function openBrowser(address) {
  const hasDisplay = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY
  if (process.env.BROWSER === 'none' || !hasDisplay) return
  const [command, ...args] = { darwin: ['open'], win32: ['cmd', '/c', 'start', ''] }[process.platform] ?? [
    'xdg-open',
  ]
  spawn(command, [...args, address], { stdio: 'ignore', detached: true })
    .on('error', () => {}) // no opener on this machine: the address stands in the terminal
    .unref()
}

/** Starts the design server; `ready` is called with its address once it answers. */
function serve(ready) {
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    stdio: ['inherit', 'pipe', 'inherit'],
  })
  server.stdout.on('data', chunk => {
    process.stdout.write(chunk)
    const address = /^Quorsel Studio: (\S+)/m.exec(chunk)?.[1]
    if (address) ready(address)
  })
  server.on('exit', code => process.exit(code ?? 0))
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
}

/** The window straight from its sources, beside a design server that starts anew whenever a file of it changes. */
function develop() {
  const designServerPort = String(firstPort + 1)
  const environment = { ...process.env, PORT: designServerPort, DESIGN_SERVER_PORT: designServerPort }
  const parts = []
  const stop = code => {
    for (const part of parts) part.kill()
    process.exit(code ?? 0)
  }
  const start = (...args) => {
    const part = spawn(process.execPath, args, { stdio: ['inherit', 'pipe', 'inherit'], env: environment })
    parts.push(part.on('exit', stop))
    return part
  }
  start('--watch', '--import', 'tsx', 'server/main.ts').stdout.once('data', () => {
    start('node_modules/vite/bin/vite.js', '--port', String(firstPort)).stdout.once('data', () =>
      console.log(`Quorsel Studio, with live reload: http://127.0.0.1:${firstPort}/`),
    )
  })
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => stop(0))
}

/** Chromium from the setting, the machine, its package manager or, at last, playwright-core, which finds its own. */
function findBrowser() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  // Some systems hold only a script that says where to get the browser.
  const answers = browser => spawnSync(browser, ['--version'], { stdio: 'ignore' }).status === 0
  const find = () =>
    (process.env.PATH ?? '')
      .split(delimiter)
      .flatMap(folder => names.map(name => join(folder, name)))
      .find(browser => existsSync(browser) && answers(browser))

  const found = process.env.CHROMIUM ?? find()
  if (found) return found
  const isRoot = process.getuid?.() === 0
  if (isRoot && existsSync('/usr/bin/apt-get')) {
    const apt = (...args) => spawnSync('apt-get', [...args, '-qq'], { stdio: 'inherit' })
    apt('update')
    apt('install', '-y', '--no-install-recommends', 'chromium')
    const installed = find()
    if (installed) return installed
  }
  runTool('playwright-core/cli.js', 'install', ...(isRoot ? ['--with-deps'] : []), 'chromium')
}

/** Without one here, playwright-core finds what it has installed. */
function provideBrowser() {
  const browser = findBrowser()
  if (browser) process.env.CHROMIUM = browser
}

/** Types, lint, then the unit and browser tests; the last line is the count. */
function test(only) {
  provideBrowser()
  runTool('typescript/bin/tsc')
  runTool('@biomejs/biome/bin/biome', 'check', '--error-on-warnings')
  build()
  // Of a run that doesn't begin.
  writeFileSync(COUNT_FILE, '{ "passed": 0, "failed": 0 }')
  const reporters = ['--reporter=default', '--reporter=./scripts/test-count.mjs']
  const status = tryTool('vitest/vitest.mjs', 'run', ...reporters, ...only)
  const { passed, failed } = JSON.parse(readFileSync(COUNT_FILE, 'utf8'))
  // A browser that doesn't start, for one, keeps all tests from running and none from passing.
  console.log(`${passed} passed, ${failed || Number(status !== 0)} failed`)
  process.exit(status)
}

const [command, ...rest] = process.argv.slice(2)

async function checkPorts() {
  if (command === 'start') await checkPort(firstPort, 'npm start')
  if (command === 'dev') for (const port of [firstPort, firstPort + 1]) await checkPort(port, 'npm run dev')
}

await checkPorts()
// Another start may have come first meanwhile.
if (await install()) await checkPorts()
if (command === 'start') {
  build()
  serve(openBrowser)
} else if (command === 'dev') develop()
else if (command === 'test') test(rest)
else if (command === 'bench') {
  provideBrowser()
  build()
  runTool('tsx/dist/cli.mjs', 'bench/main.ts', ...rest)
} else if (command === 'stand-in') runTool('tsx/dist/cli.mjs', 'test/stand-in/main.ts')
