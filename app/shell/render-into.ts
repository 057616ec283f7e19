import { html, render } from 'lit-html'

const rendered = new WeakSet<Element>()

/** Shows text or a template in the element with this id, in place of what the markup had there. */
export function renderInto(id: string, content: unknown): void {
  const element = document.getElementById(id)
  if (!element) return
  if (!rendered.has(element)) element.replaceChildren()
  rendered.add(element)
  render(content, element)
}

/** A text whose runs between ** and ** are bold. */
export const withBold = (text: string) =>
  text.split('**').map((run, i) => (i % 2 === 1 ? html`<b>${run}</b>` : run))
