import type { Page } from 'playwright-core'

/** Runs in the page before anything else. It keeps book of work that is due, of observers and of 3-D resources. */
export function keepBooks(): void {
  const due = new Map<unknown, string>()
  const caller = () => new Error().stack!.split('\n').slice(3, 5).join()
  for (const [ask, cancel, isOnce] of [
    ['requestAnimationFrame', 'cancelAnimationFrame', true],
    ['setTimeout', 'clearTimeout', true],
    ['setInterval', 'clearInterval', false],
  ] as const) {
    const [asking, cancelling] = [ask, cancel].map((name: string) => Reflect.get(globalThis, name))
    Reflect.set(globalThis, ask, (work: (time: number) => void, ms?: number) => {
      const id: number = asking((time: number) => {
        if (isOnce) due.delete(ask + id)
        work(time)
      }, ms)
      due.set(ask + id, ask + caller())
      return id
    })
    Reflect.set(globalThis, cancel, (id: number) => {
      due.delete(ask + id)
      cancelling(id)
    })
  }

  const fetching = fetch
  globalThis.fetch = (...request) => {
    due.set(request, `fetch ${request[0]}`)
    return fetching(...request).finally(() => due.delete(request))
  }

  const graphics = WebGL2RenderingContext.prototype
  const held: Record<string, Set<unknown>> = {}
  for (const kind of ['Buffer', 'Texture', 'Program', 'VertexArray', 'Framebuffer', 'Renderbuffer']) {
    const [create, release] = ['create', 'delete'].map(verb => Reflect.get(graphics, verb + kind))
    held[kind] = new Set()
    Object.assign(graphics, {
      [`create${kind}`]() {
        const resource = create.call(this)
        held[kind].add(resource)
        return resource
      },
      [`delete${kind}`](resource: unknown) {
        held[kind].delete(resource)
        release.call(this, resource)
      },
    })
  }

  held.Observer = new Set()
  for (const { prototype } of [ResizeObserver, MutationObserver, IntersectionObserver]) {
    const { observe, disconnect } = prototype
    Object.assign(prototype, {
      observe(...watched: unknown[]) {
        held.Observer.add(this)
        Reflect.apply(observe, this, watched)
      },
      disconnect() {
        held.Observer.delete(this)
        disconnect.call(this)
      },
    })
  }

  const running = () => document.getAnimations().filter(({ playState }) => playState === 'running')
  Object.assign(globalThis, {
    workDue: () => [...due.values(), ...running().map(({ constructor: kind }) => kind.name)],
    resourcesHeld: () => Object.fromEntries(Object.entries(held).map(([kind, { size }]) => [kind, size])),
  })
}

/** What a window that keeps those books has still to do, and what it holds on to. */
export async function censusOf(window: Page) {
  const tools = await window.context().newCDPSession(window)
  // A node that is wired into a graph lives on without any script that knows it.
  const audioNodes = new Set<string>()
  tools.on('WebAudio.audioNodeCreated', ({ node }) => audioNodes.add(node.nodeId))
  tools.on('WebAudio.audioNodeWillBeDestroyed', ({ nodeId }) => audioNodes.delete(nodeId))
  await tools.send('WebAudio.enable')

  return {
    /** Frames, timers, requests and animations. Whatever goes on for ever keeps this list from emptying. */
    workDue: () => window.evaluate<string[]>('workDue()'),
    async holdings(): Promise<Record<string, number>> {
      await tools.send('HeapProfiler.collectGarbage')
      return {
        listeners: (await tools.send('Memory.getDOMCounters')).jsEventListeners,
        audioNodes: audioNodes.size,
        ...(await window.evaluate<object>('resourcesHeld()')),
      }
    },
  }
}
