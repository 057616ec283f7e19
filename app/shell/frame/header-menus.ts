import { publish } from '../page'

const menus = () => document.querySelectorAll<HTMLDetailsElement>('.menu')

export function closeHeaderMenus(exceptMenu?: Element | null): void {
  for (const menu of menus()) if (menu !== exceptMenu) menu.open = false
}

/** One listener for triggers, entries and everything outside: what was pressed has acted when it runs. */
export function installHeaderMenus(): void {
  document.addEventListener('click', event => {
    const target = event.target instanceof Element ? event.target : null
    closeHeaderMenus(target?.closest('summary')?.closest('.menu'))
  })
  document.addEventListener('keydown', event => {
    if (event.key === 'Escape') closeHeaderMenus()
  })
  for (const menu of menus()) {
    menu.addEventListener('toggle', () => {
      if (!menu.open) return
      // A narrow window opens the panel as a fixed one just below the header.
      const bottom = menu.closest('.topbar')?.getBoundingClientRect().bottom ?? 0
      document.documentElement.style.setProperty('--header-bottom', `${Math.max(bottom, 0) + 4}px`)
    })
  }
}

const published = publish({ closeHeaderMenus })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
