/**
 * What an operation has changed. The views listen, so that operations need not know the lists that call them:
 * "inputs" is any slot, REF or the device list; "captureRows" a slot's delay, arm or name editor; "traces" the list
 * of traces; "xover" and "eq" what those tabs have set. Graphs need no telling: the frame loop redraws them.
 */
type Change = 'inputs' | 'captureRows' | 'calibration' | 'alarms' | 'traces' | 'xover' | 'eq'

const listeners = new Map<Change, (() => void)[]>()

/** Listeners run in the order in which they came. */
export function onChange(change: Change, ...redraws: (() => void)[]): void {
  listeners.set(change, [...(listeners.get(change) ?? []), ...redraws])
}

export function announce(change: Change): void {
  for (const redraw of listeners.get(change) ?? []) redraw()
}
