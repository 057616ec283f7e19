// What a row, a band or the limiter says about its last read or write.
import { isEnglish } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'

export interface Status {
  text: string
  /** Its class; muted without one. */
  tone: 'ok' | 'warn' | 'bad' | ''
}

export const LOADING: Status = { text: 'loading…', tone: '' }
export const succeeded = (text: string): Status => ({ text, tone: 'ok' })
export const failed = (text: string): Status => ({ text, tone: 'bad' })
const WRITING = 'writing…'
export const writing = ({ tone }: Status): Status => ({ text: WRITING, tone })
export const isWriting = ({ text }: Status) => text === WRITING
export const readFailed = (error: unknown) => failed(`read failed: ${messageOf(error)}`)
export const writeFailed = (error: unknown) => failed(`write failed: ${messageOf(error)}`)

export const notSent = () => (isEnglish() ? 'not sent' : 'tidak dikirim')

/** An empty field is not a 0, which would mean no high-pass, or a ceiling of 0 dB. */
export const needsNumber = (field: string) =>
  failed(`${notSent()}: ${field} ${isEnglish() ? 'needs a number' : 'harus berisi angka'}`)

/** The transport reads nothing while it isn't connected, and nothing is no value. */
export async function valueRead<Value>(read: Promise<Value | null>): Promise<Value> {
  const value = await read
  if (!value) throw new Error('not connected')
  return value
}
