import { MAT_INFO } from '../../contract/shell-materials'
import type { SimResult, SimulateRequest } from '../../contract/simulation'
import { cabinetOf } from './cabinet'
import { FREQUENCIES, levels, rounded } from './curves'
import { consistentDriver } from './driver'
import { Loudspeaker, type Response } from './loudspeaker'
import { metricsOf } from './metrics'
import { panelResonances } from './panel-resonance'
import { demandDriver, demandShell } from './plausible'
import { innerVolume, volumeWarning } from './shell'

/** One driver in its cabinet: every curve and figure that the window shows. Throws a `Refusal` when it can't be computed. */
export function simulate(request: SimulateRequest): SimResult {
  const { options: shell } = request
  demandDriver(request.driver)
  demandShell(shell)
  const driver = consistentDriver(request.driver)
  const cabinet = cabinetOf(driver, request)
  const loudspeaker = new Loudspeaker(driver, cabinet.rear, cabinet.front)
  const response = loudspeaker.respond(FREQUENCIES)
  const spl = levels(response)

  return {
    frequencies: Array.from(FREQUENCIES),
    spl: spl.map(level => rounded(level, 2)),
    phase: degrees(response),
    impedance: magnitudes(response.impedanceRe, response.impedanceIm),
    groupDelay: Array.from(response.groupDelay, seconds => rounded(seconds * 1000, 3)),
    excursion: Array.from(response.excursion, metres => rounded(metres * 1000, 4)),
    panelResonances: panelResonances(shell),
    material: { name: MAT_INFO[shell.material].name },
    volumeWarning: volumeWarning(innerVolume(shell), cabinet.volume),
    metrics: metricsOf(request, { driver, cabinet, loudspeaker, response, spl }),
  }
}

function degrees({ pressureRe, pressureIm }: Response): number[] {
  return Array.from(pressureRe, (re, i) => rounded((Math.atan2(pressureIm[i], re) * 180) / Math.PI, 1))
}

function magnitudes(re: Float64Array, im: Float64Array): number[] {
  return Array.from(re, (value, i) => rounded(Math.hypot(value, im[i]), 2))
}
