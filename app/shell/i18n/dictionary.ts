/*
 * Merges the text tables of all areas into one lookup per language, once, as the module loads.
 * Keys share a single namespace: a key used in two areas silently keeps the later text.
 */
import { array } from './texts/array'
import { audiosim } from './texts/audiosim'
import { design } from './texts/design'
import { dialogs } from './texts/dialogs'
import { header } from './texts/header'
import { livecontrol } from './texts/livecontrol'
import { measurement } from './texts/measurement'
import { multiway } from './texts/multiway'
import { projectFiles } from './texts/project-files'
import { reverse } from './texts/reverse'

const AREAS = [
  header,
  dialogs,
  projectFiles,
  design,
  multiway,
  reverse,
  array,
  measurement,
  audiosim,
  livecontrol,
]

/** Both languages, each a table of texts by key. */
export const I18N = { id: {} as Record<string, string>, en: {} as Record<string, string> }

for (const [key, entry] of AREAS.flatMap(Object.entries)) {
  const { id, en } = typeof entry === 'string' ? { id: entry, en: entry } : entry
  I18N.id[key] = id
  // Without English the key stays out of that table, so `tr` can fall back to Indonesian.
  if (en !== undefined) I18N.en[key] = en
}
