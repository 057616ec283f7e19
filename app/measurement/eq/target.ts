// Whose processing the EQ tab edits: the chosen trace's own, or that of an output which the Array's prediction shares.
// An output stands in for the chain, gain, delay and polarity; the trace's own wait untouched beneath it.
import { numberOr0 } from '../../../core/numbers'
import type { EqFilter } from '../../../core/signal/filter-response'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { announce } from '../changes'
import { M, traceById } from '../state'
import { type EqTraceSettings, firstSettings } from './settings'

export const currentEqTrace = () => traceById(g('meas-eq-traceSel'))

export const currentEqTraceId = () => currentEqTrace()?.id ?? null

/** An output binds to the chosen trace alone, or to none while there is none. */
function sharedOutputFor(traceId: number | null) {
  if (traceById(traceId) !== currentEqTrace()) return null
  return page.QuorselSystemSync?.getOutput(g('meas-eq-outputSel')) ?? null
}

export function eqFiltersFor(traceId: number): readonly EqFilter[] {
  const output = sharedOutputFor(traceId)
  return (output ? output.processing.eq : M.eqFilters[traceId]) ?? []
}

export function setEqFiltersFor(traceId: number, filters: EqFilter[]): void {
  const output = sharedOutputFor(traceId)
  if (output) page.QuorselSystemSync?.setOutputEq(output.outputId, filters)
  else if (traceById(traceId)) M.eqFilters[traceId] = filters
  announce('eq')
}

/** Made on first use. Without a trace they are nobody's, and not kept. */
function ownSettings(traceId: number | null): EqTraceSettings {
  const trace = traceById(traceId)
  if (!trace) return firstSettings()
  M.eqGlobal[trace.id] ??= firstSettings(trace)
  return M.eqGlobal[trace.id]
}

export function eqGlobalFor(traceId: number | null): Readonly<EqTraceSettings> {
  const output = sharedOutputFor(traceId)
  if (!output) return ownSettings(traceId)
  const { gainDb, delayMs, polarityInverted } = output.processing
  const polarity = polarityInverted ? 'inverted' : 'normal'
  return { ...ownSettings(traceId), gainDb: numberOr0(gainDb), delayMs: numberOr0(delayMs), polarity }
}

export function eqSetGlobal(
  traceId: number | null,
  key: keyof EqTraceSettings,
  value: number | string | boolean,
): void {
  const output = sharedOutputFor(traceId)
  const isAmount = key === 'gainDb' || key === 'delayMs'
  const change = { [key]: isAmount ? numberOr0(Number(value)) : value }
  if (output && (isAmount || key === 'polarity')) {
    page.QuorselSystemSync?.updateOutput(
      output.outputId,
      isAmount ? change : { polarityInverted: value === 'inverted' },
    )
  } else Object.assign(ownSettings(traceId), change)
  announce('eq')
}
