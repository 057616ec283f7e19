/*
 * Runs the switch and the density field of the heatmap on the venue model. A change of the switch
 * first passes the checks for a loaded model and a usable library, and on touch devices a
 * question, before the heatmap goes on. A refusal clears the box again, so that it shows what
 * really happened.
 */
import { clamp } from '../../../../core/numbers'
import { coarsePointer } from '../../../display/coarse-pointer'
import { isPhoneBuild } from '../../../shell/boot/phone-build'
import { tr } from '../../../shell/i18n/tr'
import { whyCodeIsMissing } from '../../../shell/server/fetched-code'
import { isServerAway } from '../../../shell/server/outage'
import { meshHeatmapSupported } from './occlusion'
import {
  setMeshHeatmapDensity,
  showStatus,
  switchOffMeshHeatmap,
  switchOnMeshHeatmap,
} from './surface-heatmap'
import { venueMeshState } from './venue-mesh'

const FEWEST = 200
const MOST = 40_000
const USUAL = 4000
/** Touch devices start with fewer. */
const USUAL_ON_TOUCH = 1500

const row = document.getElementById('a3d-meshHeatmapRow')
const warning = document.getElementById('a3d-meshHeatmapDeviceWarn')
const enable = document.getElementById('a3d-meshHeatmapEnable') as HTMLInputElement | null
const density = document.getElementById('a3d-meshHeatmapDensity') as HTMLInputElement | null

/**
 * Empty, unreadable or 0 gives the usual 4000; otherwise 50 becomes 200 and 90000 becomes 40000.
 */
const typedDensity = () => clamp(Math.round(Number(density?.value)) || USUAL, FEWEST, MOST)

function updateMeshHeatmapAvailability(): void {
  if (row) row.hidden = isPhoneBuild
  if (warning) warning.hidden = !coarsePointer
  // Only ever lowers the number: 4000 becomes 1500, 800 stays.
  if (density && coarsePointer)
    density.value = String(Math.min(Number(density.value) || USUAL, USUAL_ON_TOUCH))
}

async function takeSwitch(box: HTMLInputElement): Promise<void> {
  const refuse = (reason: string) => {
    box.checked = false
    showStatus(reason)
  }
  if (!venueMeshState) return refuse('Import model 3D dulu.')
  // The switch may be pressed again while the library loads.
  const isWanted = box.checked
  if (!(await meshHeatmapSupported()))
    return refuse(isServerAway() ? 'Library BVH gagal dimuat (cek koneksi).' : whyCodeIsMissing())
  // The question comes up only for switching on, and only on touch devices.
  const isAgreed = isWanted && (!coarsePointer || confirm(tr('mesh_heatmap_mobile_confirm')))
  if (isAgreed) return switchOnMeshHeatmap(typedDensity())
  // Reached by a "no" to the question or by switching off; only the "no" has a tick to take back.
  if (isWanted) box.checked = false
  switchOffMeshHeatmap()
}

/** With the model goes its heatmap. */
export function forgetHeatmap(): void {
  if (enable) enable.checked = false
  switchOffMeshHeatmap()
}

updateMeshHeatmapAvailability()
enable?.addEventListener('change', () => takeSwitch(enable))
density?.addEventListener('change', () => {
  // Writes the corrected number back, so the field shows the density in use. Setting it by script
  // fires no further `change`.
  density.value = String(typedDensity())
  setMeshHeatmapDensity(typedDensity())
})
