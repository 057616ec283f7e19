import type { ChamberModel } from '../../../../contract/chamber-model'

const NAMES: Record<string, string> = { 'chamber-a': 'Chamber A', 'chamber-b': 'Chamber B' }

/** What a double click on a chamber says. */
export function chamberReadout(id: string, model?: ChamberModel): string {
  if (model && !model.valid) return `Chamber volume unavailable (${model.error})`
  const chamber = model?.chambers.find(chamber => chamber.id === id)
  if (!chamber) return 'Chamber volume unavailable'
  const { actualVb, allocatedVb, displacement } = chamber
  const volume = `${NAMES[id] ?? id}: ${actualVb.toFixed(1)} L`
  if (displacement <= 0.05) return volume
  return `${volume} (${allocatedVb.toFixed(1)} L allocated − ${displacement.toFixed(1)} L bracing/hardware)`
}
