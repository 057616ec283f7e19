const input = document.getElementById('chatInput') as HTMLTextAreaElement | null

/** The style sheet sets the limits. */
function fitHeight(): void {
  if (!input) return
  input.style.height = ''
  if (input.value) input.style.height = `${input.scrollHeight + input.offsetHeight - input.clientHeight}px`
}

/** Empties the input and returns its text. A blank input stays as it is. */
export function takeInput(): string {
  const text = input?.value.trim()
  if (!input || !text) return ''
  input.value = ''
  fitHeight()
  return text
}

export function onEnter(send: () => void): void {
  input?.addEventListener('keydown', event => {
    // While an input method composes, Enter confirms its word.
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return
    event.preventDefault()
    send()
  })
}

input?.addEventListener('input', fitHeight)
