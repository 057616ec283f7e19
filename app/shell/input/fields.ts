export const field = (id: string) => document.getElementById(id) as HTMLInputElement | null

/** The input or select that an event came from. */
export const fieldOf = (event: Event) => event.target as HTMLInputElement

/** Listens to a control. A missing one is passed over. */
export function listen(
  id: string,
  type: 'click' | 'change' | 'input',
  act: (control: HTMLInputElement) => void,
): void {
  const control = field(id)
  control?.addEventListener(type, () => act(control))
}
