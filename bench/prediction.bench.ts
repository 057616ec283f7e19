/*
 * Sets the plain `predict` beside its prepared counterparts where levels are wanted at few points:
 * a microphone's response and one trial of a delay search. A complete notch fix follows. The
 * prepared search is built once for fixed points and frequencies; each trial then has to play its
 * elements before it reads the levels.
 */
import { defaultProject } from '../app/array/model/default-project'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { fixNotch } from '../app/array/model/notch-fix'
import { activeElements, elementsOf } from '../app/array/model/prediction/elements'
import { predict } from '../app/array/model/prediction/prediction'
import { PreparedPrediction } from '../app/array/model/prediction/prepared-prediction'
import { coherentResponse, RF } from '../app/array/model/prediction/response-curve'
import type { Vector } from '../app/array/model/vectors'
import { measure } from './measure'

// What asks for levels at few points again and again, each beside the plain formula. Whole maps: coverage-map.

const project = defaultProject('bench', MODELS)
const scene = { project, models: MODELS }
const elements = activeElements(scene)
const mic: Vector = [0, 1.2, 22]

// Each point of the curve is predicted from three frequencies, the outer two 1.5 % to either side.
measure('response at a microphone, 28 cabinets: plain formula', () =>
  RF.map(f => predict(mic, [0.985 * f, f, 1.015 * f], true, elements)),
)
measure('response at a microphone, 28 cabinets: prepared', () => coherentResponse(mic, elements))

// One step of a delay search: eight subwoofers, one of them with another delay, heard at eleven points.
const subs = Array.from({ length: 8 }, (_, i) => ({
  ...elementsOf(project.spk[2], scene)[0],
  speakerId: i,
  p: [i, 0.3, 0] as const,
  groundReflection: true,
}))
/**
 * Twelve equal ratios lead from 32 to 110 Hz, so the middle one is √(32 × 110) = 59.3 Hz.
 */
const freqs = Array.from({ length: 13 }, (_, i) => 32 * (110 / 32) ** (i / 12))
/**
 * The three arrays run in parallel: index 0 is the point (-5, 1.5, -8) and index 10 is (5, 1.5,
 * 22).
 */
const points = {
  x: Float64Array.from({ length: 11 }, (_, i) => i - 5),
  y: new Float64Array(11).fill(1.5),
  z: Float64Array.from({ length: 11 }, (_, i) => 3 * i - 8),
}
/**
 * Only the fourth subwoofer is replaced, by a copy with a random delay below 0.02 and its polarity
 * turned. The others stay the same objects, and `subs` itself is not changed.
 */
const withAnotherDelay = () =>
  subs.map((sub, i) => (i === 3 ? { ...sub, delay: Math.random() / 50, pol: !sub.pol } : sub))

measure('one delay tried in a search: plain formula', () => {
  const tried = withAnotherDelay()
  return Array.from(points.x, (x, i) => predict([x, points.y[i], points.z[i]], freqs, true, tried))
})
const search = new PreparedPrediction({ points, freqs, coherent: true })
/**
 * One level for each of the eleven points; the array is used again in every round.
 */
const levels = new Float64Array(11)
measure('one delay tried in a search: prepared', () => {
  search.play(withAnotherDelay())
  search.levels(levels)
})

measure('notch fix of two arrays of 12', () => {
  // A new project for every round keeps whatever one fix changes out of the next; its making is
  // part of the time.
  const project = defaultProject('bench', MODELS)
  return [...fixNotch({ project, models: MODELS }, project.mic[0])]
})
