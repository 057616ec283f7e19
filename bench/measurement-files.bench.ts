/*
 * Times the smoothing of a long sweep and the parsing of large measurement files, each beside a
 * plain loop. The scan is also the reference for the result: the fast smoothing is compared with
 * it point by point, and the largest difference is printed, not enforced.
 */
import { roomSweep, smoothByScanning } from '../app/audiosim/analysis/example-measurements'
import { smoothFractionalOctave } from '../app/audiosim/analysis/smoothing'
import { parseFrdOrRewTxt, parseMeasurementCsv } from '../app/audiosim/files/parsers'
import { measure } from './measure'

const sweep = roomSweep(65_000)
measure('reference loop: a scan of each 1/3-octave window, 65,000 points', () => smoothByScanning(sweep, 3))
measure('smoothing with running sums (under 60 ms)', () => smoothFractionalOctave(sweep, 3))
const scanned = smoothByScanning(sweep, 3)
/**
 * Value and phase share one maximum. `Math.max` passes NaN on, so a single broken point shows in
 * the printed figure.
 */
const error = smoothFractionalOctave(sweep, 3).reduce(
  (most, { value, phaseDeg }, i) =>
    Math.max(most, Math.abs(value - scanned[i].value), Math.abs(phaseDeg! - scanned[i].phaseDeg!)),
  0,
)
console.log(`largest difference between the two (under 1e-6): ${error.toExponential(1)}`)

/** 2 MiB of the shortest rows. */
const rows = Array.from({ length: 245_000 }, (_, i) => `${i + 1},${i % 10}`).join('\n')
measure('reference loop: the numbers of 245,000 rows, unchecked', () =>
  rows.split('\n').map(row => row.split(',').map(Number)),
)
// Only the CSV parser gets a header line; the other reads the bare rows.
measure('as a CSV file (under 300 ms)', () => parseMeasurementCsv(`frequency,spl\n${rows}`))
measure('as a .frd file (under 300 ms)', () => parseFrdOrRewTxt(rows))
