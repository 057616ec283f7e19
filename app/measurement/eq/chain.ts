// What is done to and with the target's chain. Without a chosen trace, nothing.
import type { EqFilter } from '../../../core/signal/filter-response'
import { dl } from '../../shell/page-helpers'
import { engineRate } from '../audio/engine'
import { addTraces } from '../traces/trace-store'
import { chainCsv, equalisedCopy } from './chain-response'
import { newFilter } from './settings'
import { currentEqTrace, eqFiltersFor, eqGlobalFor, setEqFiltersFor } from './target'

/**
 * `change` gets the present chain and must return a new list, which replaces the old one under the
 * trace's id.
 */
export function changeChain(change: (filters: readonly EqFilter[]) => EqFilter[]): void {
  const trace = currentEqTrace()
  if (trace) setEqFiltersFor(trace.id, change(eqFiltersFor(trace.id)))
}

export const measEqAddFilter = () => changeChain(filters => [...filters, newFilter()])

export const measEqResetAll = () => changeChain(() => [])

/**
 * Takes the trace by id, so it need not be the chosen one. An index outside the chain changes no
 * filter, though the list is still stored.
 */
export function changeFilter(traceId: number, index: number, change: Partial<EqFilter>): void {
  setEqFiltersFor(
    traceId,
    eqFiltersFor(traceId).map((filter, i) => (i === index ? { ...filter, ...change } : filter)),
  )
}

/**
 * The types do not tie `value` to `key`, so the caller must pass the kind of value that field
 * holds.
 */
export const updateEqFilter = (
  traceId: number,
  index: number,
  key: keyof EqFilter,
  value: number | string | boolean,
) => changeFilter(traceId, index, { [key]: value })

/**
 * Later filters move down by one, so an index taken before the removal then means the next filter.
 */
export const removeEqFilter = (traceId: number, index: number) =>
  setEqFiltersFor(
    traceId,
    eqFiltersFor(traceId).filter((_, i) => i !== index),
  )

export function measEqSaveAsTrace(): void {
  const trace = currentEqTrace()
  // The engine's rate shapes the filters' curves, so the same chain saved at another rate can
  // differ near the top of the band.
  if (trace) addTraces(equalisedCopy(trace, eqFiltersFor(trace.id), eqGlobalFor(trace.id), engineRate()))
}

/** The filters alone: neither the overall gain nor the overall bypass counts. */
export function measEqExportCsv(): void {
  const trace = currentEqTrace()
  if (!trace) return
  const csv = new Blob([chainCsv(eqFiltersFor(trace.id), engineRate())], { type: 'text/csv' })
  // A run of white space becomes one underscore: "Main  left" is saved as "Main_left_eq.csv".
  dl(csv, `${trace.label.replace(/\s+/g, '_')}_eq.csv`)
}
