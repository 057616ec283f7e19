import type { DesignElement, PlanPoint } from '../../../contract/design-element'
import type { Place } from '../../../core/geometry/interior/element-place'
import { shellOf } from '../../../core/geometry/shell/walls'
import { boxDims } from '../../design/box-dims'
import { publish } from '../../shell/page'
import type { CornerHandle, HoleHandle, SpanHandle } from '../../symbols/handles'
import { type Sheet, sheetOf, type View } from '../../symbols/sheet/mapping'

/** The four sheets, in the order in which they are painted. */
export const VIEWS = {
  plan: { id: 'designPlanCanvas', labelY: 'DEPTH (D)', cutLabel: 'TOP / PLAN VIEW' },
  front: { id: 'designFrontCanvas', labelY: 'HEIGHT (H)', cutLabel: 'FRONT CUT  A–A' },
  side: { id: 'designSideCanvas', labelY: 'HEIGHT (H)', cutLabel: 'SIDE CUT  B–B' },
  back: { id: 'designBackCanvas', labelY: 'HEIGHT (H)', cutLabel: 'BACK VIEW' },
}

export const VIEW_NAMES = Object.keys(VIEWS) as View[]

export const canvasOf = (view: View) => document.querySelector<HTMLCanvasElement>(`#${VIEWS[view].id}`)

/** A sheet as its canvas and the form have it at this moment. */
export function presentSheet(view: View): Sheet {
  const canvas = canvasOf(view)
  return sheetOf(view, canvas?.width || 300, canvas?.height || 300, boxDims())
}

/** Not while someone types a box without a cavity or without a back. Such a sheet takes no edit either. */
export const canBeDrawn = ({ bd, iW, iH }: Sheet) => iW > 0 && iH > 0 && shellOf(bd) !== undefined

export function setCursor(view: View, cursor: string): void {
  canvasOf(view)?.style.setProperty('cursor', cursor)
}

/** A grabbed handle as it was at the press. It stays so for the whole drag. */
export interface HandleHit<Handle> {
  el: DesignElement
  handle: Handle
}

/** What the pointer holds on a sheet: at most one element or handle. */
export const NO_GRAB = {
  dragging: null as DesignElement | null,
  /** Where that element stood at the press. */
  start: undefined as Place | undefined,
  /** From the place that follows the pointer to where the element or handle is held, px. */
  grip: { x: 0, y: 0 },
  resizingHandle: null as HandleHit<SpanHandle> | null,
  resizingCorner: null as HandleHit<CornerHandle> | null,
  resizingHole: null as HandleHit<HoleHandle> | null,
}

const idlePointer = () => ({
  ...NO_GRAB,
  /** Where it was seen last, canvas px. */
  mx: 0,
  my: 0,
  hovering: false,
  /** The kind that the next press places. */
  addMode: null as string | null,
})

export type PointerState = ReturnType<typeof idlePointer>

/** The pointer on each sheet. The plan also holds the outline of a free brace while it is being drawn. */
export const vState = {
  plan: { ...idlePointer(), polyDrawActive: false, polyDrawPoints: [] as PlanPoint[] },
  front: idlePointer(),
  side: idlePointer(),
  back: idlePointer(),
}

const published = publish({ VIEWS, vState })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
