/** Resolves after `ms`; the page has its turn meanwhile. */
export const wait = (ms = 0) => new Promise(resolve => setTimeout(resolve, ms))

/** Resolves when the next frame has been painted. */
export const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))
