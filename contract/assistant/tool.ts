import type * as v from 'valibot'
import { aRecord } from './argument-kinds'

const tool =
  (changes: boolean) =>
  <Entries extends v.ObjectEntries>(description: string, entries: Entries) => ({
    description,
    parameters: aRecord(entries),
    changes,
  })

/** Takes no undo snapshot, and runs also while the user forbids editing. */
export const nonMutating = tool(false)
export const changing = tool(true)
