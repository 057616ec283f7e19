import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { fittedBrace } from '../../../core/geometry/interior/brace-cut'
import {
  type Axis,
  courseOf,
  LENGTH_FIELD,
  type Place,
  placeOf,
  spanOf,
} from '../../../core/geometry/interior/element-place'
import { isTransverse, thicknessOf } from '../../../core/geometry/interior/panel-record'
import { cutFace } from '../../../core/geometry/interior/shelf-cut'
import { endsInPlan } from '../../../core/geometry/interior/shelf-in-plan'
import { NOT_IN_DIVIDER, panelAt } from '../../../core/geometry/openings'
import { boundsOf, type Point } from '../../../core/geometry/outline'
import { rect, within } from '../../../core/geometry/rect'
import { directionOf } from '../../../core/geometry/segment-chain'
import { clamp, storedNumber, storedSize } from '../../../core/numbers'
import { type BuiltPort, markedPort, standingPlace } from '../../design/built-port'
import {
  colorOr,
  type Line,
  line,
  type Pen,
  paintDisc,
  paintRect,
  rectAbout,
  stroke,
  strokeSegments,
  tracePolygon,
  traceRect,
} from '../../display/ink'
import { drawnCabinet, drawnElements } from '../drawn-cabinet'
import { annotate, drawCenterCross, hiddenEdge, INK, visibleEdge } from './drafting'
import { isLayerShown } from './layers'

/** One of the sheet's views as an element sees it. */
interface Projection {
  ctx: Pen
  view: 'top' | 'front' | 'side'
  bd: BoxDims
  /** px per mm */
  s: number
  at(place: Place): Point
}

type Painter = (on: Projection, element: DesignElement) => void

const PANEL = '#2a4'
const DASHED = [4, 2]
const FAULT = '#c62828'

/** Draws the designer's elements at their true places and sizes into a view's cavity. */
export function drawDesignerElementsOverlay(
  ctx: Pen,
  view: Projection['view'],
  ox: number,
  oy: number,
  width: number,
  height: number,
  bd: BoxDims,
  s: number,
): void {
  const cavity = rect(ox, oy, width, height)
  const at = ({ nx, ny, nz }: Place) =>
    within(cavity, view === 'side' ? nz : nx, view === 'top' ? nz : 1 - ny)
  for (const element of drawnElements()) {
    if (isLayerShown(element.type)) PAINTERS.get(element.type)?.({ ctx, view, bd, s, at }, element)
  }
}

/** The ends of a shelf in plan, in mm from the left inner wall and the baffle, as the designer has them. */
export function dividerSegmentMm(shelf: DesignElement, bd: BoxDims) {
  const ends = endsInPlan(shelf, bd).map(({ x, y }) => ({ x, z: y }))
  const [p1, p2] = isTransverse(shelf) ? ends : ends.reverse()
  return { p1, p2, thick: thicknessOf(shelf) }
}

function join({ ctx, at }: Projection, from: Place, to: Place, pen: Line): void {
  const [a, b] = [at(from), at(to)]
  strokeSegments(ctx, [[a.x, a.y, b.x, b.y]], pen)
}

const atMidHeight = ({ iW, iD }: BoxDims, x: number, z: number): Place => ({
  nx: x / iW,
  ny: 0.5,
  nz: z / iD,
})

const drawShelf: Painter = ({ ctx, view, bd, s, at }, shelf) => {
  const corners = cutFace(shelf, bd).map(at)
  if (!corners.length || (view !== 'top' && isTransverse(shelf))) return
  const { minX, minY, maxX, maxY } = boundsOf(corners)
  tracePolygon(ctx, corners)
  if (view === 'top') stroke(ctx, line(PANEL, clamp(thicknessOf(shelf) * s, 1, 4)))
  else if (maxX - minX > 1) stroke(ctx, hiddenEdge(1))
  // Edge-on, the dashes of both sides would fill each other's gaps.
  else strokeSegments(ctx, [[minX, minY, minX, maxY]], hiddenEdge(1))
}

const drawBrace: Painter = (on, element) => {
  const brace = fittedBrace(element, on.bd)
  const pen = line('#8B6914', { top: 1, front: 1.2, side: 2.5 }[on.view], DASHED)
  const [a, b] = [0, 1].map(end =>
    on.at({ ...placeOf(brace), nx: spanOf(brace, 'x')[end], nz: spanOf(brace, 'z')[end] }),
  )
  if (on.view === 'top') paintRect(on.ctx, rect(a.x, a.y, b.x - a.x, b.y - a.y), { line: pen })
  else strokeSegments(on.ctx, [[a.x, a.y, b.x, b.y]], pen)
}

const drawHornWing: Painter = (on, { frontXmm, rearXmm, rearZmm }) => {
  // A canvas draws nothing to a point that is not a number.
  const [frontX, rearX, rearZ] = [frontXmm, rearXmm, rearZmm].map(mm => storedNumber(mm, Number.NaN))
  const pen = line(PANEL, 1.6, on.view === 'top' ? undefined : DASHED)
  join(on, atMidHeight(on.bd, frontX, 0), atMidHeight(on.bd, rearX, rearZ), pen)
}

/** px, more than any view measures. */
const FAR = 2000

/** In the plan a round symbol ends at the baffle's face: it would cross the title and the width above it. */
const behindBaffle =
  (painter: Painter): Painter =>
  (on, element) => {
    const { ctx, view, bd, s } = on
    ctx.save()
    if (view === 'top') {
      traceRect(ctx, rect(0, on.at({ nx: 0, ny: 1, nz: 0 }).y - bd.T * s, FAR, FAR))
      ctx.clip()
    }
    painter(on, element)
    ctx.restore()
  }

const drawDriver: Painter = ({ ctx, view, s, at }, driver) => {
  const Sd = driver.type === ET.DRIVER ? drawnCabinet().Sd : storedSize(driver.sdCm2, 530)
  const centre = at(placeOf(driver))
  const r = Math.max(2, coneRadiusMm(Sd) * s)
  if (view === 'top') paintDisc(ctx, centre, r, { line: hiddenEdge() })
  else {
    for (const share of [1, 0.6]) paintDisc(ctx, centre, share * r, { line: visibleEdge(1.2) })
    paintDisc(ctx, centre, 0.15 * r, { fill: INK })
  }
  drawCenterCross(ctx, centre.x, centre.y, r + 8)
  const isOfBandpass = driver.type === ET.DRIVER && drawnCabinet().boxType === 'bandpass'
  if (view === 'front' && isOfBandpass && panelAt(placeOf(driver).nz) !== 'inner')
    annotate(ctx, NOT_IN_DIVIDER, { x: centre.x, y: centre.y - 0.3 * r }, FAULT)
}

/** A round port is a circle in every view, a slot the rectangle that it fills. One that isn't simulated is left out. */
const drawPort: Painter = (on, element) => {
  const { ctx, view, s, at } = on
  const port = element.type === ET.PORT ? drawnCabinet().port : markedPort({ portDiamCm: 10, ...element })
  if (!port) return
  const centre = at(standingPlace(element, port, on.bd))
  const look = { line: { ...(view === 'top' ? hiddenEdge() : visibleEdge(1.2)), color: '#7c4dff' } }
  const r = Math.max(2, (port.height / 2) * s)
  if (port.isSlot) paintRect(ctx, slotIn(on, element, port, centre), look)
  else paintDisc(ctx, centre, r, look)
  drawCenterCross(ctx, centre.x, centre.y, r + 6)
}

/** The cabinet's axes to the right and downwards. */
const AXES = { top: ['x', 'z'], front: ['x', 'y'], side: ['z', 'y'] } as const

/** It runs from its mouth away from the nearer wall, and no further than through the other one. */
function slotIn({ view, bd, s }: Projection, element: DesignElement, port: BuiltPort, mouth: Point) {
  const { width, height, length = 0 } = port
  const { axis: along, direction } = courseOf(element)
  const extent = {
    x: width,
    y: height,
    z: width,
    [along]: Math.min(10 * length, bd[LENGTH_FIELD[along]] + bd.T),
  }
  const [w, h] = AXES[view].map(axis => s * extent[axis])
  const toMiddle = (axis: Axis, size: number) => (axis === along ? (direction * size) / 2 : 0)
  const [across, down] = AXES[view]
  return rectAbout({ x: mouth.x + toMiddle(across, w), y: mouth.y + toMiddle(down, h) }, w, h)
}

const drawHorn: Painter = ({ ctx, view, s, at }, horn) => {
  const centre = at(placeOf(horn))
  const [width, height] = [storedSize(horn.mouthWidthMm, 200) * s, storedSize(horn.mouthHeightMm, 150) * s]
  const look = { line: line('#ff9f43', 1.2) }
  if (view === 'side') paintDisc(ctx, centre, Math.max(4, height / 2), look)
  else paintRect(ctx, rectAbout(centre, width, view === 'top' ? 16 : height), look)
}

const colorOf = ({ color }: DesignElement) => colorOr(color, '#00b8a0')

/** As the cube of its volume. */
const drawChamber: Painter = ({ ctx, s, at }, chamber) => {
  const centre = at(placeOf(chamber))
  const side = Math.max(6, Math.cbrt(Math.max(0.05, storedNumber(chamber.volumeL) || 5) * 1e6) * s)
  paintRect(ctx, rectAbout(centre, side, side), { line: line(colorOf(chamber), 1.2, [3, 2]) })
  const note = `${chamber.label ?? ''} (${storedNumber(chamber.volumeL)}L)`
  annotate(ctx, note, { x: centre.x, y: centre.y - side / 2 - 4 }, colorOf(chamber))
}

/** Its marker is its middle. An end beyond a wall is held on that wall. */
const drawDuct: Painter = (on, duct) => {
  const { ctx, view, bd, s } = on
  const middle = placeOf(duct)
  const length = storedNumber(duct.lengthMm)
  const way = directionOf(storedNumber(duct.azimuthDeg), storedNumber(duct.elevationDeg))
  const [start, end] = [-length / 2, length / 2].map(mm => ({
    nx: clamp(middle.nx + (mm * way.x) / bd.iW, 0, 1),
    ny: clamp(middle.ny + (mm * way.y) / bd.iH, 0, 1),
    nz: clamp(middle.nz + (mm * way.z) / bd.iD, 0, 1),
  }))
  const width = Math.max(1.5, Math.sqrt(storedSize(duct.areaCm2, 40)) * s * 0.5)
  join(on, start, end, line(colorOf(duct), width, view === 'top' ? undefined : DASHED))
  const { x, y } = on.at(middle)
  annotate(ctx, `${duct.label ?? ''} (${length}mm)`, { x, y: y - 6 }, colorOf(duct))
}

/** The other kinds have no drawing on the sheet. */
const PAINTERS = new Map<string, Painter>([
  [ET.V_SHELF, drawShelf],
  [ET.H_BRACE, drawBrace],
  ['horn_wing', drawHornWing],
  [ET.DRIVER, behindBaffle(drawDriver)],
  [ET.GROUP_DRIVER, behindBaffle(drawDriver)],
  [ET.PORT, behindBaffle(drawPort)],
  [ET.GROUP_PORT, behindBaffle(drawPort)],
  [ET.GROUP_HORN, drawHorn],
  [ET.GROUP_DUCT, (on, marker) => (marker.segType === 'chamber' ? drawChamber : drawDuct)(on, marker)],
])
