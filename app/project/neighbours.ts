import { page } from '../shell/page'
import type { Segment } from './project-file'

/**
 * What a project gathers from the subsystems, and what it asks of them when it is opened. A subsystem's records travel
 * with the project as soon as it publishes them under these names, with a setter; what nobody publishes is saved as the
 * opened file had it. For a new kind of record add its member here, its shape in project-file.ts, and one line each
 * in save-state.ts and restore-state.ts.
 */
interface Neighbours {
  // Single-driver design
  networkSegments: Segment[]
  networkFrontSegments: Segment[] | undefined
  onBoxTypeChange(): void
  onBoxShapeChange(): void
  onPortShapeChange(): void
  runSimulation(): Promise<void>
  resetReverseBaseline(): void
}

export const neighbours = page as unknown as Partial<Neighbours>

/** Replaces a state that its owner publishes. Without the owner there is nothing to replace. */
export function replace<Name extends keyof Neighbours>(name: Name, value: Neighbours[Name]): void {
  if (Object.hasOwn(neighbours, name)) (neighbours as Neighbours)[name] = value
}
