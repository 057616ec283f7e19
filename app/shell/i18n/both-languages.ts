import { html } from 'lit-html'
import type { Wording } from './tr'

/** For a notice that stays in view: it follows a switch of the language without being drawn anew. */
export const bothLanguages = ({ id, en }: Wording) =>
  html`<span lang="id">${id}</span><span lang="en">${en}</span>`
