/*
 * Paints what a sheet shows of the box's two acoustic chambers: a pressure tint, names with litres
 * and the highlight of a picked chamber. One split from chamberSplit places both the names and the
 * highlighted area. Litres come from the simulated model at drawing time, so a name may have to
 * stand without them.
 */
import type { ChamberId } from '../../../contract/chamber-model'
import type { Point, Rect } from '../../../core/geometry/outline'
import { simulatedChambers } from '../../chambers/chamber-state'
import { tintByPressure } from '../../chambers/pressure-tint'
import { fill, type Pen, stroke, traceRect } from '../../display/ink'
import { pinLabel } from '../../display/text/label-layer'
import { textGrowth } from '../../symbols/drawing/lettering'
import {
  cavityRect,
  type Sheet,
  scaleOf,
  sharesRect,
  traceSideTaperedQuad,
} from '../../symbols/sheet/mapping'
import { acousticDivider, DS } from '../design-state'
import { type ChamberSplit, chamberSplit } from '../sheets/chamber-split'
import { figures, movableLabel, setLettering } from './captions'
import { BADGE_TOP } from './elements'

const NAMES = { 'chamber-a': 'CHAMBER A', 'chamber-b': 'CHAMBER B' }

export const drawHeatmap = (ctx: Pen, sheet: Sheet): void =>
  tintByPressure(ctx, sharesRect(sheet), sheet.bd, (text, { x, y }) =>
    movableLabel(ctx, text, x, y, { size: 9, color: '#000' }),
  )

/**
 * Undefined while there is no valid model or it lacks this chamber: the label then drops its
 * brackets and the callout shows a dash. An actualVb of 12.34 gives "12.3 L".
 */
function volumeOf(id: ChamberId): string | undefined {
  const model = simulatedChambers()
  const chamber = model?.valid ? model.chambers.find(chamber => chamber.id === id) : undefined
  return chamber && `${chamber.actualVb.toFixed(1)} L`
}

/** Names and litres to either side of the acoustic divider, and the chamber that a press has picked. */
export function drawChamberBoundaryAnnotation(ctx: Pen, sheet: Sheet): void {
  const split = chamberSplit(sheet, acousticDivider())
  if (!split) return
  const picked = DS.selectedChamberId
  if (picked) drawPickedChamber(ctx, sheet, picked, split)
  drawChamberLabels(ctx, cavityRect(sheet), split)
}

function drawChamberLabels(ctx: Pen, { x, y, w }: Rect, { along, at }: ChamberSplit): void {
  const [a, b] = (['chamber-a', 'chamber-b'] as const).map(id => {
    const volume = volumeOf(id)
    return volume ? `${NAMES[id]} (${volume})` : NAMES[id]
  })
  const style = { size: 7, color: '#8196be' }
  if (along === 'x') {
    movableLabel(ctx, a, at - 8, y, { ...style, align: 'right', below: 14.5 })
    movableLabel(ctx, b, at + 8, y, { ...style, align: 'left', below: 14.5 })
  } else {
    // Right above the divider stand its own label and its badge, and giving way it might cross to the other side.
    figures(ctx, a, x + w / 2, at - BADGE_TOP, { ...style, below: -4 })
    figures(ctx, b, x + w / 2, at, { ...style, below: 12.5 })
  }
}

/**
 * Cuts the cavity at the divider along one axis and keeps the other. With along 'x', a cavity at x
 * 40 of w 200 and at 120, before is 80: chamber A gets x 40, w 80, and chamber B x 120, w 120.
 */
function areaOf(id: ChamberId, cavity: Rect, { along, at }: ChamberSplit): Rect {
  const size = along === 'x' ? 'w' : 'h'
  const before = at - cavity[along]
  return id === 'chamber-a'
    ? { ...cavity, [size]: before }
    : { ...cavity, [along]: at, [size]: cavity[size] - before }
}

function drawPickedChamber(ctx: Pen, sheet: Sheet, id: ChamberId, split: ChamberSplit): void {
  const area = areaOf(id, cavityRect(sheet), split)
  const centre = { x: area.x + area.w / 2, y: area.y + area.h / 2 }
  if (sheet.view === 'side') {
    // The side sheet's quad needs its two ends as shares of the depth as well as in px, and both
    // pairs must name the same chamber.
    const [from, to] = id === 'chamber-a' ? [0, split.nz] : [split.nz, 1]
    traceSideTaperedQuad(ctx, area.x, area.x + area.w, from, to, centre.y, sheet.bd, scaleOf(sheet))
  } else traceRect(ctx, area)
  fill(ctx, 'rgba(255,176,32,0.16)')
  stroke(ctx, { color: 'rgba(200,130,0,0.7)', width: 1.5, dash: [5, 3] })

  drawChamberCallout(ctx, `${NAMES[id]} — ${volumeOf(id) ?? '—'}`, centre)
}

function drawChamberCallout(ctx: Pen, text: string, centre: Point): void {
  const [style, growth] = [{ size: 9, bold: true, color: '#ffb020' }, textGrowth()]
  setLettering(ctx, style)
  const w = ctx.measureText(text).width + 12 * growth
  // The text's baseline is centre.y: at growth 1 the box reaches 12 px above it and 6 below.
  const box = { x: centre.x - w / 2, y: centre.y - 12 * growth, w, h: 18 * growth }
  const write = (shift: Point) => {
    traceRect(ctx, { ...box, x: box.x + shift.x, y: box.y + shift.y })
    fill(ctx, 'rgba(20,20,20,0.85)')
    // Set again because the box has just been filled in another colour, and the label layer
    // decides when this runs.
    setLettering(ctx, style)
    ctx.fillText(text, centre.x + shift.x, centre.y + shift.y)
  }
  pinLabel(ctx, { text, box, yields: ['y', 'x'], write })
}
