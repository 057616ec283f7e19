import * as v from 'valibot'
import { NetworkChain } from './network-segment'
import { flag, number, text } from './plain-values'

/** A size in mm that something can be cut from. */
const size = v.pipe(number, v.minValue(1, 'should be at least 1 mm'))

export const NetworkPanelsRequest = v.object(
  {
    internal: v.object({ segments: NetworkChain }, 'should be a record with segments'),
    /** Width between the cabinet's side panels, mm. Every duct is as wide. */
    internalW: size,
  },
  'The request should be a record with internal and internalW.',
)

/** One row of the duct cut list. */
export interface NetworkPanel {
  name: string
  qty: number
  /** Along the duct, on the face toward it. */
  lengthMm: number
  /** Clear height of the duct where the panel begins and ends. */
  heightStartMm: number
  heightEndMm: number
  note: string
}

export type NetworkPanelsReply =
  { success: true; panels: NetworkPanel[] } | { success: false; error?: string }

const numberOr = (otherwise: number) => v.nullish(number, otherwise)
const textOrEmpty = v.nullish(text, '')

const HeightPoint = v.object({ nz: number, ny: number }, 'should be a point with nz and ny')
const PlanPoint = v.object({ nx: number, nz: number }, 'should be a point with nx and nz')

/**
 * A brace or shelf as the designer stores it. Positions are shares of the inner cavity: `nx` from the left wall, `ny`
 * from the floor, `nz` from the baffle.
 */
export const Partition = v.object({
  type: v.picklist(['h_brace', 'v_shelf']),
  id: numberOr(0),
  label: textOrEmpty,
  nx: numberOr(0.5),
  ny: numberOr(0.5),
  nz: numberOr(0.5),
  thickMm: numberOr(0),
  /** An "acoustic_divider" parts two chambers, and one that the window placed itself two driver groups. */
  role: textOrEmpty,
  mwAutoDivider: v.nullish(flag, false),
  /** "transverse" stands across the depth; any other shelf runs from front to back. */
  axis: textOrEmpty,
  /** Turn in plan of a shelf that runs from front to back. */
  angleDeg: numberOr(0),
  spanNxStart: numberOr(0),
  spanNxEnd: numberOr(1),
  spanNyStart: numberOr(0),
  spanNyEnd: numberOr(1),
  spanNzStart: numberOr(0),
  spanNzEnd: numberOr(1),
  /** Free outline of a shelf seen from the side. */
  corners: v.nullish(v.object({ c1: HeightPoint, c2: HeightPoint, c3: HeightPoint, c4: HeightPoint })),
  /** Free ends of a shelf in plan. */
  planPoints: v.nullish(v.object({ p1: PlanPoint, p2: PlanPoint })),
  /** Free outline of a brace in plan. */
  polyPoints: v.nullish(v.array(PlanPoint)),
  holes: v.nullish(
    v.array(v.object({ nx: numberOr(0.5), ny: v.nullish(number), nz: v.nullish(number) })),
    [],
  ),
  /** Share of `holeRWidthMm`, or else of the inner width. */
  holeR: numberOr(0.07),
  holeRWidthMm: v.nullish(number),
})

export const InternalPanelsRequest = v.object(
  {
    /** Every element of the designer; only braces and shelves are cut. */
    elements: v.pipe(
      v.array(v.looseObject({ type: v.string() }), 'should be the list of elements'),
      v.filterItems(({ type }) => type === 'h_brace' || type === 'v_shelf'),
      v.array(Partition),
    ),
    /** Whether the simulation takes structural panels as open: one that nearly closes the box then says so. */
    panelsAreOpen: v.optional(flag, false),
    /** Inner size at the front, mm. */
    iW: size,
    iH: size,
    iD: size,
    /** Of a cabinet with a nose, or whose back is lower (`tiltDeg`) or narrower (`taperDeg`); `T` is its wall, mm. */
    taper: v.optional(
      v.object({
        T: number,
        tiltDeg: numberOr(0),
        taperDeg: numberOr(0),
        noseWidthMm: numberOr(0),
        noseLengthMm: numberOr(0),
      }),
    ),
  },
  'The request should be a record with elements, iW, iH and iD.',
)

export type Partition = v.InferOutput<typeof Partition>
export type InternalPanelsRequest = v.InferOutput<typeof InternalPanelsRequest>
