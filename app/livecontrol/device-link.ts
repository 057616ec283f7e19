// The layers between an editor and the controller, from the wire upward, for the console and for other pages.
import { publish } from '../shell/page'
import { createCommandApi, mapDispatchToCommandStatus } from './control/command-api'
import { createControlService, mapAckToUiCommandState } from './control/control-service'
import { createDeviceStore } from './control/device-store'
import { createLiveProvider } from './providers/live-provider'
import { createSimulationProvider, defaultEqFixture } from './providers/simulation-provider'
import { PARAM_RANGE, parseEqBandId } from './transport/addresses'
import { RealTransportAdapter } from './transport/real-transport'
import { SimulatedTransportAdapter } from './transport/simulated-transport'
import { HEARTBEAT_INTERVAL_MS, RECONNECT_BACKOFF_MS, VizClient } from './viz/client'
import * as codes from './viz/codes'
import { crc32 } from './viz/crc32'
import { decodeMeterPayload } from './viz/device-reports'
import * as frame from './viz/frame'
import { FrameReader } from './viz/frame-reader'
import { ACK_MAX_RETRY, ACK_TIMEOUT_MS } from './viz/request-table'
import { computeHmac, ROLE } from './viz/session'
import * as valueLayouts from './viz/value-layouts'

/**
 * The three spread modules contribute every export they have, so exporting something new from one
 * of them publishes it too. Where two entries share a name, the later one in this literal wins.
 * The result is kept only for its type, which the declaration below reads.
 */
const published = publish({
  ...codes,
  ...frame,
  ...valueLayouts,
  crc32,
  FrameReader,
  ROLE,
  computeHmac,
  decodeMeterPayload,
  VizClient,
  ACK_TIMEOUT_MS,
  ACK_MAX_RETRY,
  HEARTBEAT_INTERVAL_MS,
  RECONNECT_BACKOFF_MS,
  PARAM_RANGE,
  parseEqBandId,
  RealTransportAdapter,
  SimulatedTransportAdapter,
  createDeviceStore,
  createCommandApi,
  mapDispatchToCommandStatus,
  createControlService,
  mapAckToUiCommandState,
  createLiveProvider,
  createSimulationProvider,
  defaultEqFixture,
})
/**
 * Interface merging adds these members to the shell's `Page`, so other modules can use them with
 * their types. They are derived from the object above: an entry added or removed there needs no
 * second edit here.
 */
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
