import { switchView, viewButton } from '../../shell/frame/views'
import { tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { page, publish } from '../../shell/page'
import { t, toast } from '../../shell/page-helpers'
import { onBoxTypeChange } from '../box-form'
import { isMultiWay, runSimulation } from '../simulation'
import { beamResult } from './beam-editor'
import { revResult } from './inverse-solver'
import { neighbours } from './neighbours'

/** Senseless driver data can end in a figure that is none. */
const isUsable = (figure: string | 0) => Number(figure) > 0 && Number.isFinite(Number(figure))

/** The slider takes what its range allows; its label names what was solved. */
function setSlider(sliderId: string, labelId: string, solved: string | 0): void {
  const slider = document.getElementById(sliderId) as HTMLInputElement | null
  if (!slider || !isUsable(solved)) return
  slider.value = String(solved)
  t(labelId, Number(solved).toFixed(1))
}

/** Writes the solved box into the design and simulates it. The built port length is the builder's to enter. */
export function applyReverseToDesigner(): void {
  if (isMultiWay()) {
    toast(tr('rev_mw_active_single_box_only'))
    return
  }
  const { Vb, Fb, portDiam, boxType } = revResult
  if (!isUsable(Vb)) {
    toast('Run solver first — drag handles to set target response')
    return
  }
  setSlider('boxVolume', 'volLabel', Vb)
  setSlider('tuningFreq', 'fbLabel', Fb)
  setSlider('portDiam', 'portDiamLabel', portDiam)
  const type = document.getElementById('boxType') as HTMLSelectElement | null
  if (type) type.value = boxType
  onBoxTypeChange()
  // The simulation takes its volume from the chamber records, which must know the new box first.
  page.refreshChamberVolumeState?.()
  runSimulation()
  page.updateArray?.()
  toast('✅ Reverse design applied! Parameters updated and simulation running…')
  switchView('simulation', viewButton('simulation'))
}

/** Hangs the solved line of cabinets, built from the current design, in the Array workspace. */
export function applyBeamSteeringToArray(): void {
  const { Array3D } = neighbours
  if (!Array3D) {
    toast(tr('rev_array_not_ready'))
    return
  }
  const { beamWidth, N, splay } = beamResult
  try {
    Array3D.refreshQuorselModel?.()
    const { name } = Array3D.addSpeaker({
      model: 'quorsel',
      name: `Beam ${beamWidth}° (${N}x)`,
      elementCount: N,
      // Without splays the workspace aims the cabinets itself.
      splaysDeg: Number(splay) > 0 ? Array(N - 1).fill(Number(splay)) : [],
    })
    toast(
      `✓ Array group "${name}" dibuat: ${N} kabinet, splay ${splay}°/kabinet. Buka tab Array untuk atur posisi.`,
    )
  } catch (error) {
    alert(`Gagal menerapkan ke Array: ${messageOf(error)}${tr('rev_apply_array_run_sim_hint')}`)
  }
}

const published = publish({ applyReverseToDesigner, applyBeamSteeringToArray })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}
