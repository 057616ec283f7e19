import { type DesignElement, ET, type PlanPoint } from '../../../contract/design-element'
import { fittedBrace } from '../../../core/geometry/interior/brace-cut'
import { type Axis, atShare, isWithin } from '../../../core/geometry/interior/element-place'
import {
  freeEndsOf,
  freeOutlineOf,
  isTransverse,
  turnInRadians,
} from '../../../core/geometry/interior/panel-record'
import { turnedPoint } from '../../../core/geometry/interior/shelf-in-plan'
import type { Rect } from '../../../core/geometry/outline'
import { distanceToEdge, holds, type Point } from '../../../core/geometry/outline'
import { getSymbolHitRadius, getSymbolHitRect } from '../../symbols/registry'
import { type GeomCtx, geomCtxOf, type Sheet, toCanvas } from '../../symbols/sheet/mapping'
import { drawnSpan } from '../../symbols/sheet/spans'
import { hasAnchor, iconAnchors, rendererOf, symbolViewOf } from './symbol-choice'

/** How near a press must come to a panel's centre line, canvas px at every pixel ratio. */
const LINE_TOLERANCE = 14
/** The score of what isn't hit. The lowest score wins. */
const MISS = Infinity

const PRECISE_KINDS: string[] = [ET.PORT, ET.GROUP_PORT, ET.DRIVER, ET.GROUP_DRIVER]

/** These win over the panels on which they sit, whatever the scores. */
export const isPreciseMarkerType = (type: string) => PRECISE_KINDS.includes(type)

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

export const onPlanSheet = (sheet: Sheet, { nx, nz }: PlanPoint) => toCanvas(sheet, { nx, ny: 0.5, nz })

/** The element that a press designates. Among equals it is the one drawn last. */
export function elementAt(
  sheet: Sheet,
  elements: readonly DesignElement[],
  press: Point,
): DesignElement | null {
  const candidates = elements.filter(el => sheet.view !== 'back' || rendererOf(el, 'back')).reverse()
  const best = (among: DesignElement[]) => {
    const scores = among.map(el => scoreOf(sheet, el, press))
    const lowest = Math.min(...scores)
    return lowest < MISS ? among[scores.indexOf(lowest)] : null
  }
  return (
    candidates.find(el => isInFreeBrace(sheet, el, press)) ??
    best(candidates.filter(({ type }) => isPreciseMarkerType(type))) ??
    best(candidates.filter(({ type }) => !isPreciseMarkerType(type)))
  )
}

function isInFreeBrace(sheet: Sheet, el: DesignElement, press: Point): boolean {
  const outline = sheet.view === 'plan' && el.type === ET.H_BRACE ? freeOutlineOf(el) : undefined
  return (
    outline !== undefined &&
    holds(
      outline.map(corner => onPlanSheet(sheet, corner)),
      press,
    )
  )
}

/** Symbols score a share of their size, lines plain pixels: a press on a symbol beats one beside a line. */
function scoreOf(sheet: Sheet, el: DesignElement, press: Point): number {
  if (!hasAnchor(el)) return MISS
  const geomCtx = geomCtxOf(sheet, el)
  const { view, isSel, ...hitCtx } = geomCtx
  const symbolView = symbolViewOf(el, view)
  const fanReach = distance(geomCtx.pt, iconAnchors(sheet, el).at(-1) ?? geomCtx.pt)
  const radius = getSymbolHitRadius(el.type, el, symbolView, hitCtx) + fanReach
  const offAnchor = distance(press, geomCtx.pt)
  const offLine = distanceFromLine(geomCtx, el, press)
  return Math.min(
    offAnchor < radius ? offAnchor / radius : MISS,
    rectScore(getSymbolHitRect(el.type, el, symbolView, hitCtx), press),
    offLine < LINE_TOLERANCE ? offLine : MISS,
  )
}

function rectScore(rect: Rect | null, press: Point): number {
  if (!rect) return MISS
  const { x, y, w, h } = rect
  if (!isWithin(press.x, [x, x + w]) || !isWithin(press.y, [y, y + h])) return MISS
  return Math.hypot((press.x - x - w / 2) / Math.max(1, w / 2), (press.y - y - h / 2) / Math.max(1, h / 2))
}

/** From the centre line of a panel that the sheet shows edge-on, where the press lies beside it. */
function distanceFromLine(geomCtx: GeomCtx, panel: DesignElement, press: Point): number {
  const { view, pt } = geomCtx
  const drawn = panel.type === ET.H_BRACE ? fittedBrace(panel, geomCtx.bd) : panel
  const beside = (along: number, axis: Axis, off: number) =>
    isWithin(along, drawnSpan(geomCtx, drawn, axis)) ? Math.abs(off) : MISS

  if (panel.type === ET.H_BRACE) {
    return view === 'plan' ? MISS : beside(press.x, view === 'side' ? 'z' : 'x', press.y - pt.y)
  }
  if (panel.type !== ET.V_SHELF) return MISS
  if (isTransverse(panel)) {
    if (view === 'plan') return beside(press.x, 'x', press.y - pt.y)
    return view === 'side' ? beside(press.y, 'y', press.x - pt.x) : MISS
  }
  if (view !== 'plan') return MISS
  const ends = freeEndsOf(panel)?.map(end => onPlanSheet(geomCtx, end))
  if (ends) return distanceToEdge(ends, press)
  // Turned back about the panel's middle, the press stands beside a straight one.
  const middle = atShare(drawnSpan(geomCtx, panel, 'z'), 0.5)
  const straight = turnedPoint(
    { x: pt.x, y: middle },
    press.x - pt.x,
    press.y - middle,
    -turnInRadians(panel),
  )
  return beside(straight.y, 'z', straight.x - pt.x)
}
