import { messageOf } from '../../../shell/message-of'
import { t } from '../../../shell/page-helpers'
import { inTurns } from '../../../shell/timing/in-turns'
import { type CoveragePlane, coveragePlanes, loudestOn } from '../../model/maps/coverage-planes'
import { scaleTopFor } from '../../model/maps/map-colours'
import type { LevelGrid } from '../../model/maps/map-picture'
import { ELS, rebuildEls } from '../active-speakers'
import { P } from '../project-store'
import { provide, redraw } from '../redraw'
import {
  forgetOtherPlanes,
  isSketched,
  type MapRun,
  paintPlane,
  predictInFull,
  predictPlane,
} from './coverage-painter'
import { drawLegend } from './map-legend'
import { fixedScaleTop, showGridIsobar } from './map-scale'

/** A burst of edits gives one computation. */
const QUIET_MS = 60
/** Top of the last maps' colour scale in dB, 0 before there is one. */
export let scaleTop = 0
/** The loudest level in the audience of those maps, dB. */
let loudestSeat = -Infinity

// Every request starts a new generation, which ends a run in progress at its next pause.

let mapT: ReturnType<typeof setTimeout> | 0 = 0
let mapGen = 0
let mapRuns = 0
let hasComputedMap = false
let announceMap: () => void

export const firstMap = new Promise<void>(resolve => {
  announceMap = resolve
})

/** Asks for new maps, 60 ms after the last call. */
export function scheduleMap(): void {
  mapGen += 1
  clearTimeout(mapT)
  t('a3d-busy', 'Menghitung…')
  mapT = setTimeout(() => {
    mapT = 0
    mapRuns += 1
    computeMap().finally(() => {
      mapRuns -= 1
    })
  }, QUIET_MS)
  redraw.scheduleMeshHeatmap()
}

/** Asks for the first maps, unless there are some or they are on their way. */
export function ensureMap(): void {
  if (!hasComputedMap && mapT === 0 && mapRuns === 0) scheduleMap()
}

async function computeMap(): Promise<void> {
  try {
    await computeMapInner()
  } catch (error) {
    console.error('[Array3D] computeMap failed:', error)
    t('a3d-busy', `Gagal menghitung: ${messageOf(error)}`)
  }
}

async function computeMapInner(): Promise<void> {
  mapGen += 1
  const generation = mapGen
  rebuildEls()
  redraw.checkSubDesign()
  redraw.checkGroupDesign()
  const elements = ELS
  const planes = coveragePlanes(P)
  const complete = await inTurns(
    paintMaps({ planes, elements, walls: P.walls, withContours: showGridIsobar }),
    progress => t('a3d-busy', progress),
    () => generation !== mapGen,
  )
  if (!complete) return
  hasComputedMap = true
  showBesideMaps()
  t('a3d-busy', elements.length > 0 ? '' : 'Semua speaker dimatikan.')
  redraw.requestRender()
  announceMap()
}

function showBesideMaps(): void {
  drawLegend(scaleTop, loudestSeat)
  redraw.recolourMeshHeatmap()
  redraw.drawResp()
}

/** In a very large venue everything shows the edit first, and the maps get their finest detail after that. */
function* paintMaps(run: MapRun) {
  forgetOtherPlanes(run.planes)
  yield* paintPlanes(run, predictPlane)
  if (!run.planes.some(isSketched)) return
  showBesideMaps()
  yield* paintPlanes(run, predictInFull)
}

/** A plane shows its new map as soon as that is done. When the run is overtaken, the others keep the old one. */
function* paintPlanes(run: MapRun, predict: typeof predictPlane) {
  // One colour is one level on every plane. Only where the loudest sets the scale do all have to wait for it.
  const predicted = new Map<CoveragePlane, LevelGrid>()
  if (fixedScaleTop === null) {
    for (const plane of run.planes) predicted.set(plane, yield* predict(plane, run))
  }
  const top = fixedScaleTop ?? scaleTopFor(loudestIn(predicted))
  for (const plane of run.planes) {
    const levels = predicted.get(plane) ?? (yield* predict(plane, run))
    predicted.set(plane, levels)
    yield* paintPlane(plane, levels, top, run)
    scaleTop = top
    redraw.showMap(plane.key)
  }
  loudestSeat = loudestIn(predicted)
}

/** The stage doesn't count: its monitors would take the colours from the audience. */
function loudestIn(predicted: ReadonlyMap<CoveragePlane, LevelGrid>): number {
  const seats = [...predicted].filter(([{ key }]) => key !== 'stage')
  return Math.max(...seats.map(([plane, levels]) => loudestOn(plane, levels)))
}

provide({ scheduleMap })
