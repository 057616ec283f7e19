/*
 * Times the whole `simulate` call for a plain ported box and for a long chain of chambers and
 * ducts. A bare transfer function shows what the arithmetic alone would take.
 */
import { chamber, duct, exampleDesign } from '../server/acoustics/example-design'
import { simulate } from '../server/acoustics/simulate'
import { measure } from './measure'

const plain = exampleDesign()
/**
 * Ten pairs of chamber and duct make the 20 segments, with two of the duct's arguments growing by
 * 20 from pair to pair.
 */
const segments = Array.from({ length: 10 }, (_, i) => [
  chamber(3),
  duct(300, 60 + 20 * i, 90 + 20 * i, 'light'),
])
const chain = exampleDesign({ box: { type: 'network', internal: { segments: segments.flat() } } })

/** The same response of a vented box written down as its transfer function: what the arithmetic alone costs. */
function transferFunction(): number {
  let sum = 0
  for (let i = 0; i < 400; i++) {
    // The points are spaced evenly on a logarithmic scale from 0.25 to 500.
    const x = 0.25 * 2000 ** (i / 399)
    sum += 20 * Math.log10(x ** 4 / Math.hypot(x ** 4 - 4.5 * x ** 2 + 1, 2.9 * x ** 3 - 3.1 * x))
  }
  return sum
}

measure('reference loop: 400 points of a vented response', transferFunction)
measure('ported box, whole reply (under 2 ms)', () => simulate(plain))
measure('chain of 20 segments, whole reply (under 10 ms)', () => simulate(chain))
