import { publish } from '../page'
import { readStored, store } from '../storage/local-storage'

const KEY = 'quorsel_ai_max_rounds'

/** How many automatic tool steps the assistant may take per turn. The settings field offers 30 at most; this doesn't. */
export function getAiMaxRounds(): number {
  const rounds = Number.parseInt(readStored(KEY) ?? '', 10)
  return rounds > 0 ? rounds : 12
}

/** Keeps the text as it was typed. */
export const storeAiMaxRounds = (text: string) => store(KEY, text)

const published = publish({ getAiMaxRounds })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}
