import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'

/** `npm run bench [word]`: every `*.bench.ts` beside this file, or those whose name holds the word. */
const [word = ''] = process.argv.slice(2)
for (const file of readdirSync(import.meta.dirname).sort()) {
  if (!file.endsWith('.bench.ts') || !file.includes(word)) continue
  console.log(`\n${file.replace('.bench.ts', '')}`)
  // Each in a process of its own: none pays for the garbage that another has left.
  const { status } = spawnSync(process.execPath, ['--import', 'tsx', join(import.meta.dirname, file)], {
    stdio: 'inherit',
  })
  if (status !== 0) process.exitCode = 1
}
