// The protocol's code tables. Every value is one byte on the wire.

export const MSG_TYPE = {
  PARAM_WRITE: 0,
  PARAM_READ: 1,
  IDENTIFY: 2,
  TELEMETRY_REQUEST: 3,
  CONTEXT_ATTACH: 4,
  ACK: 5,
  ERROR: 6,
  METER_DATA: 7,
  DEVICE_INFO: 8,
  PRESET_LOAD: 9,
  PRESET_SAVE: 10,
  SUBSCRIBE: 11,
  UNSUBSCRIBE: 12,
  HEARTBEAT: 13,
  SESSION_HELLO: 14,
  SESSION_CHALLENGE: 15,
  SESSION_AUTH: 16,
  SESSION_RESULT: 17,
} as const

/** First byte of the reply to a write or a read. */
export const COMMAND_STATUS = {
  REQUEST_RECEIVED: 0,
  ACCEPTED: 1,
  REJECTED: 2,
  APPLIED: 3,
  FAILED: 4,
} as const

/** Second byte of the reply to a write. */
export const DISPATCH_RESULT = { OK: 0, DENIED: 1, CLAMPED: 2, UNKNOWN_MESSAGE: 3 } as const

/** Third byte of the reply to a write. */
export const DENIAL_REASON = { NONE: 0, INVALID: 1, NOT_PERMITTED: 2 } as const

/** The decoder reports the first four. */
export const FRAME_ERROR = {
  INVALID_MAGIC: 0,
  UNSUPPORTED_VERSION: 1,
  INVALID_PAYLOAD_LENGTH: 2,
  CRC_FAILURE: 3,
  MALFORMED_FRAME: 4,
  UNAUTHENTICATED: 5,
} as const

/** No value layout carries a tag: the parameter's id says what follows. */
export const VALUE_TAG = { FLOAT32: 0x01, BOOL: 0x02, ENUM_U8: 0x03, INT32: 0x04 } as const
