type Hook = () => void

const hooks: Hook[] = []

/** Registers what a module does once the window's content is ready. Hooks run once each, in load order. */
export function onContentReady(hook: Hook): void {
  hooks.push(hook)
}

/** Called by main.ts after the last module has loaded. One failing hook doesn't keep the others from running. */
export function startWhenContentIsReady(): void {
  const start = () => {
    for (const hook of hooks.splice(0)) {
      try {
        hook()
      } catch (error) {
        console.error('[Start-up]', error)
      }
    }
  }
  if (document.readyState === 'loading' || document.readyState === 'interactive') {
    document.addEventListener('DOMContentLoaded', start, { once: true })
  } else start()
}
