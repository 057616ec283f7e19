import { page } from '../shell/page'

/**
 * What the single-driver design reads or calls of subsystems beyond the shell: each may be missing, and is looked up
 * at the moment of the call. This is the design's own view of them, so that it has to import none.
 */
interface Neighbours {
  // Views that follow the result
  Array3D: { refreshQuorselModel?(): void }
}

export const neighbours = page as unknown as Partial<Neighbours>
