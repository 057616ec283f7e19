import { connect, type Socket } from 'node:net'
import type { WebSocket } from '@fastify/websocket'
import { Refusal } from '../refusal'
import type { TcpAddress } from '../settings'

const CONNECT_LIMIT_MS = 3000
/** The window's heartbeat asks every 5 s, so a pulled cable shows as silence. */
const SILENCE_LIMIT_MS = 8000

/** How long the device has to follow when the window has ended. */
const END_LIMIT_MS = 3000

/**
 * Drops what is still on its way. After a plain close the system would go on offering it for minutes, and a cable
 * that is plugged in again would bring the device writes that have long been reported as failed.
 */
const abandon = (device: Socket) => device.resetAndDestroy()

function takeLeave(device: Socket): void {
  if (device.connecting || device.destroyed) return void device.destroy()
  const limit = setTimeout(() => abandon(device), END_LIMIT_MS).unref()
  device.on('close', () => clearTimeout(limit))
  device.end().resume()
}

/** A connection of its own to the controller, which ends with the request's `caller`. */
export function reachDevice(address: TcpAddress, caller: Socket): Promise<Socket> {
  return new Promise((resolve, reject) => {
    const device = connect({ ...address, noDelay: true })
    const limit = setTimeout(() => device.destroy(), CONNECT_LIMIT_MS)
    device.on('connect', () => {
      clearTimeout(limit)
      resolve(device)
    })
    // Every failure is followed by the close, which is all that the bridge needs to know.
    device.on('error', () => {})
    device.on('close', () => {
      clearTimeout(limit)
      reject(new Refusal('The DSP controller does not take the connection.', 502))
    })
    caller.on('close', () => takeLeave(device))
  })
}

/** Passes bytes both ways, each side at the other's pace, until one of them ends. */
export function bridge(window: WebSocket, device: Socket): void {
  let silence: ReturnType<typeof setTimeout> | undefined
  const awaitAnswer = () => {
    // While the window holds the device back, we can't tell whether it speaks.
    silence = setTimeout(() => (device.isPaused() ? awaitAnswer() : abandon(device)), SILENCE_LIMIT_MS)
  }

  window.on('message', (bytes: Buffer) => {
    if (!device.writable) return
    if (!silence) awaitAnswer()
    if (!device.write(bytes)) window.pause()
  })
  device.on('drain', () => window.resume())

  device.on('data', bytes => {
    clearTimeout(silence)
    silence = undefined
    device.pause()
    window.send(bytes, () => device.resume())
  })

  const end = () => {
    clearTimeout(silence)
    // A paused socket would never read the answer to its close.
    window.resume()
    window.close()
  }
  if (device.destroyed) end()
  else device.on('close', end)
}
