/*
 * Gives one record of the project a new name, commits it, and redraws the response plot if a
 * microphone was renamed.
 */
import { commit, P } from '../project-store'
import { redraw } from '../redraw'
import { recordsOf, type SelectionKind } from '../selection'

/** An empty name changes nothing. */
export function rename(kind: SelectionKind, id: number | null, name: string): void {
  const record = recordsOf(P, kind).find(record => record.id === id)
  if (!record || !name || record.name === name) return
  record.name = name
  commit()
  if (kind === 'mic') redraw.drawResp()
}
