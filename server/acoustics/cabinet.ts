import type { BoxType, Port, Shell, SimulateRequest } from '../../contract/simulation'
import { STIFFNESS } from '../../core/air'
import { clamp, sumOf } from '../../core/numbers'
import { CHAMBER_FILL, type Fill } from './air-path/fill'
import { LEAKAGE_Q } from './air-path/leak'
import { Path, type Section, undamped } from './air-path/path'
import { tuningOf } from './air-path/tuning'
import { sectionsOf } from './chain'
import type { Driver } from './driver'
import { demandPort, demandTuning, demandVolume, impossible } from './plausible'
import { type PortSize, portSize, tunedLength, tunedPort, ventedSections } from './port'

/** A port as it is simulated, and the side of the cone that it serves. */
export interface BuiltPort extends PortSize {
  /** m */
  length: number
  side: 'rear' | 'front'
}

/** What surrounds one driver, ready for the circuit. */
export interface Cabinet {
  type: BoxType
  rear: Path
  front: Path
  /** Hz; 0 for a closed cabinet, whose resonance is the driver's and the box's together */
  tuning: number
  /** L */
  volume: number
  port?: BuiltPort
  /** L, of a bandpass box */
  chambers?: { rear: number; front: number }
  /** A transmission line's size: m and m² */
  line?: { length: number; area: number }
}

/** What decides the sound of a cabinet; one shell may hold several of them. */
export interface CabinetDesign {
  box: Omit<SimulateRequest['box'], 'alignment'>
  port: Port
  options: Pick<Shell, 'damping' | 'wallThick'>
}

/** The same cabinet with a port of another size, as long as its tuning takes. */
export function withPort(
  driver: Driver,
  design: CabinetDesign,
  { tuning, chambers }: Cabinet,
  port: Port,
): Cabinet {
  const box = {
    ...design.box,
    tuningFreq: tuning,
    ...(chambers && { volume: chambers.rear, volumeBeyondDivider: chambers.front }),
  }
  return cabinetOf(driver, { ...design, box, port: { ...port, lengthMm: undefined } })
}

const OPEN_AIR = new Path([])

export function cabinetOf(driver: Driver, design: CabinetDesign): Cabinet {
  const { box, options } = design
  const fill = CHAMBER_FILL[options.damping]
  const rearChain = sectionsOf(box.internal?.segments ?? [], fill)
  const frontChain = sectionsOf(box.internal?.frontSegments ?? [], fill)
  if (rearChain.length > 0 || frontChain.length > 0) return chained(driver, design, rearChain, frontChain)
  switch (box.type) {
    case 'sealed':
      return sealed(driver, box.volume, fill)
    case 'ported':
      return ported(driver, design, fill)
    case 'bandpass':
      return bandpass(driver, design, fill)
    case 'transmission':
      return transmissionLine(driver, design, fill)
    case 'network':
      throw impossible({
        id: 'Jalur internal masih kosong: isi minimal satu duct atau chamber.',
        en: 'The internal path is empty: it should have at least one duct or chamber.',
      })
  }
}

/** The path with its leaks, which are stated as a Q at the resonance of its chambers. */
function leaking(driver: Driver, sections: Section[], tuning: number): Path {
  const volume = chamberVolume(sections)
  if (volume === 0) return new Path(sections)
  const isClosed = sections.at(-1)?.kind === 'chamber'
  const closedResonance = driver.resonance * Math.sqrt(1 + driver.equivalentVolume / volume)
  const resonance = 2 * Math.PI * (isClosed ? closedResonance : tuning)
  return new Path(sections, (resonance * volume) / STIFFNESS / LEAKAGE_Q[isClosed ? 'closed' : 'open'])
}

function sealed(driver: Driver, litres: number, fill: Fill): Cabinet {
  demandVolume(litres)
  const rear = leaking(driver, [{ kind: 'chamber', volume: litres / 1000, fill }], 0)
  return { type: 'sealed', rear, front: OPEN_AIR, tuning: 0, volume: litres }
}

function ported(driver: Driver, design: CabinetDesign, fill: Fill): Cabinet {
  const litres = design.box.volume
  demandVolume(litres)
  const { sections, tuning, port } = vented(litres / 1000, design, fill)
  const rear = leaking(driver, sections, tuning)
  return {
    type: 'ported',
    rear,
    front: OPEN_AIR,
    tuning,
    volume: litres,
    port: { ...port, side: 'rear' },
  }
}

/** A chamber with its port. A built length decides the tuning; without one the tuning decides the length. */
function vented(volume: number, { box, port: asked, options }: CabinetDesign, fill: Fill) {
  demandPort(asked)
  const size = portSize(asked)
  if (asked.lengthMm) {
    const length = asked.lengthMm / 1000
    const sections = ventedSections(volume, fill, size, length)
    return { sections, tuning: tuningOf(new Path(undamped(sections))), port: { ...size, length } }
  }
  demandTuning(box.tuningFreq)
  const { port, length } = tunedPort(volume, fill, box.tuningFreq, size, options.wallThick / 1000)
  return {
    sections: ventedSections(volume, fill, port, length),
    tuning: box.tuningFreq,
    port: { ...port, length },
  }
}

/** A closed chamber behind the cone, a vented one before it. */
function bandpass(driver: Driver, design: CabinetDesign, fill: Fill): Cabinet {
  demandVolume(design.box.volume)
  demandTuning(design.box.tuningFreq)
  const [rearVolume, frontVolume] = bandpassChambers(driver, design.box)
  demandVolume(frontVolume)
  const { sections, tuning, port } = vented(frontVolume / 1000, design, fill)
  return {
    type: 'bandpass',
    rear: leaking(driver, [{ kind: 'chamber', volume: rearVolume / 1000, fill }], 0),
    front: leaking(driver, sections, tuning),
    tuning,
    volume: rearVolume + frontVolume,
    port: { ...port, side: 'front' },
    chambers: { rear: rearVolume, front: frontVolume },
  }
}

/**
 * The litres behind the cone and before it. Where no divider decides them the response is to be symmetrical, which it
 * is when both resonate alike: the closed chamber gets what that takes, within a third and three quarters (Fincham 1979).
 */
function bandpassChambers(
  driver: Driver,
  { volume, volumeBeyondDivider, tuningFreq }: CabinetDesign['box'],
): [rear: number, front: number] {
  if (volumeBeyondDivider !== undefined) return [volume, volumeBeyondDivider]
  const raise = (tuningFreq / driver.resonance) ** 2 - 1
  const wanted = raise > 0 ? (1000 * driver.equivalentVolume) / raise / volume : 1
  const rear = volume * clamp(wanted, 1 / 3, 0.75)
  return [rear, volume - rear]
}

/** The whole volume as one even line, a quarter wave long at the tuning. */
function transmissionLine(driver: Driver, { box }: CabinetDesign, fill: Fill): Cabinet {
  demandVolume(box.volume)
  demandTuning(box.tuningFreq)
  const sections = (length: number): Section[] => {
    const area = box.volume / 1000 / length
    return [{ kind: 'duct', length, areaStart: area, areaEnd: area, fill }]
  }
  const length = tunedLength(box.tuningFreq, sections)
  return {
    type: 'transmission',
    rear: leaking(driver, sections(length), box.tuningFreq),
    front: OPEN_AIR,
    tuning: box.tuningFreq,
    volume: box.volume,
    line: { length, area: box.volume / 1000 / length },
  }
}

/** The user's own chains. A side without one keeps what it has without chains: open air before, a box behind. */
function chained(
  driver: Driver,
  design: CabinetDesign,
  rearChain: Section[],
  frontChain: Section[],
): Cabinet {
  const behind: Side = rearChain.length > 0 ? ownPath(driver, rearChain) : plainBox(driver, design)
  const before: Side =
    frontChain.length > 0 ? ownPath(driver, frontChain) : { path: OPEN_AIR, tuning: 0, volume: 0 }
  if (behind.path.isClosed && before.path.isClosed) {
    throw impossible({
      id: 'Kedua sisi driver tertutup: salah satu jalur harus berakhir di duct.',
      en: 'Both sides of the driver are closed: one path should end in a duct.',
    })
  }
  return {
    type: 'network',
    rear: behind.path,
    front: before.path,
    tuning: behind.tuning || before.tuning,
    volume: behind.volume + before.volume,
    port: behind.port,
  }
}

/** What lies on one side of a cone. */
interface Side extends Pick<Cabinet, 'tuning' | 'volume' | 'port'> {
  path: Path
}

function ownPath(driver: Driver, sections: Section[]): Side {
  const isOpen = sections.at(-1)?.kind === 'duct'
  const tuning = isOpen ? tuningOf(new Path(undamped(sections))) : 0
  return { path: leaking(driver, sections, tuning), tuning, volume: 1000 * pathVolume(sections) }
}

function plainBox(driver: Driver, design: CabinetDesign): Side {
  const fill = CHAMBER_FILL[design.options.damping]
  const { rear, ...box } =
    design.box.type === 'ported' ? ported(driver, design, fill) : sealed(driver, design.box.volume, fill)
  return { path: rear, ...box }
}

function chamberVolume(sections: Section[]): number {
  return sumOf(sections, section => (section.kind === 'chamber' ? section.volume : 0))
}

function pathVolume(sections: Section[]): number {
  return sumOf(sections, section =>
    section.kind === 'chamber'
      ? section.volume
      : (section.length * (section.areaStart + section.areaEnd)) / 2,
  )
}
