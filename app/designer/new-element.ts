/*
 * Makes the record of a new element from its common fields and the defaults of its kind.
 * `newElement` finds the kind's function in `FIELDS_OF_KIND`, lets it pick what it needs from the
 * options, and drops whatever came out undefined. Options that a kind doesn't read are ignored
 * without notice. The choice of operator matters throughout: a default after `??` leaves a given 0
 * alone, while one after `||` also replaces 0 and empty text.
 */
import { type DesignElement, type ElementKind, ET } from '../../contract/design-element'

type Fields = Partial<DesignElement>

/** What a caller may say about a new element. Each kind takes what belongs to it. */
export type ElementOptions = Fields & { groupLabel?: string }

/**
 * A share of 0 is a real place, so only an absent value takes the default: an end of 0 stays 0 and
 * doesn't become 1.
 */
const spanNx = (opts: Fields) => ({ spanNxStart: opts.spanNxStart ?? 0, spanNxEnd: opts.spanNxEnd ?? 1 })
const spanNy = (opts: Fields) => ({ spanNyStart: opts.spanNyStart ?? 0, spanNyEnd: opts.spanNyEnd ?? 1 })
const spanNz = (opts: Fields) => ({ spanNzStart: opts.spanNzStart ?? 0, spanNzEnd: opts.spanNzEnd ?? 1 })

/**
 * Ties a marker to its driver group. `groupMarker` is also what keeps the list from offering to
 * rename or delete it.
 */
const marker = ({ groupIndex, groupId }: Fields) => ({ fixed: true, groupMarker: true, groupIndex, groupId })

/**
 * Raises the first letter only: 'rigging' becomes 'Rigging', and empty text stays empty.
 */
export const hardwareLabel = (kind: string) => kind.charAt(0).toUpperCase() + kind.slice(1)

/**
 * Typed over every `ElementKind`, so a kind added to the contract doesn't compile until it has its
 * defaults here.
 */
const FIELDS_OF_KIND: Record<ElementKind, (opts: ElementOptions) => Fields> = {
  [ET.H_BRACE]: opts => ({
    label: 'H-Brace',
    thickMm: opts.thickMm ?? 18,
    fullSpan: true,
    holes: [
      { nx: 0.3, nz: 0.5 },
      { nx: 0.7, nz: 0.5 },
    ],
    holeR: 0.065,
    ...spanNx(opts),
    ...spanNz(opts),
    color: '#8B6914',
    fillColor: '#5a3c0a',
  }),
  // A transverse shelf gets a span in x and angle 0, even if 30 was asked for. Any other axis
  // makes it lateral, which keeps the angle and gets no x span. `corners` falls back to null
  // rather than undefined, so the key stays in the record.
  [ET.V_SHELF]: opts => ({
    label: 'V-Shelf',
    thickMm: opts.thickMm ?? 18,
    fullSpan: true,
    role: opts.role || 'structural',
    ...(opts.axis === 'transverse'
      ? { axis: 'transverse', angleDeg: 0, ...spanNx(opts) }
      : { axis: 'lateral', angleDeg: opts.angleDeg || 0 }),
    holes: [{ nx: 0.5, ny: 0.5 }],
    holeR: 0.07,
    ...spanNz(opts),
    ...spanNy(opts),
    corners: opts.corners || null,
    color: '#4a5a7a',
    fillColor: '#1a2840',
  }),
  [ET.DRIVER]: () => ({
    label: 'Driver',
    fixed: true,
    facing: 'front',
    color: '#2060d0',
    fillColor: '#0a1840',
  }),
  // `unitIndex` is passed on untouched, so the first unit keeps its 0 and a missing index leaves
  // no key. An area or quantity of 0 counts as not given and becomes 100 or 1.
  [ET.GROUP_DRIVER]: opts => ({
    label: opts.groupLabel || 'Driver',
    ...marker(opts),
    sdCm2: opts.sdCm2 || 100,
    basketIn: opts.basketIn || null,
    facing: opts.facing || 'front',
    quantity: opts.quantity || 1,
    unitIndex: opts.unitIndex,
    color: opts.color || '#2060d0',
    fillColor: '#0a1840',
  }),
  [ET.PORT]: () => ({ label: 'Port', fixed: false, color: '#7030b0', fillColor: '#2a0840' }),
  // A label of its own comes first, then one made from the group: 'LF' gives 'LF Port'. Slot
  // width, unit key, unit index and exit wall have no default and are absent unless given.
  [ET.GROUP_PORT]: opts => ({
    label: opts.label || (opts.groupLabel ? `${opts.groupLabel} Port` : 'Port'),
    ...marker(opts),
    portDiamCm: opts.portDiamCm || 7,
    slotWidthMm: opts.slotWidthMm,
    portLenCm: opts.portLenCm || 15,
    portLenIsActual: opts.portLenIsActual ?? false,
    portUnitKey: opts.portUnitKey,
    portUnitIndex: opts.portUnitIndex,
    exitWall: opts.exitWall,
    color: opts.color || '#7030b0',
    fillColor: '#2a0840',
  }),
  // Length, area, volume and fill have no default, so a duct made without them simply lacks those
  // fields.
  [ET.GROUP_DUCT]: opts => ({
    label: opts.label || 'Duct',
    ...marker(opts),
    segType: opts.segType || 'duct',
    segIndex: opts.segIndex || 0,
    lengthMm: opts.lengthMm,
    areaCm2: opts.areaCm2,
    volumeL: opts.volumeL,
    fillType: opts.fillType,
    azimuthDeg: opts.azimuthDeg || 0,
    elevationDeg: opts.elevationDeg || 0,
    color: opts.color || '#00b8a0',
    fillColor: '#003a30',
  }),
  // The label comes from the group alone; unlike a port or a duct, a horn ignores `label` in the
  // options.
  [ET.GROUP_HORN]: opts => ({
    label: opts.groupLabel ? `${opts.groupLabel} Horn` : 'Horn',
    ...marker(opts),
    mouthWidthMm: opts.mouthWidthMm || 300,
    mouthHeightMm: opts.mouthHeightMm || 150,
    profile: opts.profile || 'cd',
    color: opts.color || '#e07820',
    fillColor: '#3a2408',
  }),
  [ET.TERMINAL]: () => ({ label: 'Terminal Cup', fixed: false, color: '#c09000', fillColor: '#3a2800' }),
  [ET.DAMPING]: () => ({
    label: 'Damping Zone',
    fixed: false,
    radiusMm: 45,
    color: '#2a8a4a',
    fillColor: '#0f2a18',
  }),
  [ET.REFLECTOR]: () => ({
    label: 'Reflector',
    fixed: false,
    widthMm: 100,
    heightMm: 60,
    color: '#c0a020',
    fillColor: '#3a3008',
  }),
  // Label and kind fall back to the same 'handle', so the two agree.
  [ET.HARDWARE]: opts => ({
    label: hardwareLabel(opts.kind || 'handle'),
    fixed: false,
    kind: opts.kind || 'handle',
    sizeMm: opts.sizeMm || 60,
    color: '#808890',
    fillColor: '#282c30',
  }),
}

/**
 * Asks for own keys only, so that a type such as 'constructor' isn't found through the prototype.
 */
const isKind = (type: string): type is ElementKind => Object.hasOwn(FIELDS_OF_KIND, type)

/** A record with its kind's defaults. What wasn't given is absent, so that it is the same record once saved. */
export function newElement(
  common: Pick<DesignElement, 'id' | 'type' | 'nx' | 'ny' | 'nz'>,
  opts: ElementOptions = {},
): DesignElement {
  const fields = isKind(common.type) ? FIELDS_OF_KIND[common.type](opts) : {}
  // Only undefined is dropped; null, 0, false and empty text are values and stay.
  const given = Object.entries(fields).filter(([, value]) => value !== undefined)
  // The kind's fields come last and would win over a common field of the same name.
  return { ...common, selected: false, ...Object.fromEntries(given) }
}
