import { type ChatMessage, type ReplyEvent, textEvent } from '../../../contract/assistant/chat'
import { ARTICLES, type Article } from './articles'

const HOW_TO_ADD_A_KEY =
  'Untuk jawaban tentang desain Anda sendiri, atau untuk mengubahnya lewat chat, simpan API key di FILE → ⚙ Settings.'

const OFFLINE = '*Mode offline: pengetahuan umum, bukan hasil hitungan dari desain yang sedang terbuka.*'

/** The article that shares the most words with the question; of equals the first. */
function articleFor(question: string): Article | undefined {
  const scores = ARTICLES.map(({ words }) => words.filter(word => word.test(question)).length)
  const best = Math.max(...scores)
  return best > 0 ? ARTICLES[scores.indexOf(best)] : undefined
}

function answerTo(question: string): string {
  const article = articleFor(question.toLowerCase())
  if (article) return [`**${article.title}**`, ...article.lines, '', OFFLINE].join('\n')
  const subjects = ARTICLES.map(({ title }) => `• ${title}`)
  return ['Tanpa API key saya hanya bisa menjelaskan topik berikut:', ...subjects, '', HOW_TO_ADD_A_KEY].join(
    '\n',
  )
}

/** Answers the newest question from the local knowledge base, with the events of a provider's reply. */
export async function* offlineReply(messages: ChatMessage[]): AsyncGenerator<ReplyEvent> {
  yield textEvent(answerTo(messages.findLast(({ role }) => role === 'user')?.content ?? ''))
  yield { finish_reason: 'stop' }
}
