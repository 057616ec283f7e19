import type * as v from 'valibot'
import { aRecord } from './argument-kinds'

/** The cabinet project and the venue are stored apart, and only the first has undo snapshots. */
type Changed = 'cabinet' | 'venue' | null

const tool =
  (changes: Changed) =>
  <Entries extends v.ObjectEntries>(description: string, entries: Entries) => ({
    description,
    parameters: aRecord(entries),
    changes,
  })

/** Takes no undo snapshot, and runs also while the user forbids editing. */
export const nonMutating = tool(null)
export const changing = tool('cabinet')
export const changingVenue = tool('venue')
