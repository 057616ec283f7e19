import { MAT_INFO } from '../../contract/shell-materials'
import type { Shell, SimResult, SimulateRequest } from '../../contract/simulation'
import type { Cabinet } from './cabinet'
import { demandDriver, demandShell } from './plausible'
import { FREQUENCIES, replyCurves } from './results/curves'
import { lowLoadWarning, tweeterWarning } from './results/driver-safety'
import { metricsOf } from './results/metrics'
import { panelResonances } from './results/panel-resonance'
import { innerVolume, volumeWarning } from './shell'
import { solvedCabinet } from './solved-cabinet'

/** L of the air in the port that lie inside the shell: the port runs through one of its walls. */
const portLitres = ({ port }: Cabinet, { wallThick }: Shell): number =>
  port ? 1000 * port.area * Math.max(0, port.length - wallThick / 1000) : 0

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
    volumeWarning: volumeWarning(innerVolume(shell), needed, portLitres(solved.cabinet, shell)),
    driverWarning: [lowLoadWarning(curves.impedance), tweeterWarning(solved)].filter(Boolean).join(' '),
    metrics: metricsOf(request, solved),
  }
}
