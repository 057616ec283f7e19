/** A deep copy as a file would hold it: without functions and undefined members, and with null for NaN. */
export const jsonCopy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value))
