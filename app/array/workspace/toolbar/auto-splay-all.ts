import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { aimAtAudience } from '../aim-at-audience'
import { P } from '../project-store'

/** Aims every flown array at the audience anew, as one edit. */
export function autoSplayAll(): void {
  const arrays = P.spk.filter(({ model }) => MODELS.get(model)?.kind === 'array')
  if (!arrays.length) {
    alert('Tidak ada speaker bertipe array di project ini.')
    return
  }
  aimAtAudience(arrays)
}
