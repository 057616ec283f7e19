import { DENSITY } from '../../core/air'
import type { Path } from './air-path/path'
import { firstFall } from './air-path/tuning'
import { Wave } from './air-path/wave'
import type { Driver } from './driver'

/** Pa, effective, at 1 m, without the delay of that metre. It is complex, so that loudspeakers can be summed. */
export interface Pressure {
  pressureRe: Float64Array
  pressureIm: Float64Array
}

/** Curves at 1 W into the driver's Re; one value per frequency. */
export interface Response extends Pressure {
  /** Hz */
  frequencies: Float64Array
  /** Ω */
  impedanceRe: Float64Array
  impedanceIm: Float64Array
  /** s */
  groupDelay: Float64Array
  /** m, peak */
  excursion: Float64Array
  /** Flow through the mouth of the path behind and before the cone, m³/s peak; 0 without a mouth */
  rearMouth: Float64Array
  frontMouth: Float64Array
}

/** Pole pieces carry eddy currents: above about this frequency (rad/s) a coil's reactance grows with √f only (Vanderkooy 1989). */
const EDDY_CURRENTS = 2 * Math.PI * 10_000

/** A relative step that turns the phase by far less than a turn, even behind the longest path. */
const PHASE_STEP = 1e-6

/** One driver with a path behind its cone and one before it, as one electro-mechano-acoustical circuit. */
export class Loudspeaker {
  private readonly driver: Driver
  private readonly rear: Path
  private readonly front: Path
  private readonly rearWave = new Wave()
  private readonly frontWave = new Wave()

  private loadRe = 0
  private loadIm = 0
  private pressureRe = 0
  private pressureIm = 0
  private impedanceRe = 0
  private impedanceIm = 0
  private excursion = 0
  private rearMouth = 0
  private frontMouth = 0

  constructor(driver: Driver, rear: Path, front: Path) {
    this.driver = driver
    this.rear = rear
    this.front = front
  }

  respond(frequencies: Float64Array): Response {
    const curve = () => new Float64Array(frequencies.length)
    const response: Response = {
      frequencies,
      pressureRe: curve(),
      pressureIm: curve(),
      impedanceRe: curve(),
      impedanceIm: curve(),
      groupDelay: curve(),
      excursion: curve(),
      rearMouth: curve(),
      frontMouth: curve(),
    }
    for (let i = 0; i < frequencies.length; i++) {
      const omega = 2 * Math.PI * frequencies[i]
      this.solve(omega * (1 + PHASE_STEP))
      const { pressureRe, pressureIm } = this
      this.solve(omega)
      response.pressureRe[i] = this.pressureRe
      response.pressureIm[i] = this.pressureIm
      response.impedanceRe[i] = this.impedanceRe
      response.impedanceIm[i] = this.impedanceIm
      response.excursion[i] = this.excursion
      response.rearMouth[i] = this.rearMouth
      response.frontMouth[i] = this.frontMouth
      // τ = −dφ/dω, from the angle between the two pressures
      const turned = Math.atan2(
        pressureIm * this.pressureRe - pressureRe * this.pressureIm,
        pressureRe * this.pressureRe + pressureIm * this.pressureIm,
      )
      response.groupDelay[i] = -turned / (omega * PHASE_STEP)
    }
    return response
  }

  private solve(omega: number): void {
    const { driver, rearWave, frontWave } = this
    this.walk(omega)

    // Ze = Re + jωLe / (1 + √(jω/ωe))
    const eddy = Math.sqrt(omega / EDDY_CURRENTS / 2)
    const coil = (omega * driver.inductance) / ((1 + eddy) ** 2 + eddy ** 2)
    const coilRe = driver.resistance + coil * eddy
    const coilIm = coil * (1 + eddy)

    // v = Bl √Re / (Ze Zm + Bl²) at 1 W. The gain goes here, so that level, stroke and port air tell one story.
    const motor = driver.forceFactor ** 2
    const belowRe = coilRe * this.loadRe - coilIm * this.loadIm + motor
    const belowIm = coilRe * this.loadIm + coilIm * this.loadRe
    const force =
      (driver.gain * driver.forceFactor * Math.sqrt(driver.resistance)) / (belowRe ** 2 + belowIm ** 2)
    const speedRe = force * belowRe
    const speedIm = -force * belowIm
    const speed = Math.hypot(speedRe, speedIm)

    // Zin = Ze + Bl² / Zm
    const loadSquare = this.loadRe ** 2 + this.loadIm ** 2
    this.impedanceRe = coilRe + (motor * this.loadRe) / loadSquare
    this.impedanceIm = coilIm - (motor * this.loadIm) / loadSquare

    // p = jωρ U / 2πr, U being all that leaves the cabinet; the cone's rear pushes when its front pulls.
    const outRe = frontWave.outRe - rearWave.outRe
    const outIm = frontWave.outIm - rearWave.outIm
    const pressure = (omega * DENSITY * driver.area) / (2 * Math.PI)
    this.pressureRe = -pressure * (speedRe * outIm + speedIm * outRe)
    this.pressureIm = pressure * (speedRe * outRe - speedIm * outIm)

    const peakSpeed = (Math.SQRT2 * speed) / this.hornGain(omega)
    this.excursion = peakSpeed / omega
    this.rearMouth = peakSpeed * driver.area * rearWave.mouth
    this.frontMouth = peakSpeed * driver.area * frontWave.mouth
  }

  /**
   * What of the level a horn adds without any motion of the cone, as a factor. It grows like the load on the horn's
   * throat, √(1 − (fc/f)²); below fc the cone moves as far as without the horn.
   */
  private hornGain(omega: number): number {
    const { gain, hornFrom } = this.driver
    const cutoff = (2 * Math.PI * hornFrom) / omega
    return gain > 1 && cutoff < 1 ? 1 + (gain - 1) * Math.sqrt(1 - cutoff ** 2) : 1
  }

  /** Zm = Rms + j(ωMms − 1/ωCms) + Sd² (Zrear + Zfront), N·s/m */
  private walk(omega: number): void {
    const { driver, rearWave, frontWave } = this
    this.rear.walk(rearWave, omega)
    this.front.walk(frontWave, omega)
    const square = driver.area ** 2
    this.loadRe = driver.friction + square * (rearWave.pressureRe + frontWave.pressureRe)
    this.loadIm =
      omega * driver.mass -
      1 / (omega * driver.compliance) +
      square * (rearWave.pressureIm + frontWave.pressureIm)
  }

  /** Where spring and mass of cone and air balance first: its frequency in Hz, and the total Q there. */
  resonance(): { frequency: number; totalQ: number } {
    const { driver } = this
    const frequency = firstFall(omega => {
      this.walk(omega)
      return -this.loadIm
    })
    const omega = 2 * Math.PI * frequency
    this.walk(omega)
    return {
      frequency,
      totalQ: (omega * driver.mass) / (this.loadRe + driver.forceFactor ** 2 / driver.resistance),
    }
  }
}
