/*
 * Describes the tools for the multi-way system: some write driver groups, two only calculate with
 * what is sent along. Lists of groups pass through `groups`, and its callers decide what an absent
 * list means: `neededList` makes it empty, `readWith` with `ifList` leaves it absent.
 * simulate_whatif also borrows fields of the form, so those overrides share the meanings and
 * choices of the writing tools.
 */
import * as v from 'valibot'
import { DRIVER_FIELDS } from '../driver-figures'
import {
  aNumber,
  choice,
  figure,
  list,
  needed,
  neededList,
  numberElseZero,
  readWith,
  record,
  text,
} from './argument-kinds'
import { driverArguments, LEADING_FIGURES } from './driver-figures'
import { fieldChoice, fieldFigure } from './form-tools'
import { Group, ifList, isRecord } from './group-arguments'
import { Segment } from './segment-arguments'
import { changing, nonMutating } from './tool'

/**
 * The order of the steps gives a list such as [{}, 5] the one sentence of the check: the pipe
 * stops there, before `Group` can add messages of its own. `.wrapped` takes off the inner nullish,
 * since the outer one already covers an absent list.
 */
const groups = (description: string) =>
  v.nullish(
    v.pipe(
      v.array(v.unknown(), 'daftar'),
      v.check(sent => sent.every(isRecord), 'groups berisi entri yang bukan object'),
      list(Group, description).wrapped,
    ),
  )

/**
 * Must be text even when it is an id: a number is refused, and an absent label reads as ''.
 */
const groupLabel = needed(text("The group's exact label, or its id where others have the same label."), '')

/**
 * For the tools that calculate with groups without writing them, so that the model knows what
 * happens to members it leaves out.
 */
const HYPOTHETICAL = 'A live group of the same label lends what is left out, as in set_driver_groups.'

/**
 * `volumeL` isn't refused for its kind: "12" reads as 12, while "abc" or nothing gives 0, below
 * what its text asks for. In simulate_whatif a `groups` that is no list counts as absent, which by
 * the description means the single driver with the overrides. Those take driver figures as numbers
 * only, so "40" is refused there, though a `Group` would convert it.
 */
export const GROUP_TOOLS = {
  set_driver_groups: changing(
    'Replaces ALL driver groups, turns multi-way mode on and simulates. To change one thing, resend every group of multiWaySystem.groups whole. A connected DSP controller gets the new crossovers and delays; one that would take a high-pass away waits until the user presses Send in Live Control.',
    { groups: neededList(groups('In band order, at least one.')) },
  ),
  load_group_driver_preset: changing('Loads a catalogue driver into one group. Its box and crossover stay.', {
    groupLabel,
    presetKey: needed(text('A key from list_driver_presets.'), ''),
  }),
  apply_chamber_geometry_volume: changing(
    "Gives the volume measured for a group's chamber to all groups in it, in the ratio of their present volumes. A tweeter (Fs above 300 Hz) keeps its own.",
    {
      groupLabel,
      volumeL: needed(
        numberElseZero('L, above 0, from chamberVolumesFromGeometry or its polygon fallback.'),
        0,
      ),
    },
  ),
  sweep_cardioid_delay: nonMutating(
    'Compares delays of one group by their front, rear and side levels. The design stays as it is.',
    {
      groups: neededList(groups(`The whole system. ${HYPOTHETICAL}`)),
      targetLabel: needed(text('Label of the group whose delay is varied.'), ''),
      delayValues: neededList(list(aNumber, 'ms, at least two.')),
    },
  ),
  simulate_whatif: nonMutating(
    'Simulates a variant and compares it with the live result. The design stays as it is. With `groups` the variant is a multi-way system, else the single driver with the overrides.',
    {
      groups: readWith(ifList, groups(`A whole multi-way system. ${HYPOTHETICAL}`)),
      driverOverrides: record(
        driverArguments(DRIVER_FIELDS, figure),
        `In g, mm and cm², unlike get_design_state. ${LEADING_FIGURES}`,
      ),
      boxOverrides: record(
        {
          type: fieldChoice('boxType'),
          volume: figure('L, as set_box takes it: braces and dividers take their part.'),
          tuningFreq: figure('Hz. Without effect while the port has a lengthMm above 0.'),
          alignment: fieldChoice('alignment'),
          internal: record(
            {
              segments: list(Segment, 'Behind the cone, from the driver outward.'),
              frontSegments: list(Segment, 'Ahead of the cone.'),
            },
            'Replaces both duct and chamber paths.',
          ),
        },
        'Members of the box.',
      ),
      portOverrides: record(
        {
          diameter: fieldFigure('portDiam'),
          count: fieldFigure('portCount'),
          shape: choice(['slot'], 'Makes the port a slot, which needs widthMm and heightMm.'),
          widthMm: figure('Of a slot, mm.'),
          heightMm: figure('Of a slot, mm.'),
          lengthMm: fieldFigure('portLengthMm'),
        },
        'Members of the port.',
      ),
      dimensionOverrides: record(
        {
          W: fieldFigure('boxW'),
          H: fieldFigure('boxH'),
          D: fieldFigure('boxD'),
          wallThick: fieldFigure('wallThick'),
          material: fieldChoice('material'),
          damping: fieldChoice('damping'),
          bracing: fieldChoice('bracingType'),
          massLoadingKgM2: fieldFigure('massLoadingKgM2'),
          tiltDeg: fieldFigure('wedgeTiltDeg'),
          taperDeg: fieldFigure('taperWidthDeg'),
          noseWidthMm: fieldFigure('noseWidthMm'),
          noseLengthMm: fieldFigure('noseLengthMm'),
        },
        "Members of the shell. They don't change the box's volume.",
      ),
    },
  ),
}
