/*
 * Publishes a page function that, after a confirmation, ends the turns, empties the conversation
 * with its pane and opens the next one with a notice. An empty history is cleared without asking.
 */
import { publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import { chatHistory } from './history'
import { appendMsg } from './pane'
import { endAiTurns } from './turns'

function clearAiChat(): void {
  const question = `Hapus ${chatHistory.length} pesan riwayat chat AI? Ini tidak bisa dibatalkan (tapi tidak mengubah desain/project Anda sama sekali).`
  if (chatHistory.length && !confirm(question)) return
  // Before the list is emptied: a turn still running would push its answers into the new
  // conversation.
  endAiTurns()
  // In place, because the project file holds the same list.
  chatHistory.length = 0
  document.getElementById('chatMsgs')?.replaceChildren()
  appendMsg(
    'Chat baru dimulai — riwayat sebelumnya sudah dihapus. Saya akan baca ulang state desain dari awal (get_design_state), bukan dari angka di percakapan sebelumnya.',
    'ai',
  )
  toast('✓ Riwayat chat AI dihapus — mulai percakapan baru')
}

const published = publish({ clearAiChat })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
