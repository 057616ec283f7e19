import { APIConnectionError, APIError } from 'openai'
import { Refusal } from '../refusal'

const BAD_GATEWAY = 502

export const FAILURES = {
  wrongKey: 'API key ditolak oleh penyedia AI. Periksa key di ⚙ Settings.',
  noBalance: 'Saldo akun penyedia AI habis. Isi ulang saldonya, lalu coba lagi.',
  refused: 'Penyedia AI menolak permintaan ini',
  busy: 'Penyedia AI sedang sibuk atau bermasalah. Coba lagi sebentar lagi.',
  noConnection: 'Tidak bisa terhubung ke penyedia AI. Periksa koneksi internet.',
  broken: 'Jawaban penyedia AI terputus sebelum selesai.',
  silent: 'Penyedia AI terlalu lama tidak menjawab.',
}

export const failure = (text: string) => new Refusal(text, BAD_GATEWAY)

/**
 * What the user is told of an error on the way to the provider. The error itself must go no further, not even to the
 * log: it may quote the key.
 */
export function providerFailure(error: unknown, key: string): Refusal {
  if (error instanceof Refusal) return error
  if (error instanceof APIConnectionError) return failure(FAILURES.noConnection)
  if (!(error instanceof APIError) || !error.status) return failure(FAILURES.broken)
  if (error.status === 401 || error.status === 403) return failure(FAILURES.wrongKey)
  if (error.status === 402) return failure(FAILURES.noBalance)
  if (error.status === 429 || error.status >= 500) return failure(FAILURES.busy)
  // The reason helps: mostly the conversation has grown too long.
  return failure(`${FAILURES.refused}: ${withoutKey(error.message, key).slice(0, 300)}`)
}

/** Providers also quote a key by its two ends. */
const withoutKey = (text: string, key: string) =>
  text.replace(/\S+/g, word => (word.includes(key.slice(0, 6)) || word.includes(key.slice(-4)) ? '…' : word))
