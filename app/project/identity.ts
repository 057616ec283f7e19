import { publish } from '../shell/page'

/** A UUID where the platform offers one; it does so only on a secure origin. */
const newId = (): string =>
  globalThis.crypto?.randomUUID?.() ?? `proj-${Date.now()}-${Math.random().toString(36).slice(2)}`

/** The open project's identity. It stays through saves and is stamped on imported measurements. */
export let projectId = newId()

/** Takes over the identity of an opened file; a file without one gets a new one. */
export function adoptProjectId(id: string | null | undefined): void {
  projectId = id || newId()
}

const published = publish({
  get __projectId() {
    return projectId
  },
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
