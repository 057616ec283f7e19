import { switchView, viewButton } from './frame/views'
import { page, publish } from './page'

const field = (id: string) => document.getElementById(id) as HTMLInputElement | HTMLTextAreaElement | null

/** Puts a question to the assistant from anywhere in the window. */
function askAI(question: string): void {
  switchView('ai', viewButton('ai'))
  const input = field('chatInput')
  if (input) input.value = question
  page.sendChat?.()
}

/** Sends the right rail's design prompt. */
function generateFromPrompt(): void {
  const prompt = field('quickPrompt')
  const question = prompt?.value.trim()
  if (!prompt || !question) return
  prompt.value = ''
  askAI(question)
}

const published = publish({ askAI, generateFromPrompt })
declare module './page' {
  interface Page extends MembersOf<typeof published> {}
}
