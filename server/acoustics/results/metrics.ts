/*
 * Turns a solved cabinet and the request behind it into the rounded figures that a reply shows
 * beside its curves. metricsOf takes levels, F3 and volume from the solved box and names and outer
 * sizes from the request, then spreads in what only some boxes have: a note on F3, chambers or a
 * line, and port figures. Helpers return an empty object for what doesn't apply, so its key is
 * absent from the reply instead of empty.
 */
import type { Shell, SimMetrics, SimulateRequest } from '../../../contract/simulation'
import { LAST_SPEED } from '../../../core/limits'
import type { Cabinet } from '../cabinet'
import type { SolvedCabinet } from '../solved-cabinet'
import { alignmentTarget } from './alignment'
import { bassDipNote } from './bass-dip'
import { tuningByLength } from './built-length'
import { reaches, roundedHalfUp } from './curves'
import { safeHighPass } from './driver-safety'
import { airSpeed, portFlow } from './limits'
import { portAdvice } from './port-advice'

const BRACING_NAMES: Record<Shell['bracing'], string> = {
  none: 'No Bracing',
  single: 'Single H-Brace',
  double: 'Double H-Brace',
  x: 'X-Brace (Diagonal)',
  perimeter: 'Perimeter Bracing',
}

/** The figures beside the curves. */
export function metricsOf(request: SimulateRequest, solved: SolvedCabinet): SimMetrics {
  const { box, options: shell } = request
  const { driver, cabinet, loudspeaker, response, spl, reference, f3, maxSPL } = solved
  const f3Note = bassDipNote(solved)
  // A tuning of 0 means that no port or line sets the frequency, so tuningFreq then reports the
  // closed box's own resonance. Its Q goes out as qtc only for the type 'sealed'; other types
  // report 0.
  const closed = cabinet.tuning === 0 ? loudspeaker.resonance() : undefined
  return {
    f3: roundedHalfUp(f3, 1),
    ...(f3Note && { f3Note }),
    f10: roundedHalfUp(reaches(response.frequencies, spl, reference - 10), 1),
    maxSPL: roundedHalfUp(maxSPL, 1),
    highPass: safeHighPass(solved),
    maxSPL_1W: roundedHalfUp(reference, 1),
    sensitivity: roundedHalfUp(driver.sensitivity, 1),
    qtc: cabinet.type === 'sealed' && closed ? roundedHalfUp(closed.totalQ, 3) : 0,
    tuningFreq: roundedHalfUp(closed?.frequency ?? cabinet.tuning, 1),
    boxType: cabinet.type,
    bracing: BRACING_NAMES[shell.bracing],
    boxVolume: roundedHalfUp(cabinet.volume, 1),
    boxDims: { Hout: shell.H / 1000, Wout: shell.W / 1000 },
    alignment: alignmentTarget(driver, box.alignment),
    ...innerSizes(cabinet),
    ...portFigures(request, solved),
  }
}

/** What has to be built inside, where the outer volume alone doesn't say it. */
function innerSizes({ chambers, line }: Cabinet): Pick<SimMetrics, 'chambers' | 'line'> {
  if (chambers)
    return { chambers: { rear: roundedHalfUp(chambers.rear, 1), front: roundedHalfUp(chambers.front, 1) } }
  // From m and m² to cm and cm²: 2.04 m becomes 204, 0.006 m² becomes 60.
  if (line)
    return {
      line: { length: roundedHalfUp(line.length * 100, 1), area: roundedHalfUp(line.area * 10_000, 1) },
    }
  return {}
}

type PortFigures = Pick<SimMetrics, 'portRecommendation' | 'maxSPL_breakdown' | 'fbPortLengthOverride'>

function portFigures(
  { box, port: asked, options: shell }: SimulateRequest,
  solved: SolvedCabinet,
): PortFigures {
  const { cabinet, response, reference, power } = solved
  const { port, tuning } = cabinet
  if (!port) return {}
  const speed = airSpeed(portFlow(response, port), port.area)
  // Air speed grows with the square root of power, so the limit in W is the squared ratio of
  // speeds. A port that moves a tenth of LAST_SPEED at 1 W reaches it at 100 W; with more power at
  // hand, net is then the reference plus 20 dB.
  const portPower = (LAST_SPEED / speed) ** 2
  const net = roundedHalfUp(reference + 10 * Math.log10(Math.min(power, portPower)), 1)
  return {
    portRecommendation: portAdvice(asked, port, { box: solved, room: shell }),
    maxSPL_breakdown: {
      netMaxSPL_dB: net,
      note:
        portPower < power
          ? `Corrected for the port: from ${roundedHalfUp(portPower, 0)} W on its air passes ${LAST_SPEED} m/s near the tuning and the bass no longer grows with the rest. Heating of the voice coil is not included.`
          : 'The port follows up to the maximum level, so nothing is taken off. Heating of the voice coil is not included.',
    },
    ...tuningByLength(asked, box.tuningFreq, tuning),
  }
}
