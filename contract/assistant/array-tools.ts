/*
 * Describes to the model the tools that read and change the venue of the Array workspace, and
 * checks the arguments it sends them. The argument sets for a position and a speaker are built
 * first and then spread into the tools, so an edit to `place` or `speaker` reaches several of
 * them. The tools that change something go through `changingArray`; only the state reading is
 * `nonMutating`. Names tie the calls together: those from get_array3d_state are what later calls
 * send back.
 */
import type * as v from 'valibot'
import {
  aNumber,
  aRecord,
  choice,
  figure,
  figureUpTo,
  flag,
  list,
  needed,
  numberOrText,
  text,
} from './argument-kinds'
import { changingVenue, nonMutating } from './tool'

/**
 * Puts the undo notice behind the description, which must therefore be a finished sentence with
 * its own full stop.
 */
export const changingArray = <Entries extends v.ObjectEntries>(description: string, entries: Entries) =>
  changingVenue(`${description} undo_last_change does not take this back.`, entries)

/** The built-in models. A design file may bring others, and the refusal of a key lists them all. */
export const MODEL_KEYS = {
  'Line arrays':
    'la10 la8 adamsonE12 laK2_70 laK2_90 laK2_110 nexoSTM_M46 nexoSTM_M28_90 nexoSTM_M28_120 meyerPantherL meyerPantherM meyerPantherW',
  'Point sources': 'pt15 pt12 ff5 nexoSTM_B112',
  Subwoofers: 'sub18 kx18 nexoSTM_S118 nexoSTM_S118E',
}

/**
 * Optional as it stands, for set_array_speaker; add_array_speaker wraps the same schema in
 * `needed`, so that an absent key reads as ''. The keys are listed for the model only: any text
 * passes here, and so does a key that a design file brings.
 */
const model = text(
  `A catalogue key. ${Object.entries(MODEL_KEYS)
    .map(([kind, keys]) => `${kind}: ${keys}.`)
    .join(' ')} quorsel is the cabinet designed here.`,
)

/**
 * Accepts −1000 to 1000, both ends included: 1500, meant as millimetres, is refused, while 900
 * would pass as metres.
 */
const coordinate = (description: string) => figureUpTo(1000, 'meter', description)
const gain = (description: string) => figureUpTo(200, 'dB', description)

/**
 * An axis that is left out stays absent, with no 0 put in its place.
 */
const place = {
  x: coordinate('m across the room, 0 on its centre line.'),
  y: coordinate('m above the floor.'),
  z: coordinate("m from the stage's edge towards the audience; negative on the stage."),
}

/**
 * Only `place` and `gainDb` have bounds here. The 0 to 10 degrees and the number of splays are
 * told to the model and not checked by the schema; 8 cabinets go with 7 angles.
 */
const speaker = {
  ...place,
  azimuthDeg: figure('Degrees; 0 aims along z, positive turns towards +x.'),
  tiltDeg: figure('Degrees; positive aims up, negative down. Sub groups ignore it.'),
  gainDb: gain('dB'),
  delayMs: figure('ms'),
  polarityInverted: flag('True inverts.'),
  muted: flag('True silences.'),
  elementCount: figure('Cabinets of a line array, at least 1. Any other speaker keeps its count.'),
  splaysDeg: list(aNumber, 'Degrees between cabinets from the top, 0 to 10 each; elementCount − 1 of them.'),
}

/**
 * A name left out or null reaches the tool as ''; a number is refused, since the check wants text.
 */
const existing = (what: string) => needed(text(`The ${what}'s exact name from get_array3d_state.`), '')

/**
 * An angle sent as "30" becomes 30 and a blank one null, but "abc" stays text and fails. `freqHz`
 * has no such reading, so "1000" as text is refused.
 */
const PolarPoint = aRecord({
  angleDeg: numberOrText('Degrees off axis; 0 is on axis.'),
  splDb: numberOrText('dB relative to on axis.'),
  freqHz: figure('Hz. On every point, or on none for a pattern that holds at all frequencies.'),
})

/**
 * An absent elementIndex reads as −1, which is no cabinet because counting starts at 0; with 0 as
 * the empty value, the call would point at the top one.
 */
export const ARRAY_TOOLS = {
  get_array3d_state: nonMutating(
    "The venue of the Array workspace: room, audience, speakers and microphones with their predicted levels, in m, degrees, dB and ms. coverageScaleTopDb is that of the last map, which follows an edit later. It is not in the turn's snapshot.",
    {},
  ),
  set_array_speaker: changingArray(
    'Changes the given settings of a speaker in the venue. One cabinet of a sub group is named "<group> #<number>".',
    { name: existing('speaker'), model, ...speaker },
  ),
  set_array_element: changingArray('Trims or mutes one cabinet of a line array.', {
    name: existing('array'),
    elementIndex: needed(figure('Counted from 0 at the top.'), -1),
    gainDb: gain("dB, added to the array's gain."),
    muted: speaker.muted,
  }),
  add_array_speaker: changingArray(
    'Adds a speaker to the venue. A line array hangs at 9 m with 8 cabinets and an automatic splay unless told otherwise.',
    { model: needed(model, ''), name: text("The model's name when left out."), ...speaker },
  ),
  delete_array_speaker: changingArray('Deletes every speaker of this name.', { name: existing('speaker') }),
  set_array_room: changingArray("Changes the room's size.", {
    w: figure('Width, m.'),
    l: figure("Length from the stage's edge, m."),
    h: figure('Height, m.'),
    stage: figure('Depth of the stage, m.'),
  }),
  set_array_audience: changingArray('Changes the main audience area.', {
    w: figure('Width, m.'),
    z0: figure("First row, m from the stage's edge."),
    z1: figure("Last row, m from the stage's edge."),
    ear: figure('Height of the ears in the first row, m.'),
    rake: figure('Slope of the floor, degrees, rising to the back.'),
    floorThickness: figure('Of the drawn floor, m.'),
  }),
  set_array_mic: changingArray('Moves or renames a microphone in the venue.', {
    name: existing('microphone'),
    newName: text('Its new name.'),
    ...place,
  }),
  add_array_mic: changingArray('Adds a microphone, by default at ear height amid the audience.', {
    name: text('Numbered when left out.'),
    ...place,
  }),
  delete_array_mic: changingArray('Deletes every microphone of this name.', { name: existing('microphone') }),
  set_array_coverage: changingArray('Chooses what the coverage map shows.', {
    freqHz: figure('Hz; the nearest band is taken.'),
    band: choice(
      ['30', '50', '63', '125', '250', '500', '1000', '2000', '4000', '8000', 'subbb', 'bb'],
      'In place of freqHz: a band in Hz, subbb for the whole sub range, bb for broadband.',
    ),
    mode: choice(['coherent', 'power'], 'coherent sums with phase and shows interference.'),
  }),
  import_array_polar: changingArray(
    "Gives a speaker's model, and so all speakers of that model, a measured polar from `csv` or `data`.",
    {
      speakerName: existing('speaker'),
      axis: needed(choice(['horizontal', 'vertical'], 'The plane that was measured.'), ''),
      csv: text(
        'A line "angle,63,125,…" in Hz, then per angle in degrees its levels in dB relative to on axis.',
      ),
      data: list(PolarPoint, 'Single points.'),
    },
  ),
}
