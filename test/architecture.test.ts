import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
import { expect, test } from 'vitest'

const app = join(import.meta.dirname, '../app')
/** Folders that count as subsystems of their own although they lie inside another. */
const NESTED = ['array/model', 'array/workspace']

function subsystemOf(file: string): string {
  const path = relative(app, file).split(sep).join('/')
  return NESTED.find(folder => path.startsWith(`${folder}/`)) ?? path.split('/')[0]
}

/** Which subsystem imports which, with one file as a witness. Type imports count too: they tie folders all the same. */
function importsBetweenSubsystems(): Map<string, Map<string, string>> {
  const edges = new Map<string, Map<string, string>>()
  for (const entry of readdirSync(app, { recursive: true, withFileTypes: true })) {
    const file = join(entry.parentPath, entry.name)
    if (!entry.name.endsWith('.ts') || entry.name.endsWith('.test.ts') || file === join(app, 'main.ts'))
      continue
    for (const [, target] of readFileSync(file, 'utf8').matchAll(/(?:from|import|import\()\s*'(\.[^']+)'/g)) {
      const path = join(dirname(file), target)
      const [from, to] = [subsystemOf(file), subsystemOf(path)]
      if (from === to || !path.startsWith(app + sep)) continue
      if (!edges.has(from)) edges.set(from, new Map())
      edges.get(from)?.set(to, `${relative(app, file)} imports ${target}`)
    }
  }
  return edges
}

test('imports between subsystems run one way', () => {
  const edges = importsBetweenSubsystems()
  const circles: string[] = []
  const walk = (folder: string, path: string[]) => {
    if (path.includes(folder)) {
      const circle = [...path.slice(path.indexOf(folder)), folder]
      circles.push(
        circle
          .slice(1)
          .map((to, i) => edges.get(circle[i])?.get(to))
          .join('; '),
      )
      return
    }
    for (const next of edges.get(folder)?.keys() ?? []) walk(next, [...path, folder])
  }
  for (const folder of edges.keys()) walk(folder, [])
  expect([...new Set(circles)]).toEqual([])
})

test('the shell knows no subsystem, and the acoustic model knows none but the shell', () => {
  const edges = importsBetweenSubsystems()
  expect([...(edges.get('shell')?.values() ?? [])]).toEqual([])
  expect(
    [...(edges.get('array/model') ?? [])].filter(([to]) => to !== 'shell').map(([, why]) => why),
  ).toEqual([])
})
