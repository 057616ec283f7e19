import type { Port, PortRecommendation, Shell } from '../../../contract/simulation'
import { QUIET_SPEED } from '../../../core/limits'
import { inLanguage } from '../../language'
import type { BuiltPort } from '../cabinet'
import { isPlausibleTuning, WIDEST_PORT } from '../plausible'
import { type PortSize, portSize } from '../port'
import type { SolvedCabinet } from '../solved-cabinet'
import { roundedHalfUp } from './curves'
import { airSpeed, portFlow } from './limits'

/** The shell around a port, mm. Without its sizes nothing is said of the room in it. */
export type PortRoom = Pick<Shell, 'wallThick'> & Partial<Pick<Shell, 'W' | 'H' | 'D'>>

interface Use {
  box: SolvedCabinet
  /** What filters leave of the voltage at each frequency of the curves. */
  passed?: (i: number) => number
  room: PortRoom
}

type Simulated = Pick<SolvedCabinet, 'cabinet' | 'response'>

/** Peak air speed in the port at rated power, m/s */
function speedIn({ cabinet: { port }, response }: Simulated, { box, passed = () => 1 }: Use): number {
  if (!port) return 0
  const flow = portFlow(response, port)
  return (
    airSpeed(
      flow.map((value, i) => value * passed(i)),
      port.area,
    ) * Math.sqrt(box.ratedPower)
  )
}

/**
 * The simulated port as it is to be built: drawings and lists go by it. A size that would be better at rated power is
 * only named in the note.
 */
export function portAdvice(asked: Port, port: BuiltPort, use: Use): PortRecommendation {
  const speed = speedIn(use.box, use)
  const notes = [
    port.area > 1.001 * portSize(asked).area ? tooSmall(asked, port) : '',
    tooLong(port, use.room),
    speed > QUIET_SPEED ? `${tooFast(speed, use)} ${quietPort(asked, port, speed, use)}`.trim() : '',
  ]
  return {
    ...openingSize(asked, port),
    length: roundedHalfUp(port.length * 100, 1),
    count: port.count,
    velocity: roundedHalfUp(speed, 1),
    note: notes.filter(Boolean).join(' '),
  }
}

/** One of the openings. A slot keeps its height. */
function openingSize({ shape, heightMm = 0 }: Port, port: PortSize) {
  const area = port.area / port.count
  if (shape !== 'slot') return { diameter: roundedHalfUp(200 * Math.sqrt(area / Math.PI), 1) }
  return { shape, widthMm: roundedHalfUp((area * 1e6) / heightMm, 1), heightMm }
}

function sizeText(asked: Port, port: PortSize): string {
  const { diameter, widthMm, heightMm } = openingSize(asked, port)
  return diameter ? `⌀ ${diameter} cm` : `${widthMm} × ${heightMm} mm`
}

/** Whoever cuts the hole that was asked for gets another tuning. */
function tooSmall(asked: Port, port: BuiltPort): string {
  const [present, needed] = [portSize(asked), port].map(size => sizeText(asked, size))
  return inLanguage({
    id: `Port ${present} memberi tuning lebih rendah dari ini, bahkan sebagai lubang saja di panel. Simulasi memakai ${needed}: set port minimal sebesar itu.`,
    en: `A port of ${present} tunes lower than this even as a bare hole in the panel. The simulation takes ${needed}: set the port to at least that.`,
  })
}

/** mm between two walls; infinite where the shell isn't known. */
const inside = (outer = Number.POSITIVE_INFINITY, { wallThick }: PortRoom) => outer - 2 * wallThick

function tooLong({ length }: BuiltPort, room: PortRoom): string {
  const depth = inside(room.D, room)
  if (1000 * length <= depth) return ''
  const [long, deep] = [100 * length, depth / 10].map(size => `${roundedHalfUp(size, 1)} cm`)
  return inLanguage({
    id: `Panjang port ${long}, tetapi kedalaman dalam box hanya ${deep}.`,
    en: `The port is ${long} long, but the box is only ${deep} deep inside.`,
  })
}

function tooFast(speed: number, { box }: Use): string {
  const [power, reached] = [`${roundedHalfUp(box.ratedPower, 0)} W`, `${roundedHalfUp(speed, 0)} m/s`]
  return inLanguage({
    id: `Pada ${power} udara di port mencapai ${reached} dan terdengar.`,
    en: `At ${power} the air in the port reaches ${reached} and is heard.`,
  })
}

/**
 * Up to the half centimetres that the form holds, so that what is set after it doesn't fall short. A slot widens as far
 * as the walls let it, and then grows in height.
 */
function widened(
  { shape, heightMm = 0 }: Port,
  { area, count }: PortSize,
  factor: number,
  room: PortRoom,
): Port {
  const single = (area / count) * factor
  const diameter = Math.min(WIDEST_PORT / 10, Math.ceil(400 * Math.sqrt(single / Math.PI)) / 2)
  if (shape !== 'slot') return { diameter, count }
  const most = Math.min(WIDEST_PORT, inside(room.W, room))
  const across = (other: number) => 5 * Math.ceil((single * 2e5) / other)
  const widthMm = Math.min(most, across(heightMm))
  return {
    diameter,
    count,
    shape,
    widthMm,
    heightMm: widthMm < most ? heightMm : Math.max(heightMm, across(widthMm)),
  }
}

function fits({ diameter, shape, widthMm, heightMm }: Port, { length }: BuiltPort, room: PortRoom): boolean {
  const [width, height] = shape === 'slot' ? [widthMm ?? 0, heightMm ?? 0] : [10 * diameter, 10 * diameter]
  return (
    width <= inside(room.W, room) && height <= inside(room.H, room) && 1000 * length <= inside(room.D, room)
  )
}

/** A wider port is longer and takes over more of the work, so each guess falls a little short. */
const MOST_GUESSES = 20

/** Names a port of this kind whose air stays quiet, found by simulating it, and whether the shell has room for it. */
function quietPort(asked: Port, port: BuiltPort, present: number, use: Use): string {
  if (!isPlausibleTuning(use.box.cabinet.tuning)) return ''
  let [size, built, speed] = [asked, port, present]
  for (let guess = 0; speed > QUIET_SPEED && guess < MOST_GUESSES; guess++) {
    size = widened(asked, built, (1.03 * speed) / QUIET_SPEED, use.room)
    const simulated = use.box.rebuilt(size)
    built = simulated.cabinet.port ?? built
    speed = speedIn(simulated, use)
  }
  const [opening, length] = [sizeText(size, portSize(size)), `${roundedHalfUp(100 * built.length, 1)} cm`]
  const [quiet, { count }] = [`${QUIET_SPEED} m/s`, port]
  if (speed > QUIET_SPEED || !fits(size, built, use.room)) {
    return inLanguage({
      id: `Tidak ada port di bawah ${quiet} yang muat di box ini: ${count} port ${opening} akan sepanjang ${length}.`,
      en: `None that stays below ${quiet} fits this box: ${count === 1 ? 'a port' : `${count} ports`} of ${opening} would be ${length} long.`,
    })
  }
  return inLanguage({
    id: `${count} port ${opening} tetap di bawah ${quiet}, dengan panjang ${length}.`,
    en: `${count === 1 ? 'A port' : `${count} ports`} of ${opening} would stay below ${quiet}, and be ${length} long.`,
  })
}
