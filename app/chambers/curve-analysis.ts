// What the assistant is told about a layout and a response. They need no page, so any program may import them.
export { computeDividerCrossings } from './layout/crossings'
export { computeLayoutOverlaps } from './layout/overlaps'
export {
  computeDriverPortClearanceWarnings,
  computePortClearanceWarnings,
  computePortProtrusionWarnings,
} from './layout/ports'
export { computeSpanRangeWarnings } from './layout/span-ranges'
export { detectSplAnomalies } from './notches'
