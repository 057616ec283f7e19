import { page } from './page'

/**
 * What the shell asks of the subsystems, which it doesn't know: each may be missing, and is looked up at the moment
 * of the call. The shell's own view of them, so that no subsystem has to be imported here.
 */
interface Neighbours {
  // single-driver design
  updateArray(): void
  initReverseDesigner(): void
  // Array workspace
  Array3D: { ensureMap?(): void; resize?(): void }
}

export const neighbours = page as unknown as Partial<Neighbours>
