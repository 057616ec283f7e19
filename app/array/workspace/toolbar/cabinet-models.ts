import { tr } from '../../../shell/i18n/tr'
import { MODELS, PROJECT_CABINET } from '../../model/loudspeakers/loudspeaker-catalogue'
import { loadDesignedCabinet } from '../project-cabinet'
import { provide } from '../redraw'

/** Lists the catalogue; what was chosen stays so. */
function populateModelDropdown(): void {
  const picker = document.getElementById('a3d-addModel') as HTMLSelectElement | null
  if (!picker) return
  const chosen = picker.value
  picker.replaceChildren(...[...MODELS].map(([key, { name }]) => new Option(name, key)))
  if (MODELS.has(chosen)) picker.value = chosen
}

/** Takes over the cabinet that is being designed in the rest of the window. */
export function loadCabinetPreset(): void {
  const text = MODELS.has(PROJECT_CABINET) ? 'quorsel_model_updated' : 'quorsel_model_loaded'
  const model = loadDesignedCabinet()
  alert(
    model ? `${tr(text)}: ${model.name}${tr('quorsel_model_now_in_dropdown')}` : tr('quorsel_model_no_sim'),
  )
}

provide({ populateModelDropdown })
