import { clamp } from '../../../core/numbers'
import type { ArrayProject } from '../../array/model/array-project'
import { newSpeaker } from '../../array/model/default-project'
import { PROJECT_CABINET } from '../../array/model/loudspeakers/loudspeaker-catalogue'
import { autoSplay } from '../../array/model/splay'
import { switchView, viewButton } from '../../shell/frame/views'
import { isEnglish, tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { page, publish } from '../../shell/page'
import { t, toast } from '../../shell/page-helpers'
import { onBoxTypeChange, onPortShapeChange } from '../box-form'
import { isMultiWayActive } from '../form-values'
import { updateArray } from '../line-array-reference/main'
import { isSimulated, runSimulation, simData, simulationFailure } from '../simulation'
import { beamResult, updateBeamResult } from './beam-editor'
import { revResult } from './inverse-solver'
import { otherBox } from './other-box'
import type { ReverseResult } from './solved-box'

/** Senseless driver data can end in a figure that is none. */
const isUsable = (figure: string | 0) => Number(figure) > 0 && Number.isFinite(Number(figure))

/** The slider takes what its range allows. Returns what it holds when that is not what was solved, else nothing. */
function setSlider(sliderId: string, labelId: string, solved: string | 0): number | undefined {
  const slider = document.getElementById(sliderId) as HTMLInputElement | null
  if (!slider || !isUsable(solved)) return undefined
  const held = clamp(Number(solved), Number(slider.min), Number(slider.max))
  slider.value = String(held)
  // It holds whole steps only, and what it holds is simulated.
  t(labelId, Number(slider.value).toFixed(1))
  return held === Number(solved) ? undefined : held
}

/** Writes the box into the sliders, and names every value that one of them had to limit. */
function setSliders({ Vb, Fb, portDiam }: ReverseResult): string[] {
  const sliders = [
    ['boxVolume', 'volLabel', Vb, 'volume', 'L'],
    ['tuningFreq', 'fbLabel', Fb, 'tuning', 'Hz'],
    ['portDiam', 'portDiamLabel', portDiam, isEnglish() ? 'port diameter' : 'diameter port', 'cm'],
  ] as const
  return sliders.flatMap(([sliderId, labelId, solved, name, unit]) => {
    const held = setSlider(sliderId, labelId, solved)
    if (held === undefined) return []
    const group = sliderId === 'boxVolume'
    return isEnglish()
      ? `${name} limited to ${held} ${unit} (solved: ${solved} ${unit}${group ? ', which a driver group can have' : ''})`
      : `${name} dibatasi ${held} ${unit} (hasil solver: ${solved} ${unit}${group ? ', bisa untuk grup driver' : ''})`
  })
}

/** The solved diameter is that of a single round port. */
function setOneRoundPort(): void {
  for (const [id, value] of Object.entries({ portCount: '1', slotPortW: '0' })) {
    const field = document.getElementById(id) as HTMLInputElement | null
    if (field) field.value = value
  }
  onPortShapeChange()
}

/** Writes the solved box into the design and simulates it. The built port length is the builder's to enter. */
async function applyReverseToDesigner(): Promise<void> {
  if (isMultiWayActive()) {
    toast(tr('rev_mw_active_single_box_only'))
    return
  }
  const solved = revResult
  if (!isUsable(solved.Vb)) {
    toast('Run solver first — drag handles to set target response')
    return
  }
  const limited = setSliders(solved)
  if (isUsable(solved.portDiam)) setOneRoundPort()
  const type = document.getElementById('boxType') as HTMLSelectElement | null
  if (type) type.value = solved.boxType
  onBoxTypeChange()
  // The simulation takes its volume from the chamber records, which must know the new box first.
  page.refreshChamberVolumeState?.()
  const simulation = runSimulation()
  updateArray()
  const limits =
    limited.length > 0 ? ` ⚠ ${isEnglish() ? 'Out of range' : 'Di luar rentang'}: ${limited.join(', ')}.` : ''
  toast(`✅ Reverse design applied! Parameters updated and simulation running…${limits}`)
  switchView('simulation', viewButton('simulation'))

  await simulation
  const failure = simulationFailure()
  if (failure)
    toast(`${isEnglish() ? '⚠ The box was not simulated: ' : '⚠ Box tidak tersimulasi: '}${failure}`)
  // An edit in the meantime has asked for yet another box.
  if (!isSimulated() || !simData) return
  const other = otherBox(solved, simData.metrics, isEnglish())
  if (other) toast(other + limits)
}

/** m above the floor, where flown arrays hang until they are moved */
const RIGGING = { x: 0, y: 9, z: 0 }

/** The tilt at which the top cabinet looks at the farthest listener, degrees. */
function aimIn(venue: ArrayProject): number {
  const top = newSpeaker(0, '', PROJECT_CABINET, { ...RIGGING, n: 1 })
  autoSplay(top, venue)
  return top.tilt
}

/** Hangs the solved line of cabinets, built from the current design, in the Array workspace. */
function applyBeamSteeringToArray(): void {
  const { Array3D } = page
  if (!Array3D) {
    toast(tr('rev_array_not_ready'))
    return
  }
  try {
    Array3D.refreshQuorselModel()
    // The cabinet may be another than when the view was opened.
    updateBeamResult()
    const { beamWidth, N, splay } = beamResult
    const { name } = Array3D.addSpeaker({
      ...RIGGING,
      model: PROJECT_CABINET,
      name: `Beam ${beamWidth}° (${N}x)`,
      elementCount: N,
      tiltDeg: aimIn(Array3D.getRawProject()),
      splaysDeg: Array(N - 1).fill(Number(splay)),
    })
    toast(
      `✓ Array group "${name}" dibuat: ${N} kabinet, splay ${splay}°/kabinet. Buka tab Array untuk atur posisi.`,
    )
  } catch (error) {
    alert(`Gagal menerapkan ke Array: ${messageOf(error)}${tr('rev_apply_array_run_sim_hint')}`)
  }
}

const published = publish({ applyReverseToDesigner, applyBeamSteeringToArray })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
