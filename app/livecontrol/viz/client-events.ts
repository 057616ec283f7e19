/*
 * Gives the client typed events on top of the platform's EventTarget. Each listener is wrapped on
 * its way in, so one that throws is logged and cannot disturb the code that emitted. Listeners run
 * synchronously, inside the emit call.
 */
import type { FrameError, WireFrame } from './frame'

/** The client's events, each with its `detail`. */
export interface ClientEventDetails {
  meter: Uint8Array
  /** A frame that no request waits for. */
  unsolicited: WireFrame
  'frame-error': FrameError
  'socket-error': unknown
  disconnected: null
  reconnected: null
  'heartbeat-error': unknown
}

export type Emit = <Type extends keyof ClientEventDetails>(
  type: Type,
  detail: ClientEventDetails[Type],
) => void

type Listener = EventListenerOrEventListenerObject
/**
 * Holds one wrapper per listener. Removal and the platform's check for duplicates go by identity,
 * so a fresh wrapper each time would break both; the weak keys let unused listeners be collected.
 */
const guards = new WeakMap<Listener, EventListener>()

/** A browser only reports a listener's failure; Node would end the process. */
function guarded(listener: Listener): EventListener {
  const guard: EventListener =
    guards.get(listener) ??
    (event => {
      try {
        if (typeof listener === 'function') listener.call(event.currentTarget, event)
        else listener.handleEvent(event)
      } catch (error) {
        console.error('[VizClient] listener failed:', error)
      }
    })
  guards.set(listener, guard)
  return guard
}

export class ClientEvents extends EventTarget {
  /**
   * An arrow function in a field keeps its this when handed on as a bare function.
   */
  protected readonly emit: Emit = (type, detail) => this.dispatchEvent(new CustomEvent(type, { detail }))

  /** Listens to the events' details alone. */
  on<Type extends keyof ClientEventDetails>(
    type: Type,
    hear: (detail: ClientEventDetails[Type]) => void,
  ): void {
    // The listener registered is this new arrow function, so removeEventListener with hear does
    // not find it.
    this.addEventListener(type, event => hear((event as CustomEvent).detail))
  }

  override addEventListener(type: string, listener: Listener, options?: AddEventListenerOptions | boolean) {
    super.addEventListener(type, guarded(listener), options)
  }

  override removeEventListener(type: string, listener: Listener, options?: EventListenerOptions | boolean) {
    super.removeEventListener(type, guarded(listener), options)
  }
}
