import { readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { defineConfig, type Plugin, type Rolldown, transformWithOxc } from 'vite'

const root = fileURLToPath(new URL('.', import.meta.url))
const app = join(root, 'app')

/** `<include src="design/left-rail.html" />`: each subsystem keeps its static markup beside its code. */
function includes(): Plugin {
  const expand = (html: string, file: string): string =>
    html.replace(/<include src="([^"]+)"\s*\/>/g, (_, src: string) => {
      const part = resolve(dirname(file), src)
      return expand(readFileSync(part, 'utf8').trimEnd(), part)
    })
  return {
    name: 'includes',
    transformIndexHtml: { order: 'pre', handler: (html, context) => expand(html, context.filename) },
    handleHotUpdate({ file, server }) {
      if (file.endsWith('.html')) server.ws.send({ type: 'full-reload' })
    },
  }
}

/** What start-up fetches by `import()`, by its sources. */
const VENUE = ['array/workspace/main-3d.ts']
const DESK_ONLY = ['designer/main.ts', 'assistant/main.ts']

/** Addresses of the built files of these sources and of all that they import, less the page's own script. */
function builtFilesOf(sources: string[], bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
  const holding = (source: string) => {
    const chunk = chunks.find(({ moduleIds }) => moduleIds.some(id => id.endsWith(`/app/${source}`)))
    if (!chunk) throw new Error(`No built file holds app/${source}.`)
    return chunk
  }
  // A set's loop also visits what is added meanwhile.
  const needed = new Set(sources.map(holding))
  for (const { imports } of needed) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk)
  }
  return [...needed].filter(({ isEntry }) => !isEntry).map(({ fileName }) => `./${fileName}`)
}

/**
 * The theme and the boot mark must stand before the first paint, and a module script runs after it. So this one
 * file becomes a classic script that blocks the head. It can't import anything.
 */
function beforeFirstPaint(): Plugin {
  const name = 'before-first-paint.js'
  const source = join(app, 'shell/boot/before-first-paint.ts')
  const compile = async (startUpCode: Record<'desk' | 'phone', string[]>) => {
    const define = { __START_UP_CODE__: JSON.stringify(startUpCode) }
    const { code } = await transformWithOxc(readFileSync(source, 'utf8'), source, { define })
    return code.replace(/^export .*$/gm, '')
  }
  return {
    name: 'before-first-paint',
    configureServer(server) {
      server.middlewares.use(`/${name}`, (_request, response) => {
        compile({ desk: [], phone: [] }).then(code =>
          response.setHeader('content-type', 'text/javascript').end(code),
        )
      })
    },
    async generateBundle(_options, bundle) {
      const [desk, phone] = [[...DESK_ONLY, ...VENUE], VENUE].map(sources => builtFilesOf(sources, bundle))
      this.emitFile({ type: 'asset', fileName: name, source: await compile({ desk, phone }) })
    },
    transformIndexHtml: () => [{ tag: 'script', attrs: { src: `./${name}` }, injectTo: 'head-prepend' }],
  }
}

/**
 * Painted while it is being parsed, the page is laid out three times before its script may run. The bundler writes
 * the script's tag anew, so the attribute can't stand in the markup.
 */
const paintAfterScript = (): Plugin => ({
  name: 'paint-after-script',
  apply: 'build',
  transformIndexHtml: html => html.replace('<script type="module"', '$& blocking="render"'),
})

const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
const designServer = `http://127.0.0.1:${process.env.DESIGN_SERVER_PORT ?? 8421}`

export default defineConfig({
  root: app,
  // A phone's host may serve the built window from any folder.
  base: './',
  plugins: [includes(), beforeFirstPaint(), paintAfterScript()],
  define: {
    __PACKAGE_VERSION__: JSON.stringify(version),
    __RELEASE_SERVICE__: JSON.stringify(process.env.QUORSEL_RELEASES ?? ''),
  },
  build: {
    outDir: join(root, 'dist/window'),
    emptyOutDir: true,
    target: 'es2022',
    // Code that arrives by `import()` would wait for its few styles, and the page be laid out again for each.
    cssCodeSplit: false,
    // The content policy takes fonts from our own origin only, not from data addresses.
    assetsInlineLimit: file => (/\.woff2?$/.test(file) ? false : undefined),
    chunkSizeWarningLimit: 900,
  },
  server: {
    host: '127.0.0.1',
    strictPort: true,
    // As objects, the proxies keep the page's own host name, which the design server checks.
    proxy: { '/api': { target: designServer }, '/viz-bridge': { target: designServer, ws: true } },
  },
})
