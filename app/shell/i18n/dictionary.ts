import { design } from './texts/design'
import { dialogs } from './texts/dialogs'
import { header } from './texts/header'
import { projectFiles } from './texts/project-files'
import type { TextTable } from './texts/text-table'

const TEXTS: TextTable = { ...header, ...dialogs, ...projectFiles, ...design }

/** Both languages, each a table of texts by key. */
export const I18N = { id: {} as Record<string, string>, en: {} as Record<string, string> }

for (const [key, entry] of Object.entries(TEXTS)) {
  const { id, en } = typeof entry === 'string' ? { id: entry, en: entry } : entry
  I18N.id[key] = id
  if (en !== undefined) I18N.en[key] = en
}
