type Hook = () => void

const hooks: Hook[] = []

/** Registers what a module does once the window's content is ready. Hooks run once each, in load order. */
export function onContentReady(hook: Hook): void {
  hooks.push(hook)
}

const complain = (error: unknown) => console.error('[Start-up]', error)

/**
 * Called by main.ts after the last module has loaded, with those that are still on their way. One that fails to
 * load, or one failing hook, doesn't keep the others from running.
 */
export async function startWhenContentIsReady(loading: Promise<unknown>[]): Promise<void> {
  // Asked before anything is awaited: the state stays "interactive" for a while after the event has passed.
  const content = new Promise(resolve => {
    if (document.readyState === 'complete') resolve(undefined)
    else document.addEventListener('DOMContentLoaded', resolve, { once: true })
  })
  await Promise.all([content, ...loading.map(module => module.catch(complain))])
  for (const hook of hooks.splice(0)) {
    try {
      hook()
    } catch (error) {
      complain(error)
    }
  }
}
