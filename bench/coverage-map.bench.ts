/*
 * Compares ways of computing a coverage map over the same points, at 1 kHz and broadband: a plain
 * loop, a prediction prepared from nothing, and kept predictions after one loudspeaker has
 * changed. The change measurements alter the shared project, and the acoustic elements are derived
 * from it again in each run, which is how a change reaches the sum. The closing measurement draws
 * a picture from made-up levels and needs none of the results before it.
 */
import { defaultProject } from '../app/array/model/default-project'
import { rollDb } from '../app/array/model/loudspeakers/directivity'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { coveragePlanes, pointsOver } from '../app/array/model/maps/coverage-planes'
import { pictureOf } from '../app/array/model/maps/map-picture'
import { type AcousticElement, activeElements } from '../app/array/model/prediction/elements'
import { bandFreqs } from '../app/array/model/prediction/prediction'
import { type ListeningPoints, PreparedPrediction } from '../app/array/model/prediction/prepared-prediction'
import { airDb, C } from '../app/array/model/prediction/propagation'
import { D2R } from '../core/geometry/angles'
import { measure } from './measure'

const project = defaultProject('bench', MODELS)
const grids = coveragePlanes(project).map(plane => pointsOver(plane, 0.4))
/**
 * A function and not a constant, because the measurements below move and delay loudspeakers in the
 * project.
 */
const elementsNow = () => activeElements({ project, models: MODELS })

/** The same sum as one flat loop that keeps nothing: what a map costs when it is computed anew, plainly. */
function referenceLoop(points: ListeningPoints, freqs: number[], elements: AcousticElement[]): Float64Array {
  // What depends on frequency and cabinet but not on the point is worked out once. Below its
  // corner frequency a beam widens in proportion: 90° with a corner at 1000 Hz has a half angle of
  // 45° from there up, and of 90° at 500 Hz.
  const beams = freqs.map(f => ({
    k: (2 * Math.PI * f) / C,
    air: airDb(f),
    onAxis: elements.map(({ m, lvl }) => lvl + rollDb(m, f)),
    halfH: elements.map(({ m }) => (m.bwH * Math.max(1, m.fcH / f)) / 2),
    halfV: elements.map(({ m }) => (m.bwV * Math.max(1, m.fcV / f)) / 2),
  }))
  // Twelve numbers per cabinet: the position, then the three axes f, r and u. The offsets in the
  // loop rely on this order.
  const frames = Float64Array.from(elements.flatMap(({ p, b }) => [...p, ...b.f, ...b.r, ...b.u]))
  // Distance and angles are the same at all frequencies, so they are kept here for one point at a
  // time and overwritten at the next.
  const distance = new Float64Array(elements.length)
  const angleH = new Float64Array(elements.length)
  const angleV = new Float64Array(elements.length)
  const levels = new Float64Array(points.x.length)
  for (let at = 0; at < levels.length; at++) {
    for (let e = 0; e < elements.length; e++) {
      const o = 12 * e
      const x = points.x[at] - frames[o]
      const y = points.y[at] - frames[o + 1]
      const z = points.z[at] - frames[o + 2]
      const ahead = x * frames[o + 3] + y * frames[o + 4] + z * frames[o + 5]
      const across = x * frames[o + 6] + y * frames[o + 7] + z * frames[o + 8]
      const up = x * frames[o + 9] + y * frames[o + 10] + z * frames[o + 11]
      // The level falls with distance by a division, so a floor of 0.3 keeps a point at the
      // cabinet itself from becoming infinitely loud.
      distance[e] = Math.max(0.3, Math.sqrt(x * x + y * y + z * z))
      angleH[e] = Math.abs(Math.atan2(across, ahead)) / D2R
      // Measured from the cabinet's own horizontal plane, so it stays within 0 to 90°. A point
      // straight behind has 0° here and 180° across.
      angleV[e] = Math.abs(Math.atan2(up, Math.sqrt(ahead * ahead + across * across))) / D2R
    }
    let energy = 0
    for (const { k, air, onAxis, halfH, halfV } of beams) {
      let re = 0
      let im = 0
      for (let e = 0; e < elements.length; e++) {
        // The loss is 6 dB at the half angle and grows with the square: at twice the half angle it
        // is 24 dB, and from about 2.24 times on it stays at 30. A half angle of 180° or more
        // means no loss at all.
        const lossH = halfH[e] >= 180 ? 0 : Math.min(30, 6 * (angleH[e] / halfH[e]) ** 2)
        const lossV = halfV[e] >= 180 ? 0 : Math.min(30, 6 * (angleV[e] / halfV[e]) ** 2)
        const r = distance[e]
        // Decibels become an amplitude, and dividing by the distance takes off about 6 dB for each
        // doubling of it.
        const amplitude = 10 ** ((onAxis[e] - lossH - lossV - air * r) / 20) / r
        // The phase follows from the distance. Real and imaginary parts are summed apart, so
        // cabinets can reinforce or cancel each other within one frequency.
        re += amplitude * Math.cos(k * r)
        im -= amplitude * Math.sin(k * r)
      }
      // Between frequencies only energies are added, without phase; the mean over them is turned
      // into decibels below.
      energy += re * re + im * im
    }
    levels[at] = 10 * Math.log10(energy / freqs.length)
  }
  return levels
}

const count = grids.reduce((sum, { nx, nz }) => sum + nx * nz, 0)
console.log(`Floor and stage of the example project: ${count} points, ${elementsNow().length} cabinets`)
for (const [band, name] of [
  ['1000', '1 kHz'],
  ['bb', 'broadband'],
]) {
  const freqs = bandFreqs(band)
  measure(`${name}: plain reference loop`, () => {
    const elements = elementsNow()
    return grids.map(({ points }) => referenceLoop(points, freqs, elements))
  })

  const prepare = () =>
    grids.map(({ points }) => new PreparedPrediction({ points, freqs, coherent: true, bySpeaker: true }))
  // The elements have to be played into a prediction before its levels are read. The output array
  // is new in each run, as in the reference loop.
  const compute = (predictions: PreparedPrediction[]) => {
    const elements = elementsNow()
    return predictions.map(prediction => {
      const levels = new Float64Array(prediction.count)
      prediction.play(elements)
      prediction.levels(levels)
      return levels
    })
  }
  measure(`${name}: whole map from nothing`, () => compute(prepare()))
  // Prepared outside the measured time and shared by the three changes below, so that they show
  // what reuse saves over a map from nothing.
  const predictions = prepare()
  const [flown, , , , fill] = project.spk
  // A random position makes each run a real change, so nothing worked out for the fill's last
  // position still fits.
  measure(`${name}: a front fill moved`, () => {
    fill.x = -3 + Math.random()
    return compute(predictions)
  })
  measure(`${name}: a flown array of 12 moved`, () => {
    flown.x = -8 + Math.random()
    return compute(predictions)
  })
  // A delay leaves distances and angles as they were, unlike the move above, so the two can be
  // compared.
  measure(`${name}: a flown array of 12 delayed`, () => {
    flown.delay = Math.random()
    return compute(predictions)
  })
}

const [floor] = grids
/**
 * Smooth waves between 95 and 120 dB stand in for a computed map, so the picture's cost doesn't
 * hang on the prediction.
 */
const levels = Float32Array.from(
  { length: floor.nx * floor.nz },
  (_, at) => 120 - 25 * Math.sin(at / 900) ** 2,
)
measure('picture of the floor with contours', () => Array.from(pictureOf({ ...floor, levels }, 120, true)))
