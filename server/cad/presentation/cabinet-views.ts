import { boundsOf, type Point } from '../../../core/geometry/outline'
import { type WallOutlines, wallOutlines } from '../../../core/geometry/shell/views'
import { clearAt, HAIR, type Shell } from '../../../core/geometry/shell/walls'
import { dimension } from './dimension'
import { type Area, INK, line, mm, path, pen, text } from './marks'
import { openingMarks } from './opening-marks'
import type { Opening } from './openings'

/** A view on the paper. */
interface View extends WallOutlines {
  /** mm of the cabinet for one of the paper. */
  scale: number
  /** From mm off the view's lower left corner. */
  onPaper(point: Point): Point
}

const SCALES = [1, 2, 2.5, 4, 5, 8, 10, 15, 20, 25, 50, 100, 200, 500]
/** Paper for dimensions and titles: left of each view and right of the last, above and below. */
const GAPS = [13, 13, 19, 9]
const BORDER = { sides: GAPS.reduce((sum, gap) => sum + gap), top: 18, bottom: 20 }

/** Front, side and plan beside each other, at the largest usual scale at which they fit. */
export function cabinetViews(area: Area, shell: Shell, openings: Opening[]): { svg: string; scale: number } {
  const outlines = (['front', 'side', 'plan'] as const).map(view => wallOutlines(shell, view))
  const width = outlines.reduce((sum, view) => sum + view.width, 0)
  const height = Math.max(...outlines.map(view => view.height))
  const room = { width: area.width - BORDER.sides, height: area.height - BORDER.top - BORDER.bottom }
  const least = Math.max(width / room.width, height / room.height)
  const scale = SCALES.find(usual => usual >= least) ?? Math.ceil(least)

  const spare = (room.width - width / scale) / GAPS.length
  const middle = area.y + BORDER.top + room.height / 2
  let edge = area.x
  const [front, side, plan] = outlines.map((view, i): View => {
    const left = edge + GAPS[i] + spare
    edge = left + view.width / scale
    return {
      ...view,
      scale,
      onPaper: ({ x, y }) => ({ x: left + x / scale, y: middle + (view.height / 2 - y) / scale }),
    }
  })
  const title = (view: View, words: string) =>
    text({ x: view.onPaper({ x: view.width / 2, y: 0 }).x, y: middle - height / scale / 2 - 13 }, words, {
      size: 3.6,
      bold: true,
      anchor: 'middle',
    })
  const svg = [
    title(front, 'FRONT') + frontView(front, shell, openings),
    title(side, 'SIDE') + sideView(side, front, openings),
    title(plan, 'PLAN') + planView(plan, front, openings),
  ].join('')
  return { svg, scale }
}

const walls = ({ outer, inner, onPaper }: View) =>
  path('polygon', outer.map(onPaper), { ...pen(INK.main, 0.45), fill: INK.wood }) +
  path('polygon', inner.map(onPaper), { ...pen(INK.main, 0.2), fill: 'white' })

/** The dimension of what the outline has along one of its view's edges, `offset` mm of paper outside that edge. */
function measured(
  view: View,
  edge: 'left' | 'right' | 'top' | 'bottom',
  offset: number,
  whole = false,
): string {
  const isUpright = edge === 'left' || edge === 'right'
  const [axis, limit] = isUpright ? (['x', view.width] as const) : (['y', view.height] as const)
  const at = edge === 'left' || edge === 'bottom' ? 0 : limit
  const { minX, minY, maxX, maxY } = boundsOf(
    view.outer.filter(corner => whole || Math.abs(corner[axis] - at) < HAIR),
  )
  const length = isUpright ? maxY - minY : maxX - minX
  if (length < HAIR) return ''
  const from = view.onPaper({ x: minX, y: minY, [axis]: at })
  const to = view.onPaper({ x: maxX, y: maxY, [axis]: at })
  const beside = from[axis] + (edge === 'left' || edge === 'top' ? -offset : offset)
  return dimension(from, to, isUpright ? { x: beside } : { y: beside }, mm(length))
}

function frontView(view: View, shell: Shell, openings: Opening[]): string {
  // The edges of a nose's tip, or none.
  const tip = clearAt({ ...shell, T: 0 }, 0).width
  const tipEdges = (view.width - tip > HAIR ? [-tip, tip] : []).map(width => {
    const [from, to] = [0, view.height].map(y => view.onPaper({ x: (view.width + width) / 2, y }))
    return line(from, to, pen(INK.main, 0.3))
  })
  return [
    walls(view),
    ...tipEdges,
    measured(view, 'top', 6),
    ...ordinates(view, openings, 'x'),
    ...ordinates(view, openings, 'y'),
    openingMarks(openings, 'z', view.scale, view.onPaper),
  ].join('')
}

/** The centres' distances from the left or the bottom. A figure that would touch its neighbour is left to the list. */
function ordinates({ onPaper, scale }: View, openings: Opening[], axis: 'x' | 'y'): string[] {
  let last = -Infinity
  return openings
    .toSorted((a, b) => a[axis] - b[axis])
    .flatMap(opening => {
      if ((opening[axis] - last) / scale < 3) return []
      last = opening[axis]
      const foot = onPaper({ x: 0, y: 0, [axis]: last })
      const end = axis === 'x' ? { ...foot, y: foot.y + 3 } : { ...foot, x: foot.x - 3 }
      const label = axis === 'x' ? { x: end.x + 0.9, y: end.y + 1 } : { x: end.x - 1, y: end.y + 0.9 }
      const lettering = { size: 2.6, anchor: 'end', upright: axis === 'x', fill: INK.blue } as const
      return (
        line(onPaper(opening), end, pen(INK.faint, 0.12, '3 0.8 0.5 0.8')) + text(label, mm(last), lettering)
      )
    })
}

function sideView(view: View, front: View, openings: Opening[]): string {
  // The front face is centred in every view.
  const lift = (view.height - front.height) / 2
  const marks = openingMarks(openings, 'x', view.scale, ({ y, z }) => view.onPaper({ x: z, y: lift + y }))
  const sizes = measured(view, 'left', 6) + measured(view, 'right', 8) + measured(view, 'bottom', 8, true)
  return walls(view) + marks + sizes + caption(view, 'baffle at the left')
}

function planView(view: View, front: View, openings: Opening[]): string {
  const shift = (view.width - front.width) / 2
  const marks = openingMarks(openings, 'y', view.scale, ({ x, z }) =>
    view.onPaper({ x: shift + x, y: view.height - z }),
  )
  const sizes = measured(view, 'top', 6) + measured(view, 'bottom', 8) + measured(view, 'right', 6, true)
  return walls(view) + marks + sizes + noseLength(view) + caption(view, 'baffle at the top')
}

/** From the tip to where the plan has its full width, if that is short of the back. */
function noseLength({ outer, height, onPaper }: View): string {
  const shoulder = outer.find(({ x, y }) => x < HAIR && y > HAIR && y < height - HAIR)
  if (!shoulder) return ''
  const [from, to] = [shoulder, { x: 0, y: height }].map(onPaper)
  return dimension(from, to, { x: from.x - 6 }, mm(height - shoulder.y))
}

function caption({ onPaper, width }: View, words: string): string {
  const { x, y } = onPaper({ x: width / 2, y: 0 })
  return text({ x, y: y + 14 }, words, { size: 2.5, anchor: 'middle', fill: INK.faint })
}
