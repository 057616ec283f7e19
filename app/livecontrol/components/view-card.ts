import { html, nothing, render } from 'lit-html'

/**
 * A view's card in its container, which is left for the caller to empty. The template lives in the card and not in
 * the container, so the next view starts afresh there.
 */
export function mountCard(container: Element, className: string) {
  const element = Object.assign(document.createElement('section'), { className: `card ${className}` })
  container.replaceChildren(element)
  let isMounted = true
  return {
    isMounted: () => isMounted,
    unmount() {
      isMounted = false
    },
    /** Draws into the card, or into an element of it. Nothing after the unmount. */
    show(content: unknown, into: HTMLElement | SVGElement = element) {
      if (isMounted) render(content, into)
    },
    /** An element that the view's own template has made. */
    find: <Found extends Element>(selector: string) => element.querySelector<Found>(selector)!,
  }
}

export const viewHead = (title: string, badge: unknown, note?: string) => html`
  <header class="card-head lc-head"><h3>${title}</h3>${badge}</header>
  ${note ? html`<p class="note">${note}</p>` : nothing}`

export const colourDot = (colour: string) => html`<i class="lc-dot" style="--hue: ${colour}"></i>`
