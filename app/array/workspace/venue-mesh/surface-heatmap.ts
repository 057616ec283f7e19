import { messageOf } from '../../../shell/message-of'
import { t } from '../../../shell/page-helpers'
import { inTurns } from '../../../shell/timing/in-turns'
import { wait } from '../../../shell/timing/wait'
import { scaleTopFor } from '../../model/maps/map-colours'
import { ELS } from '../active-speakers'
import { scaleTop } from '../maps/coverage-maps'
import { mapSettings } from '../maps/map-bar'
import { P } from '../project-store'
import { provide } from '../redraw'
import { sceneReport } from '../scene-report'
import { clearMeshHeatmapRender, countDots, showDots } from './heatmap-dots'
import { occlusionBy } from './occlusion'
import { sampleVenueMeshSurface } from './surface-points'
import { predictSurface, type SurfaceRun, type SurfaceSamples, samplesAt } from './surface-prediction'
import { type VenueMesh, venueMeshState } from './venue-mesh'

/** A burst of edits gives one pass. */
const QUIET_MS = 120

interface MeshHeatmapState {
  enabled: boolean
  /** Wanted number of points. */
  density: number
  /** A pass is running. */
  computing: boolean
  /** Another one was asked for meanwhile. */
  pendingRerun: boolean
  /** Rays that the last pass cast. */
  lastRaycastCount: number
  /** Duration and points of the last pass that was completed. */
  lastMs: number
  lastCount: number
}

/** null until the heatmap is switched on for the first time. */
let meshHeatmapState: MeshHeatmapState | null = null

/** The points outlive a pass; they belong to one place of the mesh. */
let samples: (SurfaceSamples & { pose: VenueMesh['pose'] }) | null = null

/** What the dots show; null from the beginning of a pass to its end. */
let shown: { points: SurfaceSamples['points']; levels: Float64Array } | null = null
/** Top of their colour scale in dB, which is that of the maps after the same edit. */
let top = 0

export const showStatus = (text: string) => t('a3d-meshHeatmapStatus', text)

export function switchOnMeshHeatmap(density: number): void {
  meshHeatmapState ??= {
    enabled: false,
    density,
    computing: false,
    pendingRerun: false,
    lastRaycastCount: 0,
    lastMs: 0,
    lastCount: 0,
  }
  meshHeatmapState.enabled = true
  computeMeshHeatmap()
}

export function switchOffMeshHeatmap(): void {
  if (meshHeatmapState) meshHeatmapState.enabled = false
  clearMeshHeatmap()
}

export function setMeshHeatmapDensity(density: number): void {
  if (!meshHeatmapState) return
  meshHeatmapState.density = density
  computeMeshHeatmap()
}

/** Removes the dots and forgets the points. */
export function clearMeshHeatmap(): void {
  clearMeshHeatmapRender()
  samples = shown = null
  showStatus('')
}

let meshHeatmapT: ReturnType<typeof setTimeout> | undefined

function scheduleMeshHeatmap(): void {
  if (!meshHeatmapState?.enabled) return
  clearTimeout(meshHeatmapT)
  meshHeatmapT = setTimeout(() => {
    meshHeatmapT = undefined
    computeMeshHeatmap()
  }, QUIET_MS)
}

/** Levels of a former edit keep their scale until the pass that is asked for: they would flicker. */
function recolourMeshHeatmap(): void {
  const isOutdated = meshHeatmapT !== undefined || meshHeatmapState?.pendingRerun
  if (isOutdated || top === scaleTop) return
  top = scaleTop
  if (shown) showDots(shown.points, shown.levels, top)
}

/** One pass at a time: however often this is called during one, a single further pass follows. */
export async function computeMeshHeatmap(): Promise<void> {
  const state = meshHeatmapState
  if (!state?.enabled) return
  state.pendingRerun = true
  if (state.computing) return
  state.computing = true
  while (state.pendingRerun) {
    state.pendingRerun = false
    await paintSurface(state).catch(error => {
      console.error('[Array3D] surface heatmap failed:', error)
      showStatus(`Gagal menghitung: ${messageOf(error)}`)
    })
  }
  state.computing = false
}

async function paintSurface(state: MeshHeatmapState): Promise<void> {
  const mesh = venueMeshState
  if (!state.enabled || !mesh) return
  const began = performance.now()
  shown = null
  top = scaleTop
  const { pose } = mesh
  const { density } = state
  const isOvertaken = () => !state.enabled || venueMeshState?.pose !== pose || state.density !== density

  const castRay = await occlusionBy(mesh)
  if (isOvertaken()) return
  if (samples?.pose !== pose || samples.points.x.length !== density) {
    showStatus('Sampling permukaan…')
    await wait()
    if (isOvertaken()) return
    samples = { pose, ...samplesAt(sampleVenueMeshSurface(mesh.object3d.geometry, pose, density)) }
  }
  const { points } = samples
  if (points.x.length === 0) return showStatus('Tidak ada permukaan terdeteksi di model.')

  state.lastRaycastCount = 0
  const run: SurfaceRun = {
    elements: ELS,
    walls: P.walls,
    settings: mapSettings(),
    isBlocked: (source, point) => {
      state.lastRaycastCount += 1
      return castRay(source, point)
    },
  }
  const levels = new Float64Array(density)
  if (!(await inTurns(predictSurface(samples, run, levels), showStatus, isOvertaken))) return
  shown = { points, levels }
  showDots(points, levels, top)
  state.lastMs = performance.now() - began
  state.lastCount = density
  const count = density.toLocaleString('id-ID')
  const loudest = scaleTopFor(levels.reduce((loudest, level) => Math.max(loudest, level)))
  showStatus(`${count} titik dalam ${Math.round(state.lastMs)} ms (${loudest} dB maks)`)
}

provide({ scheduleMeshHeatmap, recolourMeshHeatmap })

sceneReport.meshHeatmap = () =>
  meshHeatmapState && {
    ...meshHeatmapState,
    occlusionSig: samples?.occlusionSig ?? null,
    pointCount: countDots(),
  }
