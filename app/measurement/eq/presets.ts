// Named chains in the browser's storage, for any trace and any output.
import { isRecord } from '../../../core/is-record'
import type { EqFilter } from '../../../core/signal/filter-response'
import { g } from '../../shell/page-helpers'
import { keep } from '../../shell/storage/keep'
import { readStoredRecord } from '../../shell/storage/local-storage'
import { type Choice, fillSelect } from '../form'
import { changeChain } from './chain'
import { FILTER_TYPES } from './settings'
import { currentEqTrace, eqFiltersFor } from './target'

/**
 * Keeps all presets as one JSON record under a single key and fills the preset select from it.
 * Each operation reads the record afresh; saving and deleting write it back whole and then redraw
 * the select. Loading checks the stored chain before it replaces the target's filters.
 */
const EQ_PRESET_KEY = 'quorsel_eq_presets'

/** A map, in which "__proto__" and "constructor" are names like any other. */
const eqLoadPresetStore = () => new Map(Object.entries(readStoredRecord(EQ_PRESET_KEY)))

const eqSavePresetStore = (presets: Map<string, unknown>) =>
  keep(EQ_PRESET_KEY, JSON.stringify(Object.fromEntries(presets)))

/**
 * bypass is not checked, because copyOf makes a boolean of whatever is there.
 */
const isFilter = (value: unknown): value is EqFilter =>
  isRecord(value) &&
  typeof value.type === 'string' &&
  Object.hasOwn(FILTER_TYPES, value.type) &&
  [value.freq, value.gainDb, value.q].every(Number.isFinite)

/**
 * New objects with these five fields only, so extra stored properties are dropped.
 */
const copyOf = ({ type, freq, gainDb, q, bypass }: EqFilter): EqFilter => ({
  type,
  freq,
  gainDb,
  q,
  bypass: Boolean(bypass),
})

export function renderEqPresetSelect(chosen = ''): void {
  const names = [...eqLoadPresetStore().keys()].map((name): Choice => [name, name])
  fillSelect('meas-eq-presetSel', [['', '— Preset —'], ...names], chosen)
}

export function measEqSavePreset(): void {
  const trace = currentEqTrace()
  const name = trace && prompt('Nama preset EQ:')
  if (!trace || !name) return
  // An existing preset of the same name is replaced.
  eqSavePresetStore(eqLoadPresetStore().set(name, eqFiltersFor(trace.id).map(copyOf)))
  renderEqPresetSelect(name)
}

export function measEqLoadPreset(name: string): void {
  const preset = eqLoadPresetStore().get(name)
  // One bad filter rejects the whole preset; an empty list passes and clears the chain.
  if (name && Array.isArray(preset) && preset.every(isFilter)) changeChain(() => preset.map(copyOf))
}

export function measEqDeletePreset(): void {
  const presets = eqLoadPresetStore()
  const name = g('meas-eq-presetSel')
  if (name && presets.delete(name)) eqSavePresetStore(presets)
  renderEqPresetSelect()
}
