import type { DesignElement } from '../../contract/design-element'
import type { Rect } from '../../core/geometry/outline'
import { page, publish } from '../shell/page'
import type { CornerHandle, HoleHandle, SpanHandle } from './handles'
import type { GeomCtx, View } from './sheet/mapping'

// How each kind of element looks and where it can be grabbed. A symbol draws its handles from the provider that
// the editor asks, so they are always found where they are drawn.

/** Projects with `geomCtx.view`: a side-firing driver is drawn by the function of another sheet. */
type Render = (ctx: CanvasRenderingContext2D, el: DesignElement, geomCtx: GeomCtx) => void

/** What the editor tells when it asks where an element is hit. The view comes beside it. */
export type HitCtx = Omit<GeomCtx, 'view' | 'isSel'>

type Provider<Context, Answer> = (el: DesignElement, view: View, geomCtx: Context) => Answer

/** No hit area is smaller, px. */
export const MIN_HIT_RADIUS = 16

/** Without a prototype: a project file may name a kind "constructor". */
const tableByKind = <Entry>(): Record<string, Entry | undefined> => Object.create(null)

type Registry = Record<string, Partial<Record<View, Render>> | undefined>
export const symbolRegistry: Registry = page.symbolRegistry ?? tableByKind()

export function registerSymbol(type: string, view: View, render: Render): void {
  symbolRegistry[type] = { ...symbolRegistry[type], [view]: render }
}

/** For a kind that one function draws on the plan, front and side sheets. */
export function registerOnSections(type: string, render: Render): void {
  for (const view of ['front', 'plan', 'side'] as const) registerSymbol(type, view, render)
}

/** One question that every kind may answer: its table, how a kind registers, and how it is asked. */
function question<Context, Answer>(unanswered: () => Answer) {
  const providers = tableByKind<Provider<Context, Answer>>()
  /** A kind finds the view in `geomCtx` too, so that it can pass that on whole. */
  const register = (type: string, provider: Provider<Context & Pick<GeomCtx, 'view'>, Answer>): void => {
    providers[type] = (el, view, geomCtx) => provider(el, view, { ...geomCtx, view })
  }
  const ask = (type: string, el: DesignElement, view: View, geomCtx: Context): Answer => {
    const provider = providers[type]
    return provider ? provider(el, view, geomCtx) : unanswered()
  }
  return [providers, register, ask] as const
}

export const [symbolHitRadius, registerHitRadius, getSymbolHitRadius] = question<HitCtx, number>(
  () => MIN_HIT_RADIUS,
)
export const [symbolHitRect, registerHitRect, getSymbolHitRect] = question<HitCtx, Rect | null>(() => null)
export const [symbolSpanHandles, registerSpanHandles, getSpanHandles] = question<GeomCtx, SpanHandle[]>(
  () => [],
)
export const [symbolCornerHandles, registerCornerHandles, getCornerHandles] = question<
  GeomCtx,
  CornerHandle[]
>(() => [])
export const [symbolHoleHandles, registerHoleHandles, getHoleHandles] = question<GeomCtx, HoleHandle[]>(
  () => [],
)

const published = publish({
  symbolRegistry,
  registerSymbol,
  symbolHitRadius,
  registerHitRadius,
  getSymbolHitRadius,
  symbolHitRect,
  registerHitRect,
  getSymbolHitRect,
  symbolSpanHandles,
  registerSpanHandles,
  getSpanHandles,
  symbolCornerHandles,
  registerCornerHandles,
  getCornerHandles,
  symbolHoleHandles,
  registerHoleHandles,
  getHoleHandles,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
