import { inLanguage, type Wording } from '../language'
import { Refusal } from '../refusal'

const BAD_GATEWAY = 502

export const FAILURES = {
  wrongKey: {
    id: 'API key ditolak oleh penyedia AI. Periksa key di ⚙ Settings.',
    en: 'The AI provider rejects the API key. Check it in ⚙ Settings.',
  },
  noBalance: {
    id: 'Saldo akun penyedia AI habis. Isi ulang saldonya, lalu coba lagi.',
    en: "The AI provider's account is out of credit. Top it up, then try again.",
  },
  refused: {
    id: 'Penyedia AI menolak permintaan ini',
    en: 'The AI provider refused this request',
  },
  tooLong: {
    id: 'Percakapan ini terlalu panjang untuk penyedia AI. Tekan "Clear Chat", lalu tanyakan lagi.',
    en: 'This conversation is too long for the AI provider. Press "Clear Chat" and ask again.',
  },
  busy: {
    id: 'Penyedia AI sedang sibuk atau bermasalah. Coba lagi sebentar lagi.',
    en: 'The AI provider is busy or in trouble. Try again in a moment.',
  },
  noConnection: {
    id: 'Tidak bisa terhubung ke penyedia AI. Periksa koneksi internet.',
    en: "Can't reach the AI provider. Check the internet connection.",
  },
  broken: {
    id: 'Jawaban penyedia AI terputus sebelum selesai.',
    en: "The AI provider's reply broke off before its end.",
  },
  silent: {
    id: 'Penyedia AI terlalu lama tidak menjawab.',
    en: 'The AI provider took too long to answer.',
  },
}

/** @param detail what the provider itself says */
export const failure = (text: Wording, detail = '') => new Refusal(inLanguage(text) + detail, BAD_GATEWAY)

/** What the user is told of an answer other than a reply. */
export async function answeredFailure(response: Response, key: string): Promise<Refusal> {
  const { status } = response
  const answer = await response.text().catch(() => '')
  if (status === 401 || status === 403) return failure(FAILURES.wrongKey)
  if (status === 402) return failure(FAILURES.noBalance)
  if (status === 429 || status >= 500) return failure(FAILURES.busy)
  const reason = reasonIn(answer)
  const isTooLong = status === 413 || (status === 400 && SPEAKS_OF_LENGTH.test(reason))
  const detail = withoutKey(`${status} ${reason}`, key).slice(0, 300)
  return isTooLong ? failure(FAILURES.tooLong, ` (${detail})`) : failure(FAILURES.refused, `: ${detail}`)
}

/** Each provider says it in its own words, such as "maximum context length" or "prompt is too long: 210000 tokens". */
const SPEAKS_OF_LENGTH = /length|too (long|large)|context (size|window)|\btokens\b/i

/** Mostly a record with the text of an error; in place of a record anything may come. */
function reasonIn(answer: string): string {
  try {
    return String(JSON.parse(answer).error.message)
  } catch {
    return answer
  }
}

/** Providers also quote a key by its two ends. */
const withoutKey = (text: string, key: string) =>
  text.replace(/\S+/g, word => (word.includes(key.slice(0, 6)) || word.includes(key.slice(-4)) ? '…' : word))
