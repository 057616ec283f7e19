let field: EventTarget | null = null

/** Whether someone is in the middle of an entry in the workspace: typing in a field, or holding a slider. */
export const isEntryUnfinished = () => field !== null && field === document.activeElement

// The browser reports an `input` for every key and every move, and a `change` once the entry is finished.
const workspace = globalThis.document?.getElementById('a3d-root')
workspace?.addEventListener('input', ({ target }) => (field = target), true)
workspace?.addEventListener('change', () => (field = null), true)
