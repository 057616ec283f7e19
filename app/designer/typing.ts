/** The field that holds text which its user hasn't handed in yet. */
let typedIn: EventTarget | null = null

// Heard on the way down, so that a field is free again when its own handler shows the result.
document.addEventListener('input', ({ target }) => (typedIn = target), true)
for (const type of ['change', 'focusout']) document.addEventListener(type, () => (typedIn = null), true)

/** Shows a value in a field, unless someone is typing there. The same value leaves caret and selection alone. */
export function showUnlessTyping(field: HTMLInputElement, text: string): void {
  if (field !== typedIn && (field.value !== text || field.validity.badInput)) field.value = text
}
