// The table's rows between the design's driver groups and the device. Row i is group i and the device's pair i.
import type { DriverGroup } from '../../../../contract/driver-group'
import { inLanguage, isEnglish } from '../../../shell/i18n/tr'
import { page } from '../../../shell/page'
import { heldFigure } from '../../components/figures'
import {
  failed,
  isWriting,
  LOADING,
  notSent,
  readFailed,
  type Status,
  succeeded,
  writing,
} from '../../components/status'
import { type Alignment, alignmentOf, faultOf, isSameAlignment, type Texts, textsOf } from './alignment-texts'
import { type CrossoverTransport, type Outcome, readPair, type Write, writePair } from './high-pass-guard'
import { FORMER_ORDER, labelOf, outputOrder } from './output-order'
import { pushReport } from './push-report'

export interface Row {
  index: number
  /** What was read, pushed, dragged or committed: all that a write may send. */
  texts: Texts
  /** What is being typed over that. It is only shown. */
  typed: Partial<Texts>
  /**
   * The fields that show neither a mere reading nor the design's value: what was typed or dragged here goes into the
   * design once it is applied, a limit of the controller with "Send".
   */
  own: Map<keyof Texts, 'entered' | 'limit'>
  status: Status
  /** While its fields hold start values, which nobody chose. */
  isLocked: boolean
  /** Since someone has sent it: for which group, if the output has one. A row that was only read wants nothing. */
  wanted?: { group?: DriverGroup }
  /** While the controller keeps its own crossover, until someone presses "Send". */
  isHeldBack: boolean
  /** Since a write has taken the output's high-pass away, until someone is told. */
  hasLostHighPass: boolean
  /** Counts its reads and writes: only the newest may touch it when its reply comes. */
  generation: number
  /** Ends with its last read or write. */
  turn: Promise<unknown>
}

const MOST_ROWS = 8
const PLACEHOLDERS = 4

export const shownTexts = (row: Row): Texts => ({ ...row.texts, ...row.typed })

const hasHighPass = (texts: Texts) => alignmentOf(texts).crossoverLow > 0

const HIGH_PASS_GONE: Status = {
  get text() {
    return isEnglish() ? 'no high-pass on the controller any more' : 'tidak ada lagi high-pass di kontroler'
  },
  tone: 'warn',
}

const newRow = (index: number): Row => ({
  index,
  texts: textsOf({}),
  typed: {},
  own: new Map(),
  status: LOADING,
  isLocked: true,
  isHeldBack: false,
  hasLostHighPass: false,
  generation: 0,
  turn: Promise.resolve(),
})

function rowsOfDesign(): Row[] {
  const count = Math.min(page.driverGroups?.length ?? 0, MOST_ROWS) || PLACEHOLDERS
  return Array.from({ length: count }, (_, index) => newRow(index))
}

export function enter(row: Row, field: keyof Texts, text: string): void {
  row.texts[field] = text
  row.own.set(field, 'entered')
}

/** A value that only the wire's precision has changed keeps its text. */
function showLimited(row: Row, limited: Partial<Alignment> = {}): void {
  for (const field of Object.keys(limited) as (keyof Alignment)[]) {
    if (Math.fround(Number(row.texts[field])) === limited[field]) continue
    row.texts[field] = heldFigure(limited[field]!)
    row.own.set(field, 'limit')
  }
}

/** What was entered in the row's fields, and taken by the controller. */
const takenFields = (row: Row, applied: Partial<Alignment> = {}) =>
  (Object.keys(applied) as (keyof Alignment)[]).filter(field => row.own.get(field) === 'entered')

/**
 * A plain change of the record: the design's own field edit would call the hook, and so write again. A corner that the
 * design leaves empty stays so: a 0 would count as one, which the next group takes over.
 */
function copyBack(group: DriverGroup, row: Row, applied: Partial<Alignment>): void {
  try {
    const before = alignmentOf(textsOf(group))
    const changed = takenFields(row, applied).filter(field => applied[field] !== before[field])
    if (!changed.length) return
    for (const field of changed) group[field] = applied[field]!
    page.markMultiwayResultsStale?.()
    page.renderDriverGroups?.()
  } catch (error) {
    console.error('[Cabinet Crossover] device write succeeded, but syncing back to Simulation failed:', error)
  }
}

interface RowView {
  isMounted(): boolean
  paint(): void
  /** Seen in every view of the window. */
  notify(message: string): void
  /** The device is known to hold what the row shows. */
  settle(row: Row): void
}

/** The rows are those of the design at this moment, and of each group that is added. They stay. */
export function crossoverRows(transport: CrossoverTransport, view: RowView) {
  const rows = rowsOfDesign()
  /** By output: a group that the table has no row for is sent, held back and told of like the others. */
  const allRows = [...rows]
  const outputs = outputOrder()
  /** Groups that were to be sent while they stood at another place than their output. */
  const refused = new WeakSet<DriverGroup>()
  const reported = pushReport(message => view.isMounted() && view.notify(message))

  /** Begins an attempt; the result tells whether it is still the row's newest. */
  function attempt(row: Row): () => boolean {
    const mine = ++row.generation
    return () => view.isMounted() && row.generation === mine
  }

  /** After the row's former one: an older write that is still on its way would change what was just read. */
  function inTurn<Result>(row: Row, isDue: () => boolean, act: () => Promise<Result>) {
    const turn = row.turn.then(() => (isDue() ? act() : undefined))
    row.turn = turn.catch(() => {})
    return turn
  }

  async function readRow({ index }: Row) {
    const texts = textsOf(await readPair(transport, index), heldFigure)
    return { texts, status: succeeded('synced'), isLocked: false }
  }

  async function loadRow(row: Row): Promise<void> {
    const isNewest = attempt(row)
    const outcome = await inTurn(row, isNewest, () => readRow(row)).catch(error => ({
      status: readFailed(error),
    }))
    if (!isNewest()) return
    Object.assign(row, outcome, { own: new Map(), wanted: undefined, isHeldBack: false })
    view.paint()
  }

  /**
   * Returns what became of it, unless a newer attempt or the unmount has overtaken it.
   *
   * @param meant the high-pass that someone sends on purpose, whatever it replaces
   */
  async function writeRow(row: Row, meant?: string): Promise<Status | undefined> {
    if (row.isLocked) return undefined
    const { index, texts } = row
    const isNewest = attempt(row)
    const group = outputs.groupAt(index)
    if (group) outputs.claim(index)
    row.wanted = { group }
    // A project that was opened meanwhile may have another group of the same id.
    const hasLeft = () => group !== undefined && group !== outputs.groupAt(index)
    const write: Write = { index, texts: { ...texts }, meant, isDue: () => isNewest() && !hasLeft() }
    row.status = writing(row.status)
    view.paint()
    const fault = faultOf(write.texts)
    const outcome = fault
      ? { status: fault }
      : await inTurn(row, write.isDue, () => writePair(transport, write))
    // Also where a newer attempt has overtaken it, which finds no high-pass any more.
    row.hasLostHighPass ||= Boolean(outcome?.takesHighPass)
    if (!isNewest()) return undefined
    if (!outcome) {
      loadRow(row)
      return undefined
    }
    showOutcome(row, outcome)
    const { applied } = outcome
    if (group && takenFields(row, applied).length) await designByOutputs(() => !hasLeft())
    if (group && !page.areFirstGroups?.() && applied && !hasLeft()) copyBack(group, row, applied)
    view.paint()
    if (outcome.status.tone !== 'ok') return outcome.status
    const isNews = row.hasLostHighPass && !hasHighPass(write.texts)
    row.hasLostHighPass = false
    return isNews ? HIGH_PASS_GONE : outcome.status
  }

  /**
   * The first value that is tuned makes a design of groups in which nobody has entered anything. They take what their
   * outputs hold, or "Send" would overwrite it with their start values. Rows may show what the controller has refused.
   */
  async function designByOutputs(isDue: () => boolean): Promise<void> {
    const areUntouched = () => page.isMultiWayActive?.() && page.areFirstGroups?.() && isDue()
    if (!areUntouched()) return
    view.paint()
    const isNeeded = () => true
    const read = (_: DriverGroup, output: number) =>
      inTurn(rowAt(output), isNeeded, () => readRow(rowAt(output)))
    const readings = await Promise.all(page.driverGroups!.map(read)).catch(() => undefined)
    if (!readings || !areUntouched()) return
    // One may have been added meanwhile.
    if (readings.length !== page.driverGroups!.length) return designByOutputs(isDue)
    // Someone else may have tuned them since they were read.
    for (const [output, reading] of readings.entries()) {
      if (!allRows[output].own.size) Object.assign(allRows[output], reading)
    }
    page.takeHeldCrossovers?.(readings.map(reading => alignmentOf(reading!.texts)))
    // The outputs are theirs from now on, also while no simulation answers.
    followDesign()
  }

  function showOutcome(row: Row, { status, isHeldBack, limited }: Outcome): void {
    row.status = status
    showLimited(row, limited)
    row.isHeldBack ||= Boolean(isHeldBack)
    if (status.tone !== 'ok') return
    row.isHeldBack = false
    view.settle(row)
  }

  const nameOf = ({ index }: Row) => outputs.nameOf(index)

  /** An edit in the table. */
  const editRow = (row: Row) => reported(nameOf(row), writeRow(row))

  /** The table grows with the design. */
  function rowAt(index: number): Row {
    while (allRows.length <= index) {
      const row = newRow(allRows.length)
      allRows.push(row)
      if (rows.length < MOST_ROWS) rows.push(row)
      loadRow(row)
    }
    return allRows[index]
  }

  /**
   * @param own of the row: kept over the design's values
   * @param meant as in `writeRow`
   */
  async function push(group: DriverGroup, index: number, own: Row['own'] = new Map(), meant?: string) {
    if (!outputs.claim(index)) {
      refused.add(group)
      view.paint()
      return failed(`${notSent()}. ${inLanguage(FORMER_ORDER)}`)
    }
    const row = rowAt(index)
    const texts = textsOf({ ...group, crossoverOrder: group.crossoverOrder || 4 })
    for (const field of own.keys()) texts[field] = row.texts[field]
    return writeRow(Object.assign(row, { texts, typed: {}, own, isLocked: false }), meant)
  }

  /** Writes a group's values from the design to the device. It never fails: a notice says what went wrong. */
  async function syncFromDriverGroup(index: number): Promise<boolean> {
    const group = page.driverGroups?.[index]
    return group ? reported(labelOf(group, index), push(group, index)) : false
  }

  const designedGroups = () => page.designedGroups?.() ?? []

  /** Whoever ticks the mode sends nothing by it, and a midrange may go on playing from 30 Hz. */
  function isHeldOtherwise({ texts, status }: Row, group: DriverGroup): boolean {
    if (status === LOADING || isWriting(status)) return false
    return status.tone !== 'ok' || !isSameAlignment(textsOf(group), texts)
  }

  /** The design's group that the output has, or may have. */
  const designedFor = ({ index }: Row) => designedGroups().find(group => group === outputs.groupAt(index))

  function isWaiting(row: Row): boolean {
    if (row.wanted && ['warn', 'bad'].includes(row.status.tone)) return true
    const group = designedFor(row)
    return group !== undefined && isHeldOtherwise(row, group)
  }

  /** The rows whose crossover the controller lacks, or may lack. */
  const waiting = () => allRows.filter(isWaiting)
  const hasLostGroup = ({ index, wanted }: Row) =>
    wanted?.group !== undefined && wanted.group !== outputs.groupAt(index)

  /** What was entered or limited in the row goes out as it stands, and into the design; the rest is the design's. */
  function sendRow(row: Row): void {
    const group = designedFor(row)
    // A row that only failed may still turn out to take a high-pass away.
    const meant = row.isHeldBack ? row.texts.crossoverLow : undefined
    const own = new Map([...row.own.keys()].map(field => [field, 'entered'] as const))
    const sent = group ? push(group, row.index, own, meant) : writeRow(Object.assign(row, { own }), meant)
    reported(nameOf(row), sent)
  }

  /** Nothing goes out for a group that has left its output. */
  function sendWaiting(): void {
    for (const row of waiting()) {
      if (!hasLostGroup(row)) sendRow(row)
      else if (designedFor(row)) syncFromDriverGroup(row.index)
      else loadRow(row)
    }
  }

  /** The groups whose crossover the controller lacks, or may lack; also those that have no output, or have left it. */
  function waitingNames(): string[] {
    const names = new Map<unknown, string>()
    for (const row of waiting()) {
      names.set(outputs.groupAt(row.index) ?? row.wanted?.group ?? row, nameOf(row))
    }
    for (const [place, group] of designedGroups().entries()) {
      const row = allRows[outputs.outputOf(place)]
      const isRefused = refused.has(group) && !outputs.groupAt(place)
      if (!row || isRefused || isHeldOtherwise(row, group)) names.set(group, labelOf(group, place))
    }
    return [...names.values()]
  }

  /** The design has other groups: what their predecessors wanted to send is dropped. */
  function followDesign(): void {
    const count = page.driverGroups?.length
    if (count) rowAt(count - 1)
    // Back at its output, it isn't refused there, nor by a later removal alone.
    for (const [place, group] of designedGroups().entries()) if (outputs.claim(place)) refused.delete(group)
    for (const row of waiting().filter(hasLostGroup)) loadRow(row)
    view.paint()
  }

  /** Nothing is written: only the user knows whether the outputs have been wired anew. */
  function groupRemoved(): void {
    if (allRows.some(({ index }) => outputs.driftOf(index))) view.notify(`⚠ ${inLanguage(FORMER_ORDER)}`)
    followDesign()
  }

  return {
    rows,
    allRows,
    driftOf: outputs.driftOf,
    nameOf,
    loadRow,
    writeRow,
    editRow,
    waiting,
    waitingNames,
    sendWaiting,
    syncFromDriverGroup,
    followDesign,
    groupRemoved,
  }
}
