/*
 * Names the controls of the single-driver form that the assistant may write, and builds the tools
 * that write them. A meaning stands once in `FORM_FIELDS`, and `fieldFigure` and `fieldChoice`
 * turn it into an argument, for the group tools as well. set_driver_param reaches any field by its
 * id, while tools such as set_box offer a few under shorter names, as `volume` for `boxVolume`.
 */
import * as v from 'valibot'
import { DRIVER_FIELDS } from '../driver-figures'
import { BoxType, Shell, SimulateRequest } from '../simulation'
import { aNumber, aText, choice, figure, knownChoice, list, needed, neededList, text } from './argument-kinds'
import { driverArguments, LEADING_FIGURES } from './driver-figures'
import { Segment } from './segment-arguments'
import { changing } from './tool'

/**
 * Five of the lists are read from the simulation's own schemas, so a choice added there is offered
 * here as well; joints and outer shapes are listed by hand. A key must also be an id in
 * `FORM_FIELDS`, where `fieldChoice` finds its meaning.
 */
const CHOICES = {
  boxType: BoxType.options,
  alignment: SimulateRequest.entries.box.entries.alignment.options,
  material: Shell.entries.material.options,
  damping: Shell.entries.damping.options,
  bracingType: Shell.entries.bracing.options,
  cornerJoint: ['butt', 'dado', 'rabbet', 'finger', 'dovetail'],
  boxShape: ['rectangular', 'trapezoid', 'tapered', 'pentagon'],
}

/** The form controls that the assistant may write, by id: those that a project keeps, and the basket's size. */
export const FORM_FIELDS = {
  ...driverArguments(DRIVER_FIELDS, meaning => meaning),
  basketIn: 'Outer diameter of the basket, inches',
  boxType: 'Kind of box',
  alignment: 'Target shape for which the result names a box; the simulated box stays as it is',
  boxVolume: 'Box volume before braces are taken off, L, 3 to 600 in steps of 0.5',
  tuningFreq: 'Port tuning Fb, Hz, 15 to 150 in steps of 0.5',
  portDiam: 'Port diameter, or the height of a slot, cm, 2 to 30 in steps of 0.5',
  portCount: 'Number of ports, 1 to 8',
  slotPortW: 'Width of a slot port, cm; 0 for a round port',
  portLengthMm: 'Port length as built, mm; above 0 it decides the tuning in place of Fb',
  boxW: 'Outer width, mm',
  boxH: 'Outer height, mm',
  boxD: 'Outer depth, mm',
  wallThick: 'Wall thickness, mm',
  material: 'Wall material',
  damping: 'Lining',
  bracingType: 'Bracing',
  cornerJoint: 'Corner joint',
  boxShape: 'Outer shape',
  wedgeTiltDeg: 'Trapezoid and pentagon: tilt, degrees, −45 to 45; positive makes the back lower',
  taperWidthDeg: 'Tapered: taper, degrees, −45 to 45; positive makes the back narrower',
  noseWidthMm: 'Pentagon: width of the flat tip, mm',
  noseLengthMm: 'Pentagon: length of the nose, mm',
  massLoadingKgM2: 'Mass layer on the panels, kg/m²',
}
/**
 * Covers the driver figures too, through the spread of `driverArguments`.
 */
export type FormField = keyof typeof FORM_FIELDS

/**
 * Checks for a finite number only. The 3 to 600 of boxVolume, say, is text for the model, so 700
 * passes here.
 */
export const fieldFigure = (id: FormField) => figure(FORM_FIELDS[id])
/**
 * Stricter than `choice`: the text must match exactly or be blank, so "Butt" is refused where
 * "butt" passes.
 */
export const fieldChoice = (id: keyof typeof CHOICES) => knownChoice(CHOICES[id], FORM_FIELDS[id])

/**
 * Becomes the description of `param`, and so tells the model which choices go with which field, as
 * in "cornerJoint: Corner joint (butt, dado, rabbet, finger, dovetail)".
 */
const everyField = Object.entries(FORM_FIELDS).map(([id, meaning]) => {
  // `id` is a plain string here, hence Reflect.get; a field without choices gives undefined and
  // gets no brackets.
  const choices: readonly string[] | undefined = Reflect.get(CHOICES, id)
  return `${id}: ${meaning}${choices ? ` (${choices.join(', ')})` : ''}`
})

/**
 * `value` hands `needed` a bare `wrapped`, the one member it reads; when absent it stays null and
 * skips the union. An absent `shape` becomes '' and does go through its check, which passes
 * because `knownChoice` admits ''. `param` need only be text, so an unknown id gets as far as the
 * tool.
 */
export const FORM_TOOLS = {
  set_driver_param: changing(
    `Writes one field of the single-driver form. Takes Mms in g, Xmax in mm and Sd in cm², not the kg, m and m² that get_design_state reports. ${LEADING_FIGURES}`,
    {
      param: needed(choice(Object.keys(FORM_FIELDS), everyField.join('. ')), ''),
      value: needed(
        {
          wrapped: v.pipe(
            v.union([aNumber, aText], 'angka atau teks'),
            v.description("A number in the field's unit, or one of its choices."),
          ),
        },
        null,
      ),
    },
  ),
  load_driver_preset: changing('Loads a catalogue driver into the single-driver form. The box stays.', {
    presetKey: needed(text('A key from list_driver_presets.'), ''),
  }),
  set_box: changing(
    "Sets the single driver's box. The volume and the outer dimensions don't follow each other. The reply names the values that the form holds afterwards.",
    {
      boxType: fieldChoice('boxType'),
      volume: fieldFigure('boxVolume'),
      tuningFreq: fieldFigure('tuningFreq'),
      alignment: fieldChoice('alignment'),
    },
  ),
  set_dimensions: changing("Sets the shell's outer size, in either mode. The simulated volume stays.", {
    W: fieldFigure('boxW'),
    H: fieldFigure('boxH'),
    D: fieldFigure('boxD'),
    wallThick: fieldFigure('wallThick'),
  }),
  set_material: changing('Sets what the shell is made of, in either mode.', {
    material: fieldChoice('material'),
    damping: fieldChoice('damping'),
    bracing: fieldChoice('bracingType'),
    cornerJoint: fieldChoice('cornerJoint'),
    massLoadingKgM2: fieldFigure('massLoadingKgM2'),
  }),
  set_box_shape: changing(
    "Sets the shell's shape. A pentagon's tilt and nose are set with set_driver_param.",
    {
      shape: needed(fieldChoice('boxShape'), ''),
      tiltDeg: figure('Trapezoid only: degrees, −45 to 45; positive makes the back lower.'),
      taperDeg: fieldFigure('taperWidthDeg'),
    },
  ),
  set_port: changing("Sets the single driver's port.", {
    diameter: fieldFigure('portDiam'),
    count: fieldFigure('portCount'),
    lengthMm: fieldFigure('portLengthMm'),
  }),
  set_network_segments: changing(
    'Makes the single driver\'s box a "network" and replaces the whole path behind the cone. The path is simulated from then on, whatever the box type. A duct at its end is an open mouth, a chamber closes it. Left out, a duct is 300 mm by 60 cm² without a taper, a chamber 5 L.',
    { segments: neededList(list(Segment, 'From the driver outward, at least one.')) },
  ),
}
