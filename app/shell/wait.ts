/** Resolves after `ms`; the page has its turn meanwhile. */
export const wait = (ms = 0) => new Promise(resolve => setTimeout(resolve, ms))
