/*
 * Guards the layering of the source folders. It reads the source files as text, once, and notes in
 * `edges` which room imports which; the tests then only search that map for circles and for
 * imports that a room may not have. The values kept in the map are sentences naming a file and its
 * import, so a failed test prints the culprit.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
import { expect, test } from 'vitest'

const root = join(import.meta.dirname, '..')
/** Folders that count as rooms of their own although they lie inside another. */
const NESTED = ['array/model', 'array/workspace']

/** "contract", "core", "server" or a subsystem of the window. */
function roomOf(file: string): string {
  // app/array/model/a.ts gives "array/model", app/array/a.ts gives "array" and server/viz/a.ts
  // gives "server". The separators are unified first, as Windows has others.
  const path = relative(root, file)
    .split(sep)
    .join('/')
    .replace(/^app\//, '')
  return NESTED.find(folder => path.startsWith(`${folder}/`)) ?? path.split('/')[0]
}

/** Which room imports which, with one file as a witness. Type imports count too: they tie folders all the same. */
function importsBetweenRooms(): Map<string, Map<string, string>> {
  const edges = new Map<string, Map<string, string>>()
  const files = ['app', 'contract', 'core', 'server']
    .flatMap(top => readdirSync(join(root, top), { recursive: true, withFileTypes: true }))
    .map(entry => join(entry.parentPath, entry.name))
    .filter(file => file.endsWith('.ts') && !file.endsWith('.test.ts') && file !== join(root, 'app/main.ts'))
  for (const file of files) {
    // Only relative paths in single quotes are found, so packages don't count.
    for (const [, target] of readFileSync(file, 'utf8').matchAll(/(?:from|import|import\()\s*'(\.[^']+)'/g)) {
      const [from, to] = [roomOf(file), roomOf(join(dirname(file), target))]
      // The version is imported from package.json in the root, which is no room.
      if (from === to || to === 'package.json') continue
      if (!edges.has(from)) edges.set(from, new Map())
      edges.get(from)?.set(to, `${relative(root, file)} imports ${target}`)
    }
  }
  return edges
}

const edges = importsBetweenRooms()

test('imports between subsystems run one way', () => {
  const circles: string[] = []
  // Goes depth first and stops at a folder already on its path, so it ends even when there are
  // circles.
  const walk = (folder: string, path: string[]) => {
    if (path.includes(folder)) {
      // The way that led into the circle is cut off: x, a, b and again a leaves a, b, a, which is
      // told as the imports a to b and b to a.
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
  // The same circle can be reached from several starts; repeated texts are dropped.
  expect([...new Set(circles)]).toEqual([])
})

test.each([
  ['contract', []],
  ['core', ['contract']],
  ['server', ['contract', 'core']],
  ['shell', ['contract', 'core']],
  ['display', ['contract', 'core', 'shell']],
  ['array/model', ['contract', 'core', 'shell']],
])('%s imports only what stands below it: %j', (room, below: string[]) => {
  // A room that imports nothing has no entry and passes.
  const imports = [...(edges.get(room) ?? [])]
  expect(imports.filter(([to]) => !below.includes(to)).map(([, why]) => why)).toEqual([])
})

test('the window never imports the server', () => {
  expect([...edges.values()].flatMap(imports => imports.get('server') ?? [])).toEqual([])
})
