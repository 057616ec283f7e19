import { clamp } from '../../../../core/numbers'
import type { AcousticElement } from '../prediction/elements'
import { BLOCK } from '../prediction/kept/kept-fields'
import { keptPoints, type PredictionSetup, PreparedPrediction } from '../prediction/prepared-prediction'
import type { PointGrid } from './coverage-planes'
import type { LevelGrid } from './map-picture'

type Setup = Omit<PredictionSetup, 'points' | 'bySpeaker' | 'room'>

/** Cabinets × points that are predicted between two pauses: some milliseconds over the widest band. */
const STEP = 8192

/** Yields the share of the plane that is done. */
export type Predicting = Generator<number, LevelGrid>

/**
 * The levels over one plane, for speakers that change.
 *
 * An edit is cheap where the sum of all speakers is kept, and that takes 512 bytes a point when it is broadband and
 * coherent: half a gigabyte for the largest floor at the finest grid. A plane with less room keeps an even selection of
 * its rows and columns. Their levels come `first`, at the cost of the speaker that was edited, and make a picture of the
 * whole plane; the points between them follow with `all`.
 */
export class PlaneLevels {
  readonly #setup: Setup
  readonly #grid: Omit<PointGrid, 'points'>
  /** The points whose sum is kept, and the rows and columns that they fill. */
  readonly #kept: { count: number; nx: number; nz: number }
  /** The grid's cells in the order in which they are predicted, as are the levels. */
  readonly #cells: Uint32Array
  readonly #levels: Float64Array
  readonly #prediction: PreparedPrediction
  #step = 1
  #done = 0

  /** @param room bytes */
  constructor({ nx, nz, points }: PointGrid, setup: Setup, room: number) {
    const count = Math.min(nx * nz, keptPoints(setup, room))
    const rows = clamp(Math.floor(nz * Math.sqrt(count / (nx * nz))), 2, nz)
    const columns = clamp(Math.floor(count / rows), 2, nx)
    const cells = selectedFirst(evenly(columns, nx), evenly(rows, nz))
    const inOrder = (values: Float64Array) => values.map((_, i) => values[cells[i]])
    this.#setup = setup
    this.#grid = { nx, nz }
    this.#kept = { count, nx: columns, nz: rows }
    this.#cells = cells
    this.#levels = new Float64Array(nx * nz)
    this.#prediction = new PreparedPrediction({
      ...setup,
      points: { x: inOrder(points.x), y: inOrder(points.y), z: inOrder(points.z) },
      bySpeaker: true,
      room,
    })
  }

  /** False when this room holds the sums of other points than those that are kept: the plane must begin anew. */
  takesRoom(room: number): boolean {
    this.#prediction.resize(room)
    return Math.min(this.#levels.length, keptPoints(this.#setup, room)) === this.#kept.count
  }

  /** Whether every point has the level of the cabinets that `first` was given. */
  get isComplete(): boolean {
    return this.#done === this.#levels.length
  }

  /** The levels of these cabinets at the kept rows and columns, which in most venues are all. */
  *first(elements: readonly AcousticElement[]): Predicting {
    const { nx, nz } = this.#kept
    this.#prediction.play(elements)
    this.#step = Math.min(BLOCK, Math.ceil(STEP / elements.length))
    this.#done = 0
    yield* this.#predict(nx * nz)
    return { nx, nz, levels: new Float32Array(this.#levels.subarray(0, nx * nz)) }
  }

  /** Goes on from there to the whole grid. */
  *all(): Predicting {
    yield* this.#predict(this.#levels.length)
    const levels = new Float32Array(this.#levels.length)
    for (let i = 0; i < levels.length; i++) levels[this.#cells[i]] = this.#levels[i]
    return { ...this.#grid, levels }
  }

  *#predict(end: number): Generator<number> {
    while (this.#done < end) {
      const next = Math.min(end, this.#done + this.#step)
      this.#prediction.levels(this.#levels, this.#done, next)
      this.#done = next
      yield next / this.#levels.length
    }
  }
}

/** Says of so many places in a line which are among `chosen` evenly spread ones; the first and the last are. */
function evenly(chosen: number, places: number): boolean[] {
  const isChosen = new Array<boolean>(places).fill(false)
  for (let i = 0; i < chosen; i++) isChosen[Math.round((i * (places - 1)) / (chosen - 1))] = true
  return isChosen
}

/** All cells of a grid, row after row: first those where a selected column meets a selected row, then the others. */
function selectedFirst(columns: readonly boolean[], rows: readonly boolean[]): Uint32Array {
  const cells = new Uint32Array(columns.length * rows.length)
  let selected = 0
  let other = columns.filter(Boolean).length * rows.filter(Boolean).length
  let cell = 0
  for (const row of rows) for (const column of columns) cells[row && column ? selected++ : other++] = cell++
  return cells
}
