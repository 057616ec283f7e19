// The Connection card: Connect builds the whole live link, Disconnect takes all of it down again.

import { messageOf } from '../shell/message-of'
import { page, publish, withdraw } from '../shell/page'
import { checkServer, post, type Reply } from '../shell/server/design-server'
import { linkChanged } from './components/link-doubt'
import { type ControlService, createControlService } from './control/control-service'
import { createDeviceStore } from './control/device-store'
import { claimController } from './only-window'
import { createLiveProvider } from './providers/live-provider'
import { closeTestSignal, openTestSignal } from './test-signal'
import { RealTransportAdapter } from './transport/real-transport'
import { renderCrossoverAlignmentView } from './views/crossover/crossover-view'
import { renderDynamicsLimiterView } from './views/dynamics/dynamics-view'
import { renderCabinetEqView } from './views/eq/eq-views'

/** The device's own identity is never read into it. */
const lcDeviceStore = createDeviceStore({
  device_id: 'VIZ-001',
  model: 'VIZ R4-K Class C',
  firmware_version: 'v0.1.0-skeleton',
  cabinet_signature_state: 'EMPTY',
  cabinet_signature_version: 0,
})

/** What one press on Connect has built so far. */
interface Connection {
  letGo?: () => void
  service?: ControlService
  unmountViews?: () => void
}

let current: Connection | undefined

function showStatus(text: string, tone = ''): void {
  const status = document.getElementById('lc_status')
  if (status) Object.assign(status, { textContent: text, className: `lc-status ${tone}` })
}

async function askForSecret(): Promise<string> {
  const { secret, error } = await post<Reply & { secret?: string }>('/viz/secret', {})
  if (secret === undefined) throw new Error(error)
  return secret
}

export async function vizLiveConnect(): Promise<void> {
  if (current) return
  const mine: Connection = {}
  current = mine
  showStatus('CONNECTING…', 'warn')
  try {
    mine.letGo = await claimController()
    if (current !== mine) return mine.letGo()
    const secret = await askForSecret()
    if (current !== mine) return
    const transport = new RealTransportAdapter({
      wsUrl: `ws://${location.host}/viz-bridge`,
      role: 'FACTORY',
      secret,
    })
    mine.service = createControlService(lcDeviceStore, transport)
    await mine.service.connectDevice()
    if (current !== mine) return mine.service.disconnectDevice()

    const showLink = () => {
      const stands = transport.isConnected()
      if (stands) showStatus('CONNECTED (FACTORY)', 'ok')
      else showStatus('RECONNECTING…', 'warn')
      linkChanged(stands)
    }
    transport.onLinkChange(() => {
      if (current !== mine) return
      showLink()
      // The link runs through the design server, which may be what has gone or come back.
      checkServer()
    })
    showLink()
    mine.unmountViews = mountViews(transport, mine.service)
  } catch (error) {
    // One that Disconnect has cancelled is released already, and the status may be a newer one's.
    if (current !== mine) return
    vizLiveDisconnect()
    showStatus(`FAILED: ${messageOf(error)}`, 'bad')
  }
}

export function vizLiveDisconnect(): void {
  const ended = current
  current = undefined
  // The link first: a field that is removed commits whatever was half typed in it.
  ended?.service?.disconnectDevice()
  ended?.unmountViews?.()
  ended?.letGo?.()
  showStatus('DISCONNECTED')
}

/** Returns what takes them down again. */
function mountViews(transport: RealTransportAdapter, service: ControlService): () => void {
  const mounts = ['lc_cabinet_eq_mount', 'lc_crossover_mount', 'lc_dynamics_limiter_mount'].map(
    id => document.getElementById(id)!,
  )
  const { device_id } = lcDeviceStore.getState()
  const bus = openTestSignal()
  const unmountEq = renderCabinetEqView(mounts[0], device_id, createLiveProvider(service, lcDeviceStore), bus)
  const crossover = renderCrossoverAlignmentView(mounts[1], device_id, transport)
  const dynamics = renderDynamicsLimiterView(mounts[2], device_id, transport, bus)

  publish({
    __liveControlSyncGroupCrossover: crossover.syncFromDriverGroup,
    __liveControlGroupRemoved: crossover.groupRemoved,
  })
  // The device starts from the design, not from what an earlier connection has left there.
  page.sendGroupCrossovers?.()

  return () => {
    withdraw('__liveControlSyncGroupCrossover', '__liveControlGroupRemoved')
    unmountEq()
    crossover.unmount()
    dynamics.unmount()
    closeTestSignal()
    for (const mount of mounts) mount.replaceChildren()
  }
}

declare module '../shell/page' {
  interface Page {
    /**
     * While a device is connected: writes that driver group's crossover and delay to it. It never fails, and tells
     * whether the device now holds them; else a notice says why not, or what it cost.
     */
    __liveControlSyncGroupCrossover(index: number): Promise<boolean>
    /** While a device is connected: a group has left the design, though not the device. */
    __liveControlGroupRemoved(): void
  }
}
