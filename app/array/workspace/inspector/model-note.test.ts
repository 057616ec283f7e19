/*
 * Checks the note that modelNote writes about a loudspeaker model, for catalogue entries and for
 * altered copies of them. Two cases compare the whole result; the others look for the fragment
 * that matters, mostly together with the warning flag.
 */
import { expect, test } from 'vitest'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { modelNote } from './model-note'

/**
 * modelNote asks only whether a polar is there, so an empty one is enough.
 */
const polar = { freqs: [], angles: [], grid: new Map() }
const preset = (key: string, change: Partial<LoudspeakerModel> = {}) =>
  modelNote(key, { ...MODELS.get(key)!, ...change })

/**
 * Starts with a space because the pieces of the note are joined without a separator.
 */
const APPROXIMATE = ' Respons dan polar hasil prediksi masih pendekatan, bukan simulasi pabrikan.'

test('a generic model, and a datasheet one with its warning and source', () => {
  expect(preset('sub18', { polarH: polar })).toEqual({
    text:
      'Model: model generik (parametrik), polar H: data CSV. SPL acuan 136.0 dB pada 1 m; sebaran hitung omni.' +
      APPROXIMATE,
    source: '',
    isWarning: false,
  })
  // A datasheet profile warns whatever else it says. The figures agree with each other: a peak of
  // 145 dB less a crest factor of 12 dB gives the 133 dB of reference level.
  expect(preset('adamsonE12')).toEqual({
    text:
      'Model: profil spesifikasi pabrikan; GLL belum diekstrak · Sudut nominal 110° × 8°; polar menurut frekuensi ' +
      'belum dimuat. SPL acuan 133.0 dB pada 1 m (acuan kontinu perkiraan: peak 145 dB dengan crest factor 12 dB); ' +
      `SPL puncak datasheet 145.0 dB; sebaran hitung 110° × 8°.${APPROXIMATE}`,
    source: 'Sumber: Adamson E12 product data; GLL E-Series V5.0 belum diekstrak.',
    isWarning: true,
  })
})

test("the project's own cabinet warns until its vertical polar is measured", () => {
  // The wording goes by the key, so the figures of la10 passed under 'quorsel' are described as
  // the project's own cabinet.
  const design = { ...MODELS.get('la10')!, directivityUnverified: true, directivityStatus: 'tanpa horn' }
  const estimated = modelNote('quorsel', design)
  expect(estimated.text).toContain('Model: model Quorsel — data dari project aktif · tanpa horn. SPL')
  expect(estimated.isWarning).toBe(true)
  const measured = modelNote('quorsel', { ...design, polarV: polar })
  // The vertical polar takes the place of the 'tanpa horn' status in the text.
  expect(measured.text).toContain(
    'data dari project aktif · polar vertikal CSV tersedia, polar V: data CSV. SPL',
  )
  expect(measured.isWarning).toBe(false)

  const horn = { coverageH: 80, coverageV: 50, crossoverLow: 1250, fcH_mouth: 1072, fcV_mouth: 1715 }
  const hornDirectivity = { ...horn, coverageCurve: [], source: 'horn-geometry-estimate' as const }
  expect(modelNote('quorsel', { ...design, hornDirectivity }).text).toContain('; sebaran hitung 80° × 50°.')
})

// Without a reason in the third column, the test demands that neither explanation of a quiet model
// appears, and leaves the warning flag unchecked.
test.each([
  ['nexoSTM_S118', {}, 'sekitar 20 dB di bawah level penuhnya'],
  ['nexoSTM_M28_120', {}, 'sekitar 20 dB di bawah level penuhnya'],
  ['quorsel', { high: 150, polarV: polar }, 'dihitung sebagai subwoofer'],
  ['quorsel', { high: 150, splCurve: [[50, 120]] }, undefined],
  ['quorsel', {}, undefined],
  ['sub18', {}, undefined],
  ['laK2_70', {}, undefined],
] as [string, Partial<LoudspeakerModel>, string?][])(
  '%s with %j tells why it is quiet',
  (key, change, reason) => {
    // A key that the catalogue doesn't hold borrows the figures of la10.
    const model = { ...(MODELS.get(key) ?? MODELS.get('la10')!), ...change }
    const { text, isWarning } = modelNote(key, model)
    if (reason) expect([text, isWarning]).toEqual([expect.stringContaining(reason), true])
    else expect(text).not.toMatch(/20 dB di bawah|subwoofer:/)
  },
)
