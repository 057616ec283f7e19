import { commit, P } from '../project-store'
import { redraw } from '../redraw'
import type { SelectionKind } from '../selection'

const recordsOf = (kind: SelectionKind): { id: number; name: string }[] => {
  if (kind === 'spk') return P.spk
  if (kind === 'mic') return P.mic
  if (kind === 'wall') return P.walls
  if (kind === 'zone') return P.zones
  return kind === 'area' ? P.areas : []
}

/** An empty name changes nothing. */
export function rename(kind: SelectionKind, id: number | null, name: string): void {
  const record = recordsOf(kind).find(record => record.id === id)
  if (!record || !name || record.name === name) return
  record.name = name
  commit()
  if (kind === 'mic') redraw.drawResp()
}
