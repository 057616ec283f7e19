/*
 * Checks how number fields take what is typed, pasted or composed: a comma becomes the decimal
 * point, and an entry that is no number gives way to the former value. Most tests use `#copy`, a
 * clone of `#Re` whose one listener notes the value at each `change`. They share the page and its
 * order, so a test that switches the view goes back to the simulation, where the copy stands.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

/**
 * The pasted entries write to the real clipboard and read it with the paste keys, which needs both
 * permissions.
 */
const { window, close } = await openWindow({ permissions: ['clipboard-read', 'clipboard-write'] })
afterAll(close)

// A copy has no listeners of its own: nothing is simulated for it.
await window.locator('#Re').evaluate(field => {
  const copy = field.cloneNode() as HTMLElement
  copy.id = 'copy'
  field.after(copy)
})
// What listeners would take its value for.
const resistance = window.locator('#copy')
// The value is noted at the moment of the event, so a wrong one is seen even if the field is put
// right later.
await resistance.evaluate((field: HTMLInputElement) => {
  const heard: string[] = []
  Reflect.set(globalThis, 'heard', heard)
  field.addEventListener('change', () => heard.push(field.value))
})
/**
 * This session can send compositions, and keys that don't wait for one another.
 */
const keyboard = await window.context().newCDPSession(window)
/**
 * `splice(0)` hands over the list and empties it, so each call tells only what came since the last
 * one.
 */
const heard = () => window.evaluate<string[]>('heard.splice(0)')
await window.evaluate("switchView('simulation')")

/** "tapped": sign by sign from a phone's keyboard, which tells the page of no key. */
async function enter(text: string, how: 'typed' | 'pasted' | 'tapped' | 'composed'): Promise<void> {
  await resistance.focus()
  // With everything selected, the text replaces the old value and doesn't join it.
  await window.keyboard.press('ControlOrMeta+a')
  if (how === 'pasted') {
    await window.evaluate(text => navigator.clipboard.writeText(text), text)
    await window.keyboard.press('ControlOrMeta+v')
  } else if (how === 'tapped') for (const sign of text) await window.keyboard.insertText(sign)
  else if (how === 'composed') {
    // The composition shows the text provisionally, with the caret at its end. `insertText` then
    // commits it, as an input method does.
    const length = text.length
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: length, selectionEnd: length })
    await keyboard.send('Input.insertText', { text })
  } else if (text) await window.keyboard.type(text)
  else await window.keyboard.press('Delete')
}

test('a comma is the decimal point, and what is no number changes nothing', async () => {
  // A row holds the way of entry, the text, the result and, where it differs, what the field
  // shows. With null the field has to return to 5.7 and no change may be heard. ',25' is checked
  // against its fourth item, '.25'. A text with both a point and a comma, such as '1.234,5', is
  // refused and not guessed at, and the empty text clears the field with Delete.
  const entries = [
    ['typed', '3,5', '3.5'],
    ['typed', '3.5', '3.5'],
    ['typed', ',25', '0.25', '.25'],
    ['typed', '-0,5', '-0.5'],
    ['typed', '1900-', null],
    ['typed', '19e', null],
    ['typed', '-', null],
    ['typed', '2k', null],
    ['typed', 'l0', null],
    ['typed', '1/2', null],
    ['typed', '3e5', null],
    ['typed', '−4', '-4'],
    ['typed', ' 12.5 ', '12.5'],
    ['tapped', '3,5', '3.5'],
    ['tapped', '1k8', null],
    ['composed', '3,5', '3.5'],
    ['composed', '2k', null],
    ['typed', '1.234,5', null],
    ['typed', '1,234.5', null],
    ['pasted', ' 3,5\n', '3.5'],
    ['pasted', '3.5', '3.5'],
    ['pasted', '3,5 dB', null],
    ['pasted', '1.234,5', null],
    ['pasted', '1 or 2', null],
    ['typed', '', null],
  ] as const
  for (const [how, text, expected, shown = expected] of entries) {
    // Each row starts from a finished 5.7. The changes that this causes are thrown away, so that
    // only the entry under test is heard.
    await resistance.fill('5.7')
    await resistance.blur()
    await heard()
    await enter(text, how)
    await resistance.blur()
    const what = `${text} ${how}`
    expect(await resistance.inputValue(), what).toBe(expected === null ? '5.7' : shown)
    // A number field gives an empty value for text that the browser can't read. `badInput` tells
    // whether such text is still in it.
    expect(await resistance.evaluate((field: HTMLInputElement) => field.validity.badInput), what).toBe(false)
    expect(await heard(), what).toEqual(expected === null ? [] : [shown])
  }
})

test('an arrow key steps the number, wherever the caret stands in it', async () => {
  // The step is 0.1 and leaves no rounding remainder: 9.9 becomes 10, not a long fraction.
  for (const [stored, key, next] of [
    ['120', 'ArrowUp', '120.1'],
    ['9.9', 'ArrowUp', '10'],
    ['10', 'ArrowDown', '9.9'],
  ]) {
    await resistance.fill(stored)
    await window.keyboard.press('End')
    await window.keyboard.press(key)
    expect(await resistance.inputValue()).toBe(next)
  }
})

test('an entry that is no number is marked until that is gone', async () => {
  const mark = () => resistance.getAttribute('aria-invalid')
  // The mark has to be there while the field is still being typed in. It goes in two ways: with a
  // number in place of the entry, or when the field is left and the entry is dropped.
  await enter('2k', 'typed')
  expect(await mark()).toBe('true')
  await enter('2', 'typed')
  expect(await mark()).toBeNull()
  await enter('2k', 'typed')
  await resistance.blur()
  expect(await mark()).toBeNull()
})

test('a field may be emptied where its placeholder says what that means', async () => {
  // All three are emptied from 350 in the same way. `#boxW` takes its 350 back, the other two stay
  // empty.
  for (const [id, after] of [
    ['#boxW', '350'],
    ['#portLengthMm', ''],
    ['#slotPortW', ''],
  ]) {
    await window.locator(id).evaluate((field: HTMLInputElement) => {
      // Setting the property sends no event, so no listener hears of the 350.
      field.value = '350'
    })
    await window.locator(id).focus()
    await window.keyboard.press('ControlOrMeta+a')
    await window.keyboard.press('Delete')
    await window.keyboard.press('Tab')
    expect(await window.locator(id).inputValue(), id).toBe(after)
  }
})

test('undo works in the field that is being typed in, and nowhere else', async () => {
  await resistance.fill('5.7')
  await enter('9', 'typed')
  await window.keyboard.press('ControlOrMeta+z')
  expect(await resistance.inputValue()).toBe('5.7')
  // From here on the entry is finished. A browser's undo can reach back into a field that was
  // left, so the keys are pressed in another field and then on a canvas, and the 9 has to stay
  // each time.
  await enter('9', 'typed')
  await window.locator('#Le').focus()
  await window.keyboard.press('ControlOrMeta+z')
  await window.evaluate("switchView('designer')")
  await window.locator('#view-designer canvas').first().click()
  await window.keyboard.press('ControlOrMeta+z')
  expect(await resistance.inputValue()).toBe('9')
  await window.evaluate("switchView('simulation')")
})

test('a slip takes back what a field had stored with every key', async () => {
  await window.evaluate("switchView('array')")
  await window.locator('.a3d-item', { hasText: 'Ruangan' }).first().click()
  const width = window.getByLabel('Lebar (m)')
  const stored = () => window.evaluate('Array3D.getRawProject().room.w')
  const before = await stored()
  await width.click()
  await window.keyboard.press('ControlOrMeta+a')
  await window.keyboard.type('12')
  // This field stores with every key, so 12 is in the project before the field is left. The '-'
  // makes the entry '12-', which is no number, and leaving the field has to restore the project as
  // well as the text.
  expect(await stored()).toBe(12)
  await window.keyboard.type('-')
  await window.keyboard.press('Tab')
  expect([await stored(), await width.inputValue()]).toEqual([before, String(before)])
  await window.evaluate("switchView('simulation')")
})

test('a look at another window finishes no entry', async () => {
  // A test's page never loses the focus. The arrow brings the same report as the browser's when it goes.
  const lookAway = async () => {
    // The override sits on the document object itself. Deleting it uncovers the browser's own
    // method again.
    await window.evaluate('document.hasFocus = () => false')
    await window.keyboard.press('ArrowUp')
    await window.evaluate('delete document.hasFocus')
  }
  // `more` is typed after the look away, and `end` is the key that finishes the entry. The last
  // row shows that typing can simply go on.
  for (const [more, end] of [
    ['', 'Tab'],
    ['', 'Enter'],
    ['5', 'Enter'],
  ]) {
    await resistance.fill('5.7')
    await resistance.blur()
    await heard()
    await enter('19', 'typed')
    await lookAway()
    expect(await heard()).toEqual([])
    await window.keyboard.type(more)
    // The arrow may have stepped the number too, so the expected value is read from the field and
    // not written down here.
    const typed = await resistance.inputValue()
    await window.keyboard.press(end)
    await resistance.blur()
    // One change and no more, although both the key and the blur could report it.
    expect(await heard()).toEqual([typed])
  }
})

test('the wheel steps no number; Escape drops an entry, and so can a button whose press would finish it', async () => {
  await resistance.fill('5.7')
  // Had the wheel stepped the number, Escape would bring the stepped value back and the check for
  // 5.7 would fail.
  await window.mouse.wheel(0, 100)
  await resistance.blur()
  await heard()
  await enter('2', 'typed')
  await window.keyboard.press('Escape')
  await resistance.blur()
  expect([await resistance.inputValue(), await heard()]).toEqual(['5.7', []])

  // An empty selector stands for every entry. The other one's element doesn't hold the field.
  for (const [scope, told] of [
    ['', []],
    ['header', ['2']],
  ] as const) {
    await heard()
    // The pill plays the button. Its attribute holds a selector for the entries that a press on it
    // drops; any other entry is finished by the press as usual.
    await window.locator('#statusPill').evaluate((pill, scope) => {
      pill.dataset.abandonsEntry = scope
    }, scope)
    await enter('2', 'typed')
    await window.locator('#statusPill').click()
    await resistance.blur()
    // Where nothing was told the entry was dropped, so `told[0]` is undefined and the old 5.7 is
    // expected.
    expect(await resistance.inputValue()).toBe(told[0] ?? '5.7')
    expect(await heard()).toEqual(told)
  }
})

test('Safari reports what the page inserts as if it were typed', async () => {
  // The replaced `execCommand` reports each insertion of the page as a `beforeinput` and then lets
  // the browser's own method run, unless the page cancels the report. A single '.' in `inserted`
  // shows that the page didn't take its own insertion for a new key.
  await window.evaluate(`{
    inserted = []
    document.execCommand = (command, _, data) => {
      inserted.push(data)
      const report = new InputEvent('beforeinput', { inputType: command, data, bubbles: true, cancelable: true })
      return document.activeElement.dispatchEvent(report) && Document.prototype.execCommand.call(document, command, _, data)
    }
  }`)
  await enter('3,5', 'typed')
  expect([await resistance.inputValue(), await window.evaluate('inserted')]).toEqual(['3.5', ['.']])
  await window.evaluate('delete document.execCommand')
})

test('a busy page takes nothing of what is typed after Enter or the wheel', async () => {
  // Sends a bare key event that can be queued behind others. For a digit, the character code is
  // also the key code: '4' is 52 in both.
  const press = (key: string, text = key) =>
    keyboard.send('Input.dispatchKeyEvent', {
      ...{ type: 'keyDown', key, text },
      windowsVirtualKeyCode: { Enter: 13, Tab: 9 }[key] ?? key.charCodeAt(0),
    })
  const facing = window.locator('#driverFacing')
  // `work` blocks the page for 300 ms at the copy's first change. The copy is moved to just before
  // `#driverFacing`, so that Tab leads from the one to the other.
  await window.evaluate(`{
    const { copy, driverFacing } = globalThis
    work = () => { for (const begin = performance.now(); performance.now() < begin + 300; ); }
    driverFacing.before(copy)
    copy.addEventListener('change', work, { once: true })
  }`)
  await enter('9', 'typed')
  // Sent together, so Tab and the 4 are under way while the change caused by Enter still blocks
  // the page. The 4 has to land in the next field all the same.
  await Promise.all([press('Enter', '\r'), press('Tab', ''), press('4')])
  // A result comes in the middle of the entry.
  await window.evaluate('new Promise(resolve => setTimeout(resolve)).then(syncDriverFacingUI)')
  await press('5')
  // 45 needs both keys: the 4 must outlast the sync in mid-entry, and the 5 must join it and not
  // replace it.
  expect(await facing.inputValue()).toBe('45')

  // The wheel turns over the focused field just before the page gets busy. The 6 has to be added
  // to the 45, so the field must still take keys after the wheel.
  const turnWheel = "driverFacing.dispatchEvent(new WheelEvent('wheel', { bubbles: true })); work()"
  await Promise.all([window.evaluate(turnWheel), press('6')])
  expect(await facing.inputValue()).toBe('456')
})
