import { readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { defineConfig, type Plugin, transformWithOxc } from 'vite'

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

/**
 * The theme and the boot mark must stand before the first paint, and a module script runs after it. So this one
 * file becomes a classic script that blocks the head. It can't import anything.
 */
function beforeFirstPaint(): Plugin {
  const name = 'before-first-paint.js'
  const source = join(app, 'shell/boot/before-first-paint.ts')
  const compile = async () =>
    (await transformWithOxc(readFileSync(source, 'utf8'), source)).code.replace(/^export .*$/gm, '')
  return {
    name: 'before-first-paint',
    configureServer(server) {
      server.middlewares.use(`/${name}`, (_request, response) => {
        compile().then(code => response.setHeader('content-type', 'text/javascript').end(code))
      })
    },
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: name, source: await compile() })
    },
    transformIndexHtml: () => [{ tag: 'script', attrs: { src: `./${name}` }, injectTo: 'head-prepend' }],
  }
}

const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
const designServer = `http://127.0.0.1:${process.env.DESIGN_SERVER_PORT ?? 8421}`

export default defineConfig({
  root: app,
  // A phone's host may serve the built window from any folder.
  base: './',
  plugins: [includes(), beforeFirstPaint()],
  define: {
    __PACKAGE_VERSION__: JSON.stringify(version),
    __RELEASE_SERVICE__: JSON.stringify(process.env.QUORSEL_RELEASES ?? ''),
  },
  build: {
    outDir: join(root, 'dist/window'),
    emptyOutDir: true,
    target: 'es2022',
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
