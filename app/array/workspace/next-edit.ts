/** What the latest edit was made with. */
let control: EventTarget | null = null
let lastKey = ''
/** In which an entry isn't finished: the browser reports an `input` for each key or move, and a `change` at its end. */
let unfinished: EventTarget | null = null

/** Whether someone is in the middle of an entry: typing in a field, or holding a slider. */
export const isEntryUnfinished = () => unfinished !== null && unfinished === document.activeElement

/** Whatever comes next is another edit, even in the same field. */
export function endEdit(): void {
  control = null
}

/** Fields whose value comes bit by bit. Any other control does with each press all that it does. */
const BIT_BY_BIT = 'input:not([type=checkbox], [type=radio], [type=button]), select'

/**
 * Calls `begin` right before an edit that is another one than the last: in another field or one that was left
 * meanwhile, by a press, or after Enter. What a field still does when it is left belongs to its own edit: the browser
 * reports that before the press.
 */
export function onNextEdit(begin: () => void): void {
  const hear = ({ type, target }: Event) => {
    const isPress = type === 'click' && !(target as Element).matches(BIT_BY_BIT)
    if (isPress || target !== control) begin()
    control = target
    if (type !== 'click') unfinished = type === 'input' ? target : null
  }
  const hearKey = ({ key }: KeyboardEvent) => {
    if (lastKey === 'Enter') endEdit()
    lastKey = key
  }
  // A look at another window leaves the field as it is.
  const hearLeave = ({ target }: FocusEvent) => {
    if (target !== document.activeElement) endEdit()
  }
  const { document } = globalThis
  for (const report of ['click', 'input', 'change']) document?.addEventListener(report, hear, true)
  document?.addEventListener('keydown', hearKey, true)
  document?.addEventListener('focusout', hearLeave, true)
}
