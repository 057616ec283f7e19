import { page } from './page'

/**
 * Controls of the static markup name a published operation:
 *
 *     <button data-press="switchView" data-with="designer">   → switchView('designer', button)
 *     <input data-change="loadProjectFile">                    → loadProjectFile(input)
 *     <input data-type="slv" data-with="boxVolume|volLabel|">  → slv('boxVolume', 'volLabel', '', input)
 *     <button data-press-control="a3d-exportQsd">              → presses the control with that id
 *
 * The operation is looked up when the control is used.
 */
const ATTRIBUTE_OF_EVENT = { click: 'data-press', change: 'data-change', input: 'data-type' } as const

type Operation = (...args: unknown[]) => unknown

const operationNamed = (name: string | null): Operation | undefined => {
  const member = name ? (page as Record<string, unknown>)[name] : undefined
  return typeof member === 'function' ? (member as Operation) : undefined
}

const controlNamed = (id: string | null) => (id ? document.getElementById(id) : null)

export function installControls(): void {
  for (const [type, attribute] of Object.entries(ATTRIBUTE_OF_EVENT)) {
    document.addEventListener(type, event => {
      const control = event.target instanceof Element ? event.target.closest(`[${attribute}]`) : null
      if (!control || control.matches(':disabled')) return
      const texts = control.getAttribute('data-with')?.split('|') ?? []
      operationNamed(control.getAttribute(attribute))?.(...texts, control)
    })
  }
  document.addEventListener('click', event => {
    const control = event.target instanceof Element ? event.target.closest('[data-press-control]') : null
    if (control) controlNamed(control.getAttribute('data-press-control'))?.click()
  })
}

/**
 * Greys out the buttons below `root` whose operation nobody offers, so that none of them pretends to work. A button
 * that its owner has disabled stays as it is.
 */
export function disableControlsWithoutOperation(root: ParentNode): void {
  const buttons = root.querySelectorAll<HTMLButtonElement>('button[data-press], button[data-press-control]')
  for (const button of buttons) {
    const works =
      operationNamed(button.getAttribute('data-press')) ??
      controlNamed(button.getAttribute('data-press-control'))
    if (!works && !button.disabled) {
      button.disabled = true
      button.dataset.withoutOperation = ''
    } else if (works && 'withoutOperation' in button.dataset) {
      button.disabled = false
      delete button.dataset.withoutOperation
    }
  }
}
