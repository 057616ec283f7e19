const root = document.documentElement

/** The value of a style variable of the page, such as "--bg1". */
export const cssVar = (name: string) => getComputedStyle(root).getPropertyValue(name).trim() || '#8892b0'
