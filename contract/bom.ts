import * as v from 'valibot'
import { flag, number, text } from './plain-values'
import { angle, boxLength, notNegative } from './shell-request'

const COUNT = 'should be a whole number from 0 to 1000'
export const count = v.pipe(v.number(COUNT), v.integer(COUNT), v.minValue(0, COUNT), v.maxValue(1000, COUNT))

/** `w` and `h` enclose the outer face, mm. */
const BomPanel = v.object({
  name: text,
  qty: number,
  w: number,
  h: number,
  t: number,
  desc: v.optional(text),
})

/** A brace or shelf, and those like it. `area` is that of one outline, mm². */
const InnerPanel = v.object({
  ...BomPanel.entries,
  qty: count,
  w: boxLength,
  h: boxLength,
  t: boxLength,
  area: notNegative,
})

export const BomRequest = v.object(
  {
    /** Outer size at the front, and the wall, mm. */
    W: boxLength,
    H: boxLength,
    D: boxLength,
    wallT: boxLength,
    material: v.optional(text, 'mdf'),
    boxType: v.optional(text, 'sealed'),
    /** cm; the diameter is a slot's height. */
    portDiam: v.optional(notNegative, 0),
    portLen: v.optional(notNegative, 0),
    portCount: v.optional(count, 1),
    /** What stands in the designer. The bill says which of these it wasn't told. */
    braceCount: v.optional(count),
    dividerPresent: v.optional(flag),
    terminalCount: v.optional(count),
    dampingCount: v.optional(count),
    /** All braces and shelves as they are cut. Without them, those that are counted are listed as large as the cavity. */
    innerPanels: v.optional(v.pipe(v.array(InnerPanel, 'should be a list'), v.maxLength(1000))),
    tilt: v.optional(angle, 0),
    taper: v.optional(angle, 0),
    noseW: v.optional(notNegative, 0),
    noseLen: v.optional(notNegative, 0),
    /** mm; 0 for round ports. */
    slotW: v.optional(notNegative, 0),
  },
  'The request should be a record with W, H, D and wallT.',
)

/** `price` is that of the whole row. */
const Accessory = v.object({ name: text, qty: number, unit: text, price: number })

/** Money is in rupiah. */
export const BomResult = v.object(
  {
    panels: v.array(BomPanel, 'should be a list'),
    accessories: v.array(Accessory, 'should be a list'),
    sheets: number,
    woodTotal: number,
    accTotal: number,
    total: number,
    /** Of the panels' outer faces, m² */
    totalArea: number,
    /** The kinds of part whose count the request left out. */
    notCounted: v.optional(v.array(text), []),
  },
  'should be a bill of materials',
)

export type InnerPanel = v.InferOutput<typeof InnerPanel>
export type BomRequest = v.InferInput<typeof BomRequest>
/** With every default filled in. */
export type CheckedBomRequest = v.InferOutput<typeof BomRequest>
export type BomPanel = v.InferOutput<typeof BomPanel>
export type Accessory = v.InferOutput<typeof Accessory>
export type BomResult = v.InferOutput<typeof BomResult>
