/*
 * Connects the page's fields and buttons to the imported model of the venue. A picked file goes
 * through `importVenueMesh`, after which the model is made visible, the fields are filled from
 * `venueMeshState` and the heatmap starts afresh. From then on data runs the other way: an edited
 * field goes through `place` into that shared state, and the transform is applied from there.
 * Without a model an edit changes nothing but the fields.
 */
import { listen } from '../../../shell/input/fields'
import { messageOf } from '../../../shell/message-of'
import { g, t } from '../../../shell/page-helpers'
import { onFilePicked } from '../../../shell/storage/picked-file'
import { forgetHeatmap } from './heatmap-controls'
import { importVenueMesh } from './import-venue-mesh'
import { type Placement, typedScale } from './placement'
import { clearMeshHeatmap, computeMeshHeatmap } from './surface-heatmap'
import {
  applyVenueMeshTransform,
  isVenueMeshVisible,
  removeVenueMesh,
  setVenueMeshVisible,
  venueMeshState,
} from './venue-mesh'

const SLIDER = 'a3d-venueMeshScale'
const SCALE = 'a3d-venueMeshScaleNum'
const LARGEST_ON_SLIDER = 100
const FIELDS = {
  'a3d-venueMeshOffsetX': 'offsetX',
  'a3d-venueMeshOffsetY': 'offsetY',
  'a3d-venueMeshOffsetZ': 'offsetZ',
  'a3d-venueMeshRotY': 'rotationY',
} satisfies Record<string, keyof Placement>

function show(id: string, value: number): void {
  const field = document.getElementById(id) as HTMLInputElement | null
  if (field) field.value = String(value)
}

/**
 * Merges into the one shared state object, so that fields not named in `changes` keep their
 * values.
 */
function place(changes: Partial<Placement>): void {
  if (!venueMeshState) return
  Object.assign(venueMeshState, changes)
  applyVenueMeshTransform()
}

/** A large model takes seconds. */
function showBusy(busy: boolean): void {
  const note = document.getElementById('a3d-venueMeshBusy')
  if (note) note.hidden = !busy
}

// Import

/** What there is to do with a model shows only while there is one. */
function showControls(): void {
  for (const id of ['a3d-venueMeshControls', 'a3d-toggleVenueMeshVisibility', 'a3d-removeVenueMesh']) {
    const control = document.getElementById(id)
    if (control) control.hidden = !venueMeshState
  }
  if (!venueMeshState) return
  t('a3d-venueMeshName', venueMeshState.fileName)
  // As many digits as the field has room for.
  showScale(Number(venueMeshState.scale.toPrecision(5)))
  for (const [id, key] of Object.entries(FIELDS)) show(id, venueMeshState[key])
}

/**
 * The slider ends at 100 but the number field doesn't: a scale of 250 puts the slider at 100 and
 * still reads 250 beside it.
 */
function showScale(scale: number): void {
  show(SLIDER, Math.min(LARGEST_ON_SLIDER, scale))
  show(SCALE, scale)
}

function showVisible(visible: boolean): void {
  setVenueMeshVisible(visible)
  t('a3d-toggleVenueMeshVisibilityLabel', visible ? 'Sembunyikan Model 3D' : 'Tampilkan Model 3D')
}

async function takeFile(file: File): Promise<void> {
  showBusy(true)
  try {
    // The note goes as soon as the import settles, so on a failure it is hidden before `alert`
    // holds up the page.
    await importVenueMesh(file).finally(() => showBusy(false))
    showVisible(true)
    showControls()
    // Points of the former model must go first. The call after it returns at once while the
    // heatmap is off.
    clearMeshHeatmap()
    computeMeshHeatmap()
  } catch (error) {
    alert(`Model 3D tidak dapat dimuat: ${messageOf(error)}`)
  }
}
onFilePicked('a3d-venueMeshFile', takeFile)

listen('a3d-toggleVenueMeshVisibility', 'click', () => showVisible(!isVenueMeshVisible()))
listen('a3d-removeVenueMesh', 'click', () => {
  removeVenueMesh()
  forgetHeatmap()
  showControls()
})

// Placement

listen(SLIDER, 'input', () => {
  show(SCALE, Number(g(SLIDER)))
  place({ scale: Number(g(SLIDER)) })
})
listen(SCALE, 'change', () => {
  // The text may count as something else, so the result is written back: an empty field becomes 1,
  // and -3 becomes 0.001.
  const scale = typedScale(g(SCALE))
  showScale(scale)
  place({ scale })
})
// Text that is no number counts as 0, though the field keeps what was typed.
for (const [id, key] of Object.entries(FIELDS))
  listen(id, 'change', () => place({ [key]: Number(g(id)) || 0 }))
