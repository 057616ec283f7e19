import { publish } from '../../shell/page'
import { type Marked, markedLine } from './marks'

const GREETING = `Selamat datang di **Quorsel Studio AI Assistant** — powered by DeepSeek. 🎯

Saya siap membantu dengan desain akustik presisi tinggi:
• Kalkulasi T/S parameter dan enclosure optimal
• Desain bracing, material, dan konstruksi CNC-ready
• Simulasi frequency response dan room integration
• Array design dan DSP crossover setting

Ketik pertanyaan teknis Anda, atau gunakan quick-chips di atas.`

function element(tag: string, className: string, ...children: (Node | string)[]): HTMLElement {
  const made = document.createElement(tag)
  if (className) made.className = className
  made.append(...children)
  return made
}

const nodeOf = (marked: Marked): Node | string =>
  typeof marked === 'string' ? marked : element(marked.tag, '', ...marked.inner.map(nodeOf))

/** A text with its bold, italics, code and line breaks. Nothing else in it becomes markup. */
function nodesOf(text: string): DocumentFragment {
  const content = document.createDocumentFragment()
  for (const [index, line] of text.split('\n').entries()) {
    if (index > 0) content.append(element('br', ''))
    for (const marked of markedLine(line)) content.append(nodeOf(marked))
  }
  return content
}

const renderBubble = (bubble: HTMLElement, text: string) => bubble.replaceChildren(nodesOf(text))

/**
 * Renders a text that grows. No mark reaches over a line's end, so finished lines stay as they are, and with them what
 * the reader has selected.
 */
function growingText(bubble: HTMLElement) {
  let [finished, lastBreak]: [string, Node | null] = ['', null]
  return (text: string) => {
    if (!text.startsWith(finished)) [finished, lastBreak] = ['', null]
    while (bubble.lastChild && bubble.lastChild !== lastBreak) bubble.lastChild.remove()
    const end = text.lastIndexOf('\n') + 1
    bubble.append(nodesOf(text.slice(finished.length, end)))
    finished = text.slice(0, end)
    lastBreak = bubble.lastChild
    bubble.append(nodesOf(text.slice(end)))
  }
}

function newRow(text: string, role: string) {
  const bubble = element('div', 'chat-bubble')
  renderBubble(bubble, text)
  const [kind, initial] = role === 'ai' ? ['ai', 'Q'] : ['user', 'U']
  return { bubble, row: element('div', `chat-row ${kind}`, element('div', 'chat-avatar', initial), bubble) }
}

/** A hidden pane can't scroll. */
let cameWhileHidden = false

function showAtEnd(row: HTMLElement): void {
  document.getElementById('chatMsgs')?.append(row)
  // Scrolling has the whole page laid out, and the greeting comes in the middle of start-up.
  if (row.previousElementSibling) scrollToEnd()
}

function scrollToEnd(): void {
  const pane = document.getElementById('chatMsgs')
  cameWhileHidden = !pane?.clientHeight
  pane?.scrollTo({ top: pane.scrollHeight })
}

/** For the return to the chat. Without news the reader finds the place where they left. */
const showMissedRows = () => cameWhileHidden && scrollToEnd()

/** Appends a row, the assistant's for the role "ai" and the user's for any other. Returns its bubble. */
export function appendMsg(text: string, role: string, isStream = false): HTMLElement {
  const { row, bubble } = newRow(text, role)
  bubble.classList.toggle('typing', isStream)
  showAtEnd(row)
  return bubble
}

export function appendResults(lines: string[]): void {
  const { row, bubble } = newRow(lines.join('\n'), 'ai')
  bubble.classList.add('results')
  showAtEnd(row)
}

/** Shows a message that waits for the running turn, until the returned row is removed. */
export function appendWaiting(text: string): HTMLElement {
  const { row } = newRow(text, 'user')
  document.getElementById('chatWaiting')?.append(row)
  return row
}

/** A row for a reply that is still arriving. It is rendered at most once a frame, and never after `ended`. */
export function replyRow(ended: AbortSignal) {
  const { row, bubble } = newRow('', 'ai')
  row.classList.add('reply')
  bubble.classList.add('typing')
  showAtEnd(row)
  const show = growingText(bubble)
  let [latest, frame] = ['', 0]
  const render = () => {
    frame = 0
    if (ended.aborted) return
    show(latest)
    // An undo has rebuilt the pane meanwhile.
    if (!row.isConnected) showAtEnd(row)
  }
  return {
    grow(text: string) {
      latest = text
      frame ||= requestAnimationFrame(render)
    },
    /** Without a text the row goes. */
    finish(text: string | undefined) {
      cancelAnimationFrame(frame)
      bubble.classList.remove('typing')
      if (text === undefined || ended.aborted) return row.remove()
      latest = text
      render()
    },
  }
}

appendMsg(GREETING, 'ai')

const published = publish({ appendMsg, renderBubble, showMissedRows })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
