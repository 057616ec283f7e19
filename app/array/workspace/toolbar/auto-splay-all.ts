import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { autoSplay } from '../../model/splay'
import { commit, P } from '../project-store'

/** Aims every flown array at the audience anew, as one edit. */
export function autoSplayAll(): void {
  const arrays = P.spk.filter(({ model }) => MODELS.get(model)?.kind === 'array')
  if (!arrays.length) {
    alert('Tidak ada speaker bertipe array di project ini.')
    return
  }
  for (const speaker of arrays) autoSplay(speaker, P)
  commit()
}
