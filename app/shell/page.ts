/**
 * What the workstation's subsystems, a native host, the console or a test may call or read. Each subsystem
 * declares its own members beside its code:
 *
 *     const published = publish({ runSimulation, get simData() { return simData } })
 *     declare module '../shell/page' {
 *       interface Page extends MembersOf<typeof published> {}
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: the subsystems fill it
export interface Page {}

/** What `publish` returned: an interface extends no `typeof`. Without a 3-D renderer the venue publishes nothing. */
export type MembersOf<Published> = NonNullable<Published>

/**
 * The published members. Look one up at the moment of the call, `page.update3D?.()`: a subsystem that isn't
 * loaded is simply silent. Only own members count, because every element id is a property of the window too.
 */
export const page = new Proxy(globalThis, {
  get: (global, name) => (Object.hasOwn(global, name) ? Reflect.get(global, name) : undefined),
}) as unknown as Partial<Page>

/**
 * Puts members on the page. State that its owner replaces needs a getter, and a setter where others may replace
 * it: a plain value would be a copy of what it was.
 */
export function publish<Members extends object>(members: Members): Members {
  Object.defineProperties(globalThis, Object.getOwnPropertyDescriptors(members))
  return members
}

/** Takes members off the page again, such as a hook that only works while a device is connected. */
export function withdraw(...names: (keyof Page)[]): void {
  for (const name of names) Reflect.deleteProperty(globalThis, name)
}
