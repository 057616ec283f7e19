import type {
  Dispatched,
  DispatchResult,
  IdentifyRequest,
  ParamRead,
  ParamWrite,
  Transport,
} from '../transport/transport'

/** Counted over the whole program. These ids stay here; the client numbers its frames itself. */
let nextTransactionId = 1

export const mapDispatchToCommandStatus = (result: DispatchResult) =>
  result === 'OK' || result === 'CLAMPED' ? 'APPLIED' : 'FAILED'

async function acknowledged<Reply extends Dispatched>(send: () => Promise<Reply>) {
  const transaction_id = nextTransactionId++
  const reply = await send()
  return { transaction_id, status: mapDispatchToCommandStatus(reply.dispatch_result), ...reply }
}

/** Numbers every request, and shapes the transport's reply into an acknowledgement. */
export const createCommandApi = (transport: Transport) => ({
  sendParamWrite: (request: ParamWrite) => acknowledged(() => transport.sendParamWrite(request)),
  sendParamRead: (request: ParamRead) => acknowledged(() => transport.sendParamRead(request)),
  sendIdentify: (request: IdentifyRequest) =>
    acknowledged(async () => ({ dispatch_result: (await transport.sendIdentify(request)).dispatch_result })),
  connect: () => transport.connect(),
  disconnect: () => transport.disconnect(),
  isConnected: () => transport.isConnected(),
  nextTelemetrySnapshot: (seq: number) => transport.nextTelemetrySnapshot(seq),
})
