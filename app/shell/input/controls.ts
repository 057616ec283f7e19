import { page } from '../page'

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
    if (control) document.getElementById(control.getAttribute('data-press-control')!)?.click()
  })
}
