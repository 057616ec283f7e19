import { spawn, spawnSync } from 'node:child_process'
import {
  constants,
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { rm } from 'node:fs/promises'
import { setTimeout } from 'node:timers/promises'

const PACKAGES = 'node_modules'
/** Written last, with the lock file that was installed. */
const MARK = '.complete'
/** Beside each other, since two starts may install at once. */
const FOLDER = /^installing-(\d+)$/

const isWindows = process.platform === 'win32'

/** A folder that was copied from another kind of machine has the mark, but not this one's binaries. */
const isInstalled = lock =>
  existsSync(`${PACKAGES}/${MARK}`) &&
  readFileSync(`${PACKAGES}/${MARK}`, 'utf8') === lock &&
  missingBinaries('.', JSON.parse(lock)).length === 0

/**
 * Installs what the lock file names, in a folder of its own that takes the place of the present packages when it is
 * complete: npm works for up to half a minute after it was interrupted, and would do so under the next start. Tells
 * whether there was anything to do.
 */
export async function install() {
  const lock = readFileSync('package-lock.json', 'utf8')
  if (isInstalled(lock)) return false
  console.log('Installing…')
  await removeAbandoned()
  const folder = `dist/installing-${process.pid}`
  try {
    mkdirSync(folder, { recursive: true })
    for (const file of ['package.json', 'package-lock.json']) copyFileSync(file, `${folder}/${file}`)
    // What is here already needs no network.
    if (existsSync(PACKAGES)) copyPackages(`${folder}/${PACKAGES}`)
    await runNpm(folder)
    const missing = missingBinaries(folder, JSON.parse(lock))
    if (missing.length > 0)
      throw new Error(`npm left out ${missing.join(', ')}. Is there a network, and room on the disk?`)
    writeFileSync(`${folder}/${PACKAGES}/${MARK}`, lock)
    // Another start may have been faster, and works with its packages.
    if (!isInstalled(lock)) await takeOver(folder)
  } catch (error) {
    console.error(`The installation failed: ${error.message}`)
    process.exitCode = 1
  }
  await remove(folder)
  if (process.exitCode) process.exit()
  return true
}

/**
 * npm trusts its own list only where no package is newer than it, and links between packages are relative. The filter
 * does nothing but keep Node.js from copying natively: in Windows that ends the process without a word where the path
 * holds a letter such as é.
 */
const copyPackages = to =>
  cpSync(PACKAGES, to, {
    recursive: true,
    preserveTimestamps: true,
    verbatimSymlinks: true,
    mode: constants.COPYFILE_FICLONE,
    filter: () => true,
  })

/**
 * Windows deletes no program that runs: what stays is left to the next installation. `rmSync` would leave everything
 * there where the path holds a letter such as é, with Node.js 24 up to 24.13.0.
 */
const remove = folder => rm(folder, { recursive: true, force: true }).catch(() => {})

async function removeAbandoned() {
  const isRunning = pid => {
    try {
      return process.kill(pid, 0)
    } catch {
      return false
    }
  }
  for (const name of existsSync('dist') ? readdirSync('dist') : []) {
    const pid = FOLDER.exec(name)?.[1]
    // In a container, the next start may have the same number.
    if (pid && (Number(pid) === process.pid || !isRunning(Number(pid)))) await remove(`dist/${name}`)
  }
}

/** In a process group of its own, so that Ctrl+C and a closed terminal end it at once and with all that it started. */
function runNpm(folder) {
  // Without saving: another npm than ours would write the lock file anew.
  const args = [
    'install',
    '--no-save',
    '--include=dev',
    '--include=optional',
    '--no-audit',
    '--no-fund',
    '--loglevel=error',
  ]
  const breakOff = () => {
    if (isWindows) spawnSync('taskkill', ['/pid', String(npm.pid), '/t', '/f'])
    else process.kill(-npm.pid, 'SIGKILL')
    try {
      // It may still be ending.
      rmSync(folder, { recursive: true, force: true, maxRetries: 3 })
    } finally {
      process.exit(1)
    }
  }
  // Before npm runs: a signal in between would end this process alone.
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP']
  for (const signal of signals) process.on(signal, breakOff)
  const options = { cwd: folder, stdio: ['ignore', 'inherit', 'inherit'], detached: !isWindows }
  // Windows finds npm only through a shell, and Node.js 24 warns of arguments beside one.
  const npm = isWindows
    ? spawn(`npm ${args.join(' ')}`, { ...options, shell: true })
    : spawn('npm', args, options)
  return new Promise((resolve, reject) => {
    npm.on('error', reject)
    npm.on('exit', code => (code === 0 ? resolve() : reject(new Error(`npm ended with code ${code}.`))))
  }).finally(() => {
    for (const signal of signals) process.off(signal, breakOff)
  })
}

/**
 * The tools' binaries for this machine are optional packages. One that npm can't fetch or write it passes over, and
 * says that all went well.
 */
function missingBinaries(folder, { packages = {} }) {
  const isGlibc = process.platform === 'linux' && process.report.getReport().header.glibcVersionRuntime
  const suits = ({ os, cpu, libc }) =>
    os?.includes(process.platform) &&
    (!cpu || cpu.includes(process.arch)) &&
    (!libc || libc.includes(isGlibc ? 'glibc' : 'musl'))
  return Object.keys(packages).filter(path => suits(packages[path]) && !existsSync(`${folder}/${path}`))
}

async function takeOver(folder) {
  const former = `${folder}/former`
  if (existsSync(PACKAGES)) await move(PACKAGES, former)
  try {
    await move(`${folder}/${PACKAGES}`, PACKAGES)
  } catch (error) {
    if (existsSync(former)) renameSync(former, PACKAGES)
    throw error
  }
}

/** A virus scanner holds new files for some seconds. */
async function move(from, to) {
  for (let tries = 40; ; tries--) {
    try {
      return renameSync(from, to)
    } catch (error) {
      if (!tries || !['EPERM', 'EACCES', 'EBUSY'].includes(error.code)) throw error
      await setTimeout(250)
    }
  }
}
