import { readdirSync } from 'node:fs'

/** `npm run bench [word]`: every `*.bench.ts` beside this file, or those whose name holds the word. */
const [word = ''] = process.argv.slice(2)
for (const file of readdirSync(import.meta.dirname).sort()) {
  if (!file.endsWith('.bench.ts') || !file.includes(word)) continue
  console.log(`\n${file.replace('.bench.ts', '')}`)
  await import(`./${file}`)
}
