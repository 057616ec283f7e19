const multiWaySwitch = () => document.getElementById('mwEnabled') as HTMLInputElement | null

export const isMultiWay = (): boolean => multiWaySwitch()?.checked ?? false

/** Ticks or unticks the switch without applying the mode. False when there is no switch. */
export function setMultiWay(on: boolean): boolean {
  const control = multiWaySwitch()
  if (control) control.checked = on
  return control !== null
}
