import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { coveragePlanes, pointsOver, roomFor } from '../app/array/model/maps/coverage-planes'
import { activeElements } from '../app/array/model/prediction/elements'
import { bandFreqs } from '../app/array/model/prediction/prediction'
import { PreparedPrediction } from '../app/array/model/prediction/prepared-prediction'
import { festival } from './festival'

// Each figure is taken once: a whole map takes seconds, and the first edit of a speaker costs more than its next.

const project = festival()
const planes = coveragePlanes(project)
const freqs = bandFreqs('bb')
const elementsNow = () => activeElements({ project, models: MODELS })
const predictions = planes.map(plane => {
  const { points } = pointsOver(plane, 0.25)
  return new PreparedPrediction({
    points,
    freqs,
    coherent: true,
    bySpeaker: true,
    room: roomFor(plane, planes),
  })
})

/** ms */
function map(): number {
  const start = performance.now()
  const elements = elementsNow()
  for (const prediction of predictions) {
    prediction.play(elements)
    prediction.levels(new Float64Array(prediction.count))
  }
  return performance.now() - start
}

const print = (name: string, ms: number, beside: string) =>
  console.log(`${name.padEnd(64)} ${ms.toFixed(0)} ms  (${beside})`)

const count = predictions.reduce((sum, prediction) => sum + prediction.count, 0)
const cabinets = elementsNow().length
console.log(`A festival at 0.25 m, broadband: ${count} points, ${cabinets} cabinets`)
const whole = map()
const each = (whole * 1e6) / (cabinets * count * freqs.length)
print('whole map from nothing', whole, `${each.toFixed(1)} ns per cabinet, point and frequency`)

const [flown] = project.spk
const [fill, otherFill] = project.spk.slice(-2)
for (const [name, speaker, edit] of [
  ["a fill's gain", fill, { gain: -3 }],
  ['the same again', fill, { gain: -4 }],
  ['another fill moved', otherFill, { x: 17 }],
  ['a flown array of 16 moved', flown, { y: 15 }],
  ['the same muted', flown, { mute: true }],
] as const) {
  Object.assign(speaker, edit)
  const ms = map()
  const share = (whole * (speaker.n ?? 1)) / cabinets
  print(`${name} (under 3 shares)`, ms, `${(ms / share).toFixed(1)} times its share of the whole`)
}
