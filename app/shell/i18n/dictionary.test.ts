/*
 * Checks the merged dictionary as a whole, then the lookup by `tr`, then the source tree for keys
 * without a text. Most checks walk the English keys, so the first test, which ties both key lists
 * together, is what lets the others speak for both languages.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { I18N } from './dictionary'
import { tr } from './tr'

const { id, en } = I18N
const keys = Object.keys(en)

// The lookup test puts a fake `document` in place; left there, it would set the language for
// whatever runs next.
afterEach(() => vi.unstubAllGlobals())

test('both languages hold the same keys in the same order, but for two texts that English borrows', () => {
  // Both must exist in Indonesian and be absent in English: giving one an English text means
  // taking it off this list.
  const borrowed = ['subcomp_spacing_need_value', 'subcomp_spacing_all_grouped']
  expect(Object.keys(id).filter(key => !borrowed.includes(key))).toEqual(keys)
  expect(borrowed.filter(key => id[key])).toEqual(borrowed)
})

test('a translation keeps the placeholders, the markup and the outer blanks', () => {
  // Sorting lets a translation reorder its placeholders, yet each must occur equally often: "{ms}
  // … {top} … {ms}" gives {ms}, {ms}, {top} in both.
  const frame = (text: string) => [
    /^\s*/.exec(text)?.[0],
    text.match(/\{\w+\}|<\/?\w+>|&\w+;/g)?.sort(),
    /\s*$/.exec(text)?.[0],
  ]
  for (const key of keys) expect(frame(en[key]), key).toEqual(frame(id[key]))
})

test('pieces that callers join to other text bring their blanks along', () => {
  const leading = `capture_done des_panel_position_warning des_panel_position_warning_long frozen_suffix
    input_n_mics_inactive no_data_yet port_length_actual port_length_recommendation subcomp_anchor_top_note
    subcomp_polarity_inverted quorsel_model_now_in_dropdown rev_apply_array_run_sim_hint`
  const trailing = `capture_all_prefix mic_channel_label mw_preset_unknown project_loaded_toast
    save_fallback_download subcomp_need1_top subcomp_need2_subtosub subcomp_result_front subcomp_result_rear
    subcomp_result_stage subcomp_sub_count_label trace_import_failed`
  // Looking at Indonesian is enough, as the test above holds the outer blanks of both languages
  // equal.
  expect(keys.filter(key => /^\s/.test(id[key])).sort()).toEqual(leading.split(/\s+/).sort())
  expect(keys.filter(key => /\s$/.test(id[key])).sort()).toEqual(trailing.split(/\s+/).sort())
})

test('only names and technical terms read the same in both languages', () => {
  const same = keys.filter(key => id[key] === en[key])
  // The joined string follows dictionary order, so moving one of these entries fails here as well.
  expect(same.filter(key => !/^(nav|view_title|file)_/.test(key)).join(' ')).toBe(
    'menu_trigger status_ready lang_toggle_title array_mode_design array_model_label array_add_speaker ' +
      'array_add_array array_weight_c array_weight_z subcomp_goal_arcdelay_label ' +
      'subcomp_goal_cardioidarc_label subcomp_goal_maxout_label subcomp_goal_endfire_label ' +
      'subcomp_sub_top_summary subcomp_anchor_top_label meas_import_traces meas_export_traces',
  )
})

test('a text is looked up in the language of the page, then in Indonesian, then shows as its key', () => {
  expect(tr('btn_save')).toBe('Simpan')
  vi.stubGlobal('document', { documentElement: { lang: 'en' } })
  expect(tr('btn_save')).toBe('Save')
  expect(tr('subcomp_spacing_need_value')).toBe('Isi jarak (m) dulu.')
  expect(tr('no_such_key')).toBe('no_such_key')
  // Only the exact value "en" selects English; a regional tag falls to Indonesian.
  document.documentElement.lang = 'en-GB'
  expect(tr('btn_save')).toBe('Simpan')
})

test('every key that the window names has a text', () => {
  const app = join(import.meta.dirname, '../..')
  // Test files are left out, or the deliberately missing key above would be reported.
  const unknown = readdirSync(app, { recursive: true, encoding: 'utf8' })
    .filter(file => /(?<!\.test)\.(ts|html)$/.test(file))
    .flatMap(file => {
      // Finds literal keys only; one built from a template, such as `view_title_${name}`, goes
      // unchecked.
      const named = readFileSync(join(app, file), 'utf8').matchAll(
        /\btr\('(\w+)'\)|data-i18n(?:-title)?="(\w+)"/g,
      )
      return [...named].map(([, inCode, inMarkup]) => ({ file, key: inCode ?? inMarkup }))
    })
    .filter(({ key }) => !id[key])
  expect(unknown).toEqual([])
})
