// Which signal is REF. It is always one, never a sum.
import { clamp } from '../../../core/numbers'
import { isRefInternal, M } from '../state'
import { ensureCtx, unplug } from './engine'

let connected: AudioNode | null = null

/** The node whose first output is REF just now. */
function activeRefNode(): AudioNode | null {
  const withRefChannel = M.mics.filter(slot => slot.nativeSplitter)
  if (isRefInternal()) return M.genGain ?? withRefChannel[0]?.nativeSplitter ?? null
  return M.refGain ?? withRefChannel.find(slot => slot.deviceId === M.refMode)?.nativeSplitter ?? null
}

/** Call it whenever the REF device, the generator or a host capture has come or gone. */
export function connectRef(): void {
  const node = activeRefNode()
  if (node === connected || !M.refBus) return
  unplug(connected, M.refBus)
  node?.connect(M.refBus, 0)
  connected = node
}

/** Cuts only REF's own branch: slots may listen to the same source. */
export function disconnectRefInputRoute(): void {
  unplug(M.refSource, M.refRouteTarget)
  M.refSplitter?.disconnect()
  M.refSplitter = M.refRouteTarget = null
}

/** Leads the chosen channel of a platform input to `refGain`. */
export function routeRefInput(): void {
  if (!M.refSource || !M.refGain) return
  disconnectRefInputRoute()
  M.refChannel = clamp(M.refChannel, 0, M.refChannelCount - 1)
  if (M.refChannelCount > 1) {
    M.refSplitter = ensureCtx().createChannelSplitter(M.refChannelCount)
    M.refSplitter.connect(M.refGain, M.refChannel)
  }
  M.refRouteTarget = M.refSplitter ?? M.refGain
  M.refSource.connect(M.refRouteTarget)
}
