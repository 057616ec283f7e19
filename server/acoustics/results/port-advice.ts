import type { Port, PortRecommendation } from '../../../contract/simulation'
import { QUIET_SPEED } from '../../../core/limits'
import type { BuiltPort } from '../cabinet'
import { portSize } from '../port'
import { rounded } from './curves'

/**
 * The simulated port as it is to be built: drawings and lists go by it. A size that would be better at rated power is
 * only named in the note.
 */
export function portAdvice(
  asked: Port,
  port: BuiltPort,
  speedAtOneWatt: number,
  power: number,
): PortRecommendation {
  const speed = speedAtOneWatt * Math.sqrt(power)
  const notes = [
    port.area > 1.001 * portSize(asked).area ? tooSmall(asked, port) : '',
    speed > QUIET_SPEED ? largerPort(asked, port, speed, power) : '',
  ]
  return {
    ...openingSize(asked, port.area / port.count),
    length: rounded(port.length * 100, 1),
    count: port.count,
    velocity: rounded(speed, 1),
    note: notes.filter(Boolean).join(' '),
  }
}

/** One opening of `area` m². A slot keeps its height. */
function openingSize({ shape, heightMm = 0 }: Port, area: number) {
  if (shape !== 'slot') return { diameter: rounded(200 * Math.sqrt(area / Math.PI), 1) }
  return { shape, widthMm: rounded((area * 1e6) / heightMm, 1), heightMm }
}

function sizeText(asked: Port, area: number): string {
  const { diameter, widthMm, heightMm } = openingSize(asked, area)
  return diameter ? `⌀ ${diameter} cm` : `${widthMm} × ${heightMm} mm`
}

/** Whoever cuts the hole that was asked for gets another tuning. */
function tooSmall(asked: Port, { area, count }: BuiltPort): string {
  const size = portSize(asked).area / count
  return (
    `A port of ${sizeText(asked, size)} tunes lower than this even as a bare hole in the panel. ` +
    `The simulation takes ${sizeText(asked, area / count)}: set the port to at least that.`
  )
}

function largerPort(asked: Port, { area, count }: BuiltPort, speed: number, power: number): string {
  const size = sizeText(asked, ((area / count) * speed) / QUIET_SPEED)
  return (
    `At ${rounded(power, 0)} W the air in the port reaches ${rounded(speed, 0)} m/s and is heard. ` +
    `${count === 1 ? 'A port' : `${count} ports`} of ${size} would stay below ${QUIET_SPEED} m/s, and be longer.`
  )
}
