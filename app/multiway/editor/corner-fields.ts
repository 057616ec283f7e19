import { driverGroups } from '../groups/driver-groups'

/** Shows a group's crossover corners in its card. They are also changed elsewhere, and that rebuilds no card. */
export function showCorners(index: number): void {
  const card = document.querySelectorAll('#mwGroupList .mw-group-card')[index]
  for (const corner of ['crossoverLow', 'crossoverHigh'] as const) {
    const field = card?.querySelector<HTMLInputElement>(`[name="${corner}"]`)
    const text = String(driverGroups[index]?.[corner] ?? '')
    if (field && field.value !== text) field.value = text
  }
}
