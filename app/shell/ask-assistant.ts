import { switchView, viewButton } from './frame/views'
import { page, publish } from './page'
import { toast } from './page-helpers'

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

function clearAiChat(): void {
  const { chatHistory } = page
  const question = `Hapus ${chatHistory?.length} pesan riwayat chat AI? Ini tidak bisa dibatalkan (tapi tidak mengubah desain/project Anda sama sekali).`
  if (chatHistory?.length && !confirm(question)) return
  page.endAiTurns?.()
  // In place, because the assistant and the project file hold the same list.
  if (chatHistory) chatHistory.length = 0
  document.getElementById('chatMsgs')?.replaceChildren()
  page.appendMsg?.(
    'Chat baru dimulai — riwayat sebelumnya sudah dihapus. Saya akan baca ulang state desain dari awal (get_design_state), bukan dari angka di percakapan sebelumnya.',
    'ai',
  )
  toast('✓ Riwayat chat AI dihapus — mulai percakapan baru')
}

const published = publish({ askAI, generateFromPrompt, clearAiChat })
type Published = typeof published
declare module './page' {
  interface Page extends Published {}
}
