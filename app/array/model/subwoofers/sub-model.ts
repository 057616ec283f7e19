import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'

/** What a subwoofer counts as whose model the catalogue lacks. */
const FALLBACK_MODEL = 'sub18'

export const subModelOf = ({ model }: { model: string }, models: Catalogue) =>
  models.get(model) ?? models.get(FALLBACK_MODEL)
