/*
 * Describes the tools that only report or estimate, which is why each is `nonMutating`. Five take
 * no arguments, and the two level calculations take a few figures. The descriptions carry the
 * units because reported and written values can differ, as Mms in kg against g.
 */
import { figure, needed, numberElseZero, numberOrText } from './argument-kinds'
import { nonMutating } from './tool'

/**
 * A `volume_m3` that is absent or unreadable becomes 0, outside the range its text asks for. The
 * room's other figures get no default from the schema: 0.5, 2 and 3 are only named to the model,
 * and a blank text turns into null. Text that is no number, such as "fast", is refused there,
 * while `targetSPLdB` refuses even "120".
 */
export const READING_TOOLS = {
  list_driver_presets: nonMutating(
    'The driver catalogue by preset key: Fs Hz, Vas L, Re Ω, Le mH, Bl T·m, Mms g, Xmax mm, Pe W, SPL1W dB, Sd cm², Cms mm/N. Keys that end in _est hold estimates.',
    {},
  ),
  get_design_state: nonMutating(
    "The cabinet design with its results and warnings. The single `driver` is reported in SI units (Mms kg, Xmax m, Sd m², Cms m/N), while the writing tools and the multi-way groups take g, mm, cm² and mm/N. `box.volume` is the simulated volume in L, after braces and dividers. Of each band, `highestSafeSPL` is the group's maximum over its whole band at once, while `combinedMaxSPL_dB` goes one frequency at a time and may be higher; `unfilteredMetrics` tells of its box without a crossover. The turn's snapshot holds the same: call this only after a change.",
    {},
  ),
  get_designer_layout: nonMutating(
    "The cabinet's interior elements with their ids, positions and layout warnings. nx, ny and nz are shares of the cavity from the left wall, the floor and the baffle. The turn's snapshot holds the same: call this only after a change.",
    {},
  ),
  get_simulation_curve: nonMutating(
    'The simulated response (Hz, dB SPL at 1 W and 1 m, phase in degrees) with its notches. Long: call it only when the shape of the curve matters.',
    {},
  ),
  export_design_report: nonMutating(
    'One report of design, results, elements, warnings and notches, as JSON. It writes no file.',
    {},
  ),
  calculate_max_spl: nonMutating(
    'Explains the maximum level at 1 m of the single driver, or of each group alone, between its corners and through its crossover.',
    {
      targetSPLdB: figure('A level to compare with, dB SPL.'),
    },
  ),
  calculate_room_spl: nonMutating(
    'A rough estimate (±5 dB) of the maximum level in a room. It knows only the single driver, also in multi-way mode.',
    {
      volume_m3: needed(numberElseZero('Volume of the room, m³, above 0.'), 0),
      T60_s: numberOrText('Reverberation time, s; 0.5 when left out.'),
      boundaries: numberOrText('Walls and floor next to the cabinet, 0 to 3; 2 when left out.'),
      listeningDistance_m: numberOrText('Distance of the listener, m; 3 when left out.'),
    },
  ),
}
