// The figures of a loaded file, and rough estimates of what it asks of the driver.
import { type Form, numberIn } from '../../design/form-values'

const decibels = (amplitude: number) => 20 * Math.log10(Math.max(amplitude, 1e-10))

/** dBFS, and the crest factor in dB. The output loses 3 dB for every 100 Hz of F3. */
export function fileLevels(samples: Float32Array, f3: number) {
  let [squares, peak] = [0, 0]
  for (let i = 0; i < samples.length; i++) {
    squares += samples[i] * samples[i]
    peak = Math.max(peak, Math.abs(samples[i]))
  }
  const inputDb = decibels(Math.sqrt(squares / samples.length))
  return { inputDb, outputDb: inputDb - Math.max(0, (3 * f3) / 100), crestDb: decibels(peak) - inputDb }
}

/** At its rated power and its resonance, moved by its mass alone. */
export function driverEstimates(form: Form) {
  const positive = (id: string, otherwise: number) => Math.max(0, numberIn(form, id)) || otherwise
  const [xmaxMm, watts, ohms] = [positive('Xmax', 8.5), positive('Pe', 300), positive('Re', 5.7)]
  const newtons = (positive('Bl', 14.5) * Math.sqrt(2 * watts * ohms)) / ohms
  const metres = newtons / ((positive('Mms', 85) / 1000) * (2 * Math.PI * positive('Fs', 40)) ** 2)
  return {
    thdPercent: 0.3 + 50 / (xmaxMm * watts + 1),
    excursionMm: Math.min(2 * xmaxMm, 1000 * metres),
    watts,
  }
}

/** The lowest and highest sample in each of so many columns. Beyond its end the file is silent. */
export function envelope(samples: Float32Array, columns: number): { min: number; max: number }[] {
  const step = Math.ceil(samples.length / columns)
  return Array.from({ length: columns }, (_, column) => {
    let [min, max] = [1, -1]
    for (let i = column * step; i < (column + 1) * step; i++) {
      const sample = i < samples.length ? samples[i] : 0
      if (sample < min) min = sample
      if (sample > max) max = sample
    }
    return { min, max }
  })
}
