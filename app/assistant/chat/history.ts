import type { ChatMessage } from '../../../contract/assistant/chat'
import { publish } from '../../shell/page'

/** The whole conversation. Clear Chat and the project loader change it in place. */
export const chatHistory: ChatMessage[] = []

const published = publish({
  get chatHistory() {
    return chatHistory
  },
  set chatHistory(messages) {
    chatHistory.splice(0, chatHistory.length, ...messages)
  },
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
