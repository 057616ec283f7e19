import { fingerDrag } from '../../../display/drag'
import type { Pointer } from '../../../display/pointer'
import { beginEdit, P } from '../project-store'
import { moveSpeakerToZone } from '../zones'

// A speaker's item is dragged onto a zone's block, or onto the one without a zone: by the browser's own drag and drop
// with a mouse, and by the code below with a finger, for which browsers have none.

const DROP_ACTIVE = 'a3d-zone-dropActive'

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
  beginEdit()
  if (speaker && block) moveSpeakerToZone(speaker.id, Number(block.dataset.zone) || null)
}

/** The speaker's name, which follows a finger. */
const chip = document.createElement('div')
chip.className = 'a3d-dragChip'

// With a mouse

export function start(event: DragEvent): void {
  const { target, dataTransfer } = event
  // A long press begins one too, and would take the finger away.
  if (chip.isConnected) event.preventDefault()
  // Text that is dragged out of the name field isn't the speaker.
  if (event.defaultPrevented || !(target instanceof Element && target.matches('[draggable=true]'))) return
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

function follow({ clientX: x, clientY: y }: Pointer): void {
  Object.assign(chip.style, { left: `${x}px`, top: `${y}px` })
  aimAt(document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-zone]') ?? null)
}

export const {
  start: touch,
  move: touchMove,
  end: touchEnd,
} = fingerDrag(press => {
  const item = (press.target as Element).closest('[draggable=true]')
  if (!item) return undefined
  begin(item)
  chip.textContent = P.spk.find(({ id }) => id === dragged?.id)?.name ?? ''
  document.body.append(chip)
  follow(press)
  return {
    move: follow,
    end() {
      chip.remove()
      release()
    },
  }
})
