import { SOUND_SPEED } from '../../../core/air'
import { toRadians } from '../../../core/geometry/angles'
import { magnitudeOfDb } from '../../../core/signal/decibels'
import { dirDb } from '../../array/model/loudspeakers/directivity'
import type { LoudspeakerModel } from '../../array/model/loudspeakers/loudspeaker-model'
import { quorselModel } from '../../array/model/loudspeakers/project-cabinet'
import { MAX_SPLAY } from '../../array/model/splay'

/** Hz at which a line's beam is told. */
const FREQUENCY = 1000
const WAVE_NUMBER = (2 * Math.PI * FREQUENCY) / SOUND_SPEED
const MOST_CABINETS = 24
/** Share of the loudest direction's pressure at the edge of a beam. */
const EDGE = magnitudeOfDb(-6)

/** One value for each whole degree, counted upward from the first cabinet's axis. */
type Pattern = Float64Array
const DEGREES = 360
const SINES = Float64Array.from({ length: DEGREES }, (_, degree) => Math.sin(toRadians(degree)))
const COSINES = Float64Array.from({ length: DEGREES }, (_, degree) => Math.cos(toRadians(degree)))

/** Cabinets hung one below the other, each turned down by `splay` whole degrees from the one above. */
export interface BeamLine {
  N: number
  splay: number
  /** Degrees within which it stays within 6 dB of its loudest direction. */
  beam: number
  /** Shares of the full pressure. */
  pattern: Pattern
}

/** Every line that can be hung of this cabinet and has one beam, heard from afar as the venue predicts it. */
function linesOf(cabinet: LoudspeakerModel): BeamLine[] {
  const shares = Float64Array.from({ length: DEGREES }, (_, degree) => {
    const off = Math.min(degree, DEGREES - degree)
    return magnitudeOfDb(dirDb(cabinet, 'V', off, cabinet.bwV, cabinet.fcV, FREQUENCY))
  })
  return Array.from({ length: MAX_SPLAY + 1 }, (_, splay) =>
    growingLine(shares, cabinet.elH ?? 0, splay),
  ).flat()
}

/** The lines of one splay, from a single cabinet to the longest, as far as each has one beam. */
function growingLine(shares: Pattern, pitch: number, splay: number): BeamLine[] {
  const [re, im] = [new Float64Array(DEGREES), new Float64Array(DEGREES)]
  const lines: BeamLine[] = []
  let [up, ahead] = [0, 0]
  for (let N = 1; N <= MOST_CABINETS; N++) {
    const turned = (N - 1) * splay
    for (let degree = 0; degree < DEGREES; degree++) {
      const phase = WAVE_NUMBER * (up * SINES[degree] + ahead * COSINES[degree])
      const share = shares[(degree + turned) % DEGREES]
      re[degree] += share * Math.cos(phase)
      im[degree] += share * Math.sin(phase)
    }
    const pressure = re.map((value, i) => Math.hypot(value, im[i]))
    const loudest = Math.max(...pressure)
    const pattern = pressure.map(value => value / loudest)
    const beam = beamOf(pattern)
    if (beam !== undefined) lines.push({ N, splay, beam, pattern })
    // Cabinets hinge at their fronts: half a pitch down along this one, half along the next.
    for (const tilt of [turned, turned + splay]) {
      up -= (pitch / 2) * Math.cos(toRadians(tilt))
      ahead -= (pitch / 2) * Math.sin(toRadians(tilt))
    }
  }
  return lines
}

/** Degrees between the edges; undefined when the pattern comes up to that level again in another direction. */
function beamOf(pattern: Pattern): number | undefined {
  const top = pattern.indexOf(1)
  const within = pattern.reduce((count, share) => count + (share >= EDGE ? 1 : 0), 0)
  if (within === DEGREES) return DEGREES
  const [above, below] = [1, DEGREES - 1].map(step => {
    let [degrees, here] = [0, top]
    while (pattern[(here + step) % DEGREES] >= EDGE) {
      here = (here + step) % DEGREES
      degrees++
    }
    const next = pattern[(here + step) % DEGREES]
    return { degrees, rest: (pattern[here] - EDGE) / (pattern[here] - next) }
  })
  if (above.degrees + below.degrees + 1 < within) return undefined
  return above.degrees + above.rest + below.degrees + below.rest
}

/** The project's cabinet while nothing of it is known. */
export const DEFAULT_CABINET = quorselModel({ mwEnabled: false, simData: { metrics: { maxSPL: 0 } } })!

const known = new WeakMap<LoudspeakerModel, BeamLine[]>()

/** Share of the width asked for by which a shorter line may miss it by more: nobody hears that. */
const UNHEARD = 0.1

/** Share of the full pressure that a line sends toward `degrees` above its middle cabinet's axis. */
export function shareAt({ N, splay, pattern }: BeamLine, degrees: number): number {
  const degree = Math.round(degrees - ((N - 1) * splay) / 2)
  return pattern[((degree % DEGREES) + DEGREES) % DEGREES]
}

/** The line whose own beam comes nearest to a width in degrees, with no more cabinets than that takes. */
export function lineFor(width: number, cabinet: LoudspeakerModel): BeamLine {
  const lines = known.get(cabinet) ?? linesOf(cabinet)
  known.set(cabinet, lines)
  const miss = ({ beam }: BeamLine) => Math.abs(beam - width)
  const allowed = Math.min(...lines.map(miss)) + UNHEARD * width
  const [best] = lines.filter(line => miss(line) <= allowed).sort((a, b) => a.N - b.N || miss(a) - miss(b))
  return best
}
