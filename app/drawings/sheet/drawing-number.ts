const numbers = new Map<string, string>()

/** A project's name keeps its number until the page is reloaded. */
export function dwgNoFor(projName: string): string {
  const key = projName || '__default__'
  const number = numbers.get(key) ?? `QL-${String(Date.now()).slice(-5)}`
  numbers.set(key, number)
  return number
}
