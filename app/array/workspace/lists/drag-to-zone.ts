import { P } from '../project-store'
import { moveSpeakerToZone } from '../zones'

// A speaker's item is dragged onto a zone's block, or onto the one without a zone: by the browser's own drag and drop
// with a mouse, and by the code below with a finger, for which browsers have none.

const DROP_ACTIVE = 'a3d-zone-dropActive'
/** A finger that moves less is a tap, or scrolls the list. Pixels. */
const TOUCH_DRAG_THRESHOLD = 10

/** The speaker that is being dragged, and the block that would take it now. */
let dragged: { id: number; item: Element } | null = null
let target: HTMLElement | null = null

function begin(item: Element): void {
  const row = item.closest<HTMLElement>('[data-speaker]')
  dragged = { id: Number(row?.dataset.speaker), item }
  item.classList.add('a3d-dragged')
}

function aimAt(block: HTMLElement | null): void {
  if (block === target) return
  target?.classList.remove(DROP_ACTIVE)
  block?.classList.add(DROP_ACTIVE)
  target = block
}

export function end(): void {
  dragged?.item.classList.remove('a3d-dragged')
  dragged = null
  aimAt(null)
}

function release(): void {
  const [speaker, block] = [dragged, target]
  end()
  if (speaker && block) moveSpeakerToZone(speaker.id, Number(block.dataset.zone) || null)
}

// With a mouse

export function start({ target, dataTransfer }: DragEvent): void {
  // Text that is dragged out of the name field isn't the speaker.
  if (!(target instanceof Element && target.matches('[draggable=true]'))) return
  begin(target)
  if (!dataTransfer) return
  dataTransfer.effectAllowed = 'move'
  dataTransfer.setData('text/plain', String(dragged?.id))
}

/** Anything else that is dragged over the lists, such as a file, isn't taken. */
export function over(event: DragEvent): void {
  if (!dragged) return
  event.preventDefault()
  if (event.dataTransfer) event.dataTransfer.dropEffect = 'move'
  aimAt(event.currentTarget as HTMLElement)
}

export function leave({ currentTarget, relatedTarget }: DragEvent): void {
  if (!(currentTarget as Element).contains(relatedTarget as Node | null)) aimAt(null)
}

export function drop(event: DragEvent): void {
  if (!dragged) return
  event.preventDefault()
  release()
}

// With a finger

/** Where the finger came down on an item. */
let touched: { item: Element; x: number; y: number } | null = null
/** The speaker's name, which follows the finger. */
const chip = document.createElement('div')
chip.className = 'a3d-dragChip'

export function touch({ target, touches }: TouchEvent): void {
  const item = (target as Element).closest('[draggable=true]')
  const [{ clientX: x, clientY: y }] = touches
  if (item && touches.length === 1) touched = { item, x, y }
}

export function touchMove(event: TouchEvent): void {
  if (!touched) return
  const [{ clientX: x, clientY: y }] = event.touches
  if (!dragged) {
    // A list that scrolls already can't be stopped any more.
    if (Math.hypot(x - touched.x, y - touched.y) < TOUCH_DRAG_THRESHOLD || !event.cancelable) return
    begin(touched.item)
    chip.textContent = P.spk.find(({ id }) => id === dragged?.id)?.name ?? ''
    document.body.append(chip)
  }
  event.preventDefault()
  Object.assign(chip.style, { left: `${x}px`, top: `${y}px` })
  aimAt(document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-zone]') ?? null)
}

export function touchEnd(): void {
  if (!touched) return
  touched = null
  chip.remove()
  release()
}
