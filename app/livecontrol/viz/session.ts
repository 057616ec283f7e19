import { MSG_TYPE } from './codes'
import type { WireFrame } from './frame'

/** What a role may do is the device's decision. */
export const ROLE = { FACTORY: 0, FIELD_USER: 1 } as const

/** HMAC-SHA-256 of the nonce, keyed with the secret's UTF-8 bytes. */
export async function computeHmac(secret: string, nonce: Uint8Array): Promise<Uint8Array> {
  // Web Crypto refuses an empty key. HMAC fills every key up with zeros, so one zero is the same key.
  const keyBytes = new TextEncoder().encode(secret || '\0')
  const key = await crypto.subtle.importKey('raw', keyBytes, { name: 'HMAC', hash: 'SHA-256' }, false, [
    'sign',
  ])
  return new Uint8Array(await crypto.subtle.sign('HMAC', key, new Uint8Array(nonce)))
}

/** States the role and answers the device's challenge. The secret itself never goes on the wire. */
export async function proveRole(
  request: (msgType: number, payload: Uint8Array) => Promise<WireFrame>,
  role: number,
  secret: string,
): Promise<void> {
  const challenge = await request(MSG_TYPE.SESSION_HELLO, Uint8Array.of(role))
  if (challenge.msgType !== MSG_TYPE.ERROR) {
    const result = await request(MSG_TYPE.SESSION_AUTH, await computeHmac(secret, challenge.payload))
    if (result.msgType !== MSG_TYPE.ERROR && result.payload[0] === 1) return
  }
  throw new Error('authentication failed')
}
