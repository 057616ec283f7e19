/*
 * Checks what a request for the sheet brings: the box's geometry, its bill of materials and, where
 * given, a simulation, texts, vents and dividers. The records built here name the fields that get
 * through: valibot's `object` drops every other key from its output, so a new field has to be
 * listed before the sheet can read it.
 */
import * as v from 'valibot'
import { BomResult, count } from './bom'
import { Partition } from './cad'
import { flag, number, text } from './plain-values'
import { angle, boxLength, notNegative } from './shell-request'

const record = <Entries extends v.ObjectEntries>(entries: Entries) => v.object(entries, 'should be a record')
const listOf = <Item extends v.GenericSchema>(item: Item) => v.array(item, 'should be a list')

/**
 * Coordinates may be negative, unlike the sizes below, but not infinite.
 */
const position_mm = record({ x: number, y: number, z: number })
/**
 * A null or absent text reads as '', and an absent `meta` as four of them.
 */
const Meta = record({
  name: v.nullish(text, ''),
  date: v.nullish(text, ''),
  material: v.nullish(text, ''),
  boxType: v.nullish(text, ''),
})

/** What the sheet reads of a `PortEntry` or a `Vent`. */
const Port = record({
  id: text,
  position_mm,
  positionSource: v.optional(text),
  dimensions_mm: record({
    diameter: notNegative,
    length: v.nullish(notNegative),
    count,
    slotWidth: v.optional(notNegative),
  }),
  isSideways: v.optional(flag),
})

/** What the sheet reads of a `GeometryModel`. */
const Geometry = record({
  cabinet: record({
    width_mm: boxLength,
    height_mm: boxLength,
    depth_mm: boxLength,
    wallThickness_mm: boxLength,
    shape: record({
      tiltDeg: angle,
      taperDeg: angle,
      noseWidthMm: v.optional(notNegative, 0),
      noseLengthMm: v.optional(notNegative, 0),
    }),
  }),
  drivers: listOf(record({ id: text, position_mm, cutoutDiameter_mm: notNegative })),
  ports: listOf(Port),
  panels: listOf(record({ id: text, name: text, shape: text, dimensions_mm: v.record(text, number) })),
})

/** What the sheet reads of a `SimResult`. */
const Simulation = record({
  frequencies: listOf(number),
  spl: listOf(number),
  metrics: record({
    f3: number,
    maxSPL: number,
    portRecommendation: v.nullish(record({ widthMm: v.optional(number) })),
  }),
})

/**
 * Null passes for `simulation` but not for `vents`, which may only be absent; null `dividers`
 * become an empty list.
 */
export const PresentationRequest = v.object(
  {
    geometry: Geometry,
    bom: BomResult,
    simulation: v.nullish(Simulation),
    meta: v.optional(Meta, {}),
    vents: v.optional(listOf(Port)),
    /** The airtight ones, which a tube may run into. A project's odd record mustn't cost the whole sheet. */
    dividers: v.optional(v.fallback(listOf(Partition), [])),
  },
  'The request should be a record with geometry, bom, simulation and meta.',
)

/**
 * The request after the check, with defaults filled in: `meta.name` is a string even if none was
 * sent.
 */
export type PresentationRequest = v.InferOutput<typeof PresentationRequest>
