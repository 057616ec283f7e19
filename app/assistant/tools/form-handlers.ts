/*
 * Turns tool arguments into writes to the design form and answers with a text for the model. A
 * value passes through writeForm, which checks it and sets the control. The reply then mostly
 * reads the control back, so the write has to come first. Caveats are added last, since they
 * describe the form as it stands after the write. Duct and chamber segments take another path:
 * they replace the stored chain, and only the box type is written to the form.
 */
import { FORM_FIELDS, type FORM_TOOLS, type FormField } from '../../../contract/assistant/form-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import type { DuctSegment, NetworkSegment } from '../../../contract/network-segment'
import { given } from '../../../core/given'
import { PRESETS } from '../../design/driver-presets'
import { replaceSegments } from '../../design/network/segment-chain'
import { getPort } from '../../design/present-design'
import { presetFields, selectPreset } from '../../design/preset-choice'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { withCaveat } from '../state/caveats'
import { type FieldValue, writeForm } from './form-writing'
import type { Handlers } from './handler'
import { slotNote, whyIdle } from './idle-fields'

/** What a reply says of a written value: a slider may have clamped or rounded it. */
const held = (id: FormField, value: FieldValue) => (value === null ? 'null' : g(id))

/** The reply with what is to know of these fields, now that they are written. */
const annotated = (reply: string, ids: FormField[]) =>
  [slotNote(ids, getPort()), whyIdle(ids)].reduce<string>(withCaveat, reply)

/** A field, its new value, and what stands before and behind that in the reply. */
type Setting = [id: FormField, value: FieldValue, name: string, unit?: string]

/**
 * Settings that are undefined drop out of both the write and the reply. Null stays in: writeForm
 * writes nothing for it and held prints it as null.
 */
function apply(subject: string, ...settings: Setting[]): string {
  const sent = settings.filter(([, value]) => value !== undefined)
  // Throws before anything is written when a control can't hold its value, so no reply claims a
  // half-done change.
  writeForm(Object.fromEntries(sent))
  // With boxVolume sent as 40 and held as 40, the part reads "volume=40L".
  const parts = sent.map(([id, value, name, unit = '']) => `${name}=${held(id, value)}${unit}`)
  const ids = sent.map(([id]) => id)
  return annotated(`${subject}: ${parts.join(', ')}`, ids)
}

/**
 * Own keys alone count, so an inherited name such as "toString" is no field.
 */
const isField = (id: string): id is FormField => Object.hasOwn(FORM_FIELDS, id)

export const formHandlers: Handlers<keyof typeof FORM_TOOLS> = {
  set_driver_param({ param, value }) {
    if (!isField(param)) {
      throw new Error(`param tidak dikenal: ${param}. Pilihan: ${Object.keys(FORM_FIELDS).join(', ')}.`)
    }
    writeForm({ [param]: value })
    return annotated(`${param} → ${held(param, value)}`, [param])
  },

  load_driver_preset({ presetKey }) {
    // Checked ahead of the write, so an unknown key leaves the form as it was.
    if (!Object.hasOwn(PRESETS, presetKey)) throw new Error(`preset tidak dikenal: ${presetKey}`)
    writeForm(presetFields(presetKey))
    selectPreset(presetKey)
    // A key like "sub_12" is shown as "SUB 12".
    const name = presetKey.replaceAll('_', ' ').toUpperCase()
    // One field speaks for the whole preset: in multi-way mode whyIdle gives the same sentence for
    // whatever lies outside PROJECT_DIM_FIELDS.
    return withCaveat(`Driver preset dimuat: ${name}`, whyIdle(['Fs']))
  },

  // An empty text becomes undefined and is left out, where it would otherwise be checked against
  // the control's options. Numbers go through bare, so that a 0 isn't lost.
  set_box: args =>
    apply(
      'Box',
      ['boxType', args.boxType || undefined, 'type'],
      ['boxVolume', args.volume, 'volume', 'L'],
      ['tuningFreq', args.tuningFreq, 'Fb', 'Hz'],
      ['alignment', args.alignment || undefined, 'alignment'],
    ),

  // All or nothing: a depth that its control can't hold keeps the width and height from being
  // written too.
  set_dimensions: args =>
    apply(
      'Dimensi',
      ['boxW', args.W, 'W', 'mm'],
      ['boxH', args.H, 'H', 'mm'],
      ['boxD', args.D, 'D', 'mm'],
      ['wallThick', args.wallThick, 'wall', 'mm'],
    ),

  set_material: args =>
    apply(
      'Material',
      ['material', args.material || undefined, 'material'],
      ['damping', args.damping || undefined, 'damping'],
      ['bracingType', args.bracing || undefined, 'bracing'],
      ['cornerJoint', args.cornerJoint || undefined, 'joint'],
      ['massLoadingKgM2', args.massLoadingKgM2, 'mass-loading', 'kg/m²'],
    ),

  // The label is chosen before the write: a diameter of 12 reads "tinggi=12cm" for a slot and
  // "Ø=12cm" otherwise.
  set_port: args =>
    apply(
      'Port',
      ['portDiam', args.diameter, getPort().shape === 'slot' ? 'tinggi' : 'Ø', 'cm'],
      ['portCount', args.count, 'count'],
      ['portLengthMm', args.lengthMm, 'L', 'mm (aktual)'],
    ),

  set_box_shape({ shape, tiltDeg, taperDeg }) {
    // An angle counts only with its own shape. Shape "trapezoid" with tiltDeg 10 and taperDeg 5
    // writes the tilt of 10. The taper becomes null, so its field keeps what it held.
    const tilt = shape === 'trapezoid' ? tiltDeg : null
    const taper = shape === 'tapered' ? taperDeg : null
    writeForm({ boxShape: shape, wedgeTiltDeg: tilt, taperWidthDeg: taper })
    return `Bentuk box: ${shape}${tilt ? ` (tilt ${tilt}°)` : ''}${taper ? ` (taper ${taper}°)` : ''}`
  },

  set_network_segments({ segments }) {
    // An empty list is refused before the present chain is replaced.
    if (!segments.length) throw new Error('segments harus array dengan minimal 1 elemen')
    const chain = segments.map(completeSegment)
    // Comes before the box type is written, because that write runs the handler which renews the
    // views of the chain.
    replaceSegments(chain)
    // The box type's handler renews the editor, the cut list and the designer's markers.
    writeForm({ boxType: 'network' })
    page.drawInternal?.()
    const types = chain.map(({ type }) => type).join(' → ')
    return withCaveat(`Internal network: ${chain.length} segmen (${types})`, whyIdle(['boxType']))
  },
}

/**
 * Fills in what a segment lacks. Sizes use ||, so a 0 takes the default as well, while angles use
 * ?? and keep a 0 that was sent.
 */
function completeSegment(sent: ArgumentsOf<'set_network_segments'>['segments'][number]): NetworkSegment {
  if (sent.type !== 'duct') {
    const { widthMm, heightMm, depthMm } = sent
    return { type: 'chamber', volume: sent.volume || 5, ...given({ widthMm, heightMm, depthMm }) }
  }
  // The end area falls back on the start area: areaStart 80 without areaEnd gives 80 at both ends,
  // and with neither sent both are 60.
  return {
    type: 'duct',
    length: sent.length || 300,
    areaStart: sent.areaStart || 60,
    areaEnd: (sent.areaEnd ?? sent.areaStart) || 60,
    turnAngle: sent.turnAngle ?? 0,
    fill: (sent.fill || 'none') as DuctSegment['fill'],
    azimuthDeg: sent.azimuthDeg ?? 0,
    elevationDeg: sent.elevationDeg ?? 0,
  }
}
