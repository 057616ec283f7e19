/** The text that the form control with this id holds. */
export type Form = (id: string) => string

/** An emptied field counts as `whenEmpty`. */
export const numberIn = (form: Form, id: string, whenEmpty = 0): number => Number(form(id)) || whenEmpty

export const isTicked = (id: string): boolean =>
  (document.getElementById(id) as HTMLInputElement | null)?.checked ?? false

/** Whether the driver groups are the design, in place of the single driver. The check box tells, and nothing else. */
export const isMultiWayActive = (): boolean => isTicked('mwEnabled')
