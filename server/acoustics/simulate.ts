import { MAT_INFO } from '../../contract/shell-materials'
import type { SimResult, SimulateRequest } from '../../contract/simulation'
import { demandDriver, demandShell } from './plausible'
import { FREQUENCIES, replyCurves } from './results/curves'
import { lowLoadWarning, tweeterWarning } from './results/driver-safety'
import { metricsOf } from './results/metrics'
import { panelResonances } from './results/panel-resonance'
import { innerVolume, volumeWarning } from './shell'
import { solvedCabinet } from './solved-cabinet'

/** One driver in its cabinet: every curve and figure that the window shows. Throws a `Refusal` when it can't be computed. */
export function simulate(request: SimulateRequest): SimResult {
  const { box, options: shell } = request
  demandDriver(request.driver)
  demandShell(shell)
  const solved = solvedCabinet(request.driver, request)
  const needed = box.volumeBeyondDivider ? box.volume + box.volumeBeyondDivider : solved.cabinet.volume
  const curves = replyCurves(solved.response)
  return {
    frequencies: Array.from(FREQUENCIES),
    ...curves,
    panelResonances: panelResonances(shell),
    material: { name: MAT_INFO[shell.material].name },
    volumeWarning: volumeWarning(innerVolume(shell), needed),
    driverWarning: [lowLoadWarning(curves.impedance), tweeterWarning(solved)].filter(Boolean).join(' '),
    metrics: metricsOf(request, solved),
  }
}
