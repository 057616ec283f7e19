import { html } from 'lit-html'

/** By title, whatever object shows the section. Lasts until the page is reloaded. */
const inspAccOpen = new Map<string, boolean>()

/** A part of the inspector that closes under its title. */
export function sec(title: string, content: unknown) {
  if (!inspAccOpen.has(title)) inspAccOpen.set(title, true)
  const isOpen = inspAccOpen.get(title)
  return html`<section class="acc-block ${isOpen ? 'open' : ''}">
    <button
      type="button"
      class="acc-head"
      aria-expanded=${String(isOpen)}
      @click=${(event: Event) => toggle(title, event.currentTarget as Element)}
    >
      <span>${title}</span><span class="acc-arr" aria-hidden="true">▾</span>
    </button>
    <div class="acc-body">${content}</div>
  </section>`
}

/** The panel isn't rebuilt: its fields keep what is typed in them. */
function toggle(title: string, head: Element): void {
  const isOpen = !inspAccOpen.get(title)
  inspAccOpen.set(title, isOpen)
  head.setAttribute('aria-expanded', String(isOpen))
  head.closest('.acc-block')?.classList.toggle('open', isOpen)
}
