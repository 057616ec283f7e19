import type { Point, Rect } from '../../../core/geometry/outline'
import type { Pen } from '../ink'

// Parts that stand close together would write over each other, and later lines would strike earlier texts through. A
// part only says where its label belongs; the sheet writes all labels last, and moves those aside whose place is taken.

type Way = [axis: 'x' | 'y', isForward: boolean]

const WAYS = {
  x: [
    ['x', true],
    ['x', false],
  ],
  y: [
    ['y', true],
    ['y', false],
  ],
  up: [['y', false]],
} satisfies Record<string, Way[]>

export interface Label {
  /** Labels that say the same in the same place are written once. */
  text: string
  /** Where it belongs, px. */
  box: Rect
  /** Where it may give way: along the canvas's axes, or only upward. Without any it means something only where it stands. */
  yields: (keyof typeof WAYS)[]
  /** Further from there, in px, it would seem to name another part. */
  reach?: number
  write(shift: Point): void
}

const UNMOVED = { x: 0, y: 0 }
const SIZE_ALONG = { x: 'w', y: 'h' } as const
const USUAL_REACH = 150

/** Boxes that merely touch don't. */
export const meet = (a: Rect, b: Rect) =>
  a.y + a.h > b.y + 0.01 && b.y + b.h > a.y + 0.01 && a.x + a.w > b.x + 0.01 && b.x + b.w > a.x + 0.01

function firstInTheWay(box: Rect, taken: Rect[]): Rect | undefined {
  for (const other of taken) if (meet(box, other)) return other
}

/** The shortest move to a free place on the paper; none when there is no such place near. */
function wayOut({ box, yields, reach = USUAL_REACH }: Label, taken: Rect[], paper: Rect): Point {
  let [best, shortest] = [UNMOVED, reach]
  for (const way of yields)
    for (const [axis, isForward] of WAYS[way]) {
      const [size, at] = [SIZE_ALONG[axis], { ...box }]
      const isNear = () =>
        Math.abs(at[axis] - box[axis]) < shortest && at[axis] >= 0 && at[axis] + at[size] <= paper[size]
      for (
        let other = firstInTheWay(at, taken);
        other;
        other = isNear() ? firstInTheWay(at, taken) : undefined
      )
        at[axis] = isForward ? other[axis] + other[size] : other[axis] - at[size]
      if (!isNear()) continue
      best = { x: at.x - box.x, y: at.y - box.y }
      shortest = Math.abs(best[axis])
    }
  return best
}

/** Labels whose place is free go first, so that one that gives way takes no other's. Returns where they stand. */
export function writeApart(labels: Iterable<Label>, obstacles: Rect[], paper: Rect): Rect[] {
  const taken = [...obstacles]
  const write = (label: Label, shift: Point) => {
    taken.push({ ...label.box, x: label.box.x + shift.x, y: label.box.y + shift.y })
    label.write(shift)
  }
  const crowded: Label[] = []
  for (const label of labels) {
    if (firstInTheWay(label.box, taken)) crowded.push(label)
    else write(label, UNMOVED)
  }
  for (const label of crowded) write(label, wayOut(label, taken, paper))
  return taken.slice(obstacles.length)
}

interface Layer {
  /** What is drawn, and is to stay seen. */
  taken: Rect[]
  pinned: Label[]
  waiting: Map<string, Label>
}

const layers = new WeakMap<Pen, Layer>()

/** Runs `paint`, and then writes the labels that it has asked for over all that it has drawn. Returns their boxes. */
export function withLabelsApart(ctx: Pen, paper: Rect, paint: () => void): Rect[] {
  const layer: Layer = { taken: [], pinned: [], waiting: new Map() }
  layers.set(ctx, layer)
  try {
    paint()
  } finally {
    layers.delete(ctx)
  }
  const stiffestFirst = layer.pinned.sort((a, b) => a.yields.length - b.yields.length)
  const pinned = writeApart(stiffestFirst, [], paper)
  return [...pinned, ...writeApart(layer.waiting.values(), [...layer.taken, ...pinned], paper)]
}

/** Outside `withLabelsApart` it is written at once, where it belongs. */
export function addLabel(ctx: Pen, label: Label): void {
  const layer = layers.get(ctx)
  if (layer) layer.waiting.set(`${Math.round(label.box.x)} ${Math.round(label.box.y)} ${label.text}`, label)
  else label.write(UNMOVED)
}

/** A label that holds its place against all others, and gives way only to another pinned one. */
export function pinLabel(ctx: Pen, label: Label): void {
  const layer = layers.get(ctx)
  if (layer) layer.pinned.push(label)
  else label.write(UNMOVED)
}

/** No label is to lie over this, unless it is pinned there. */
export function keepClear(ctx: Pen, box: Rect): void {
  layers.get(ctx)?.taken.push(box)
}
