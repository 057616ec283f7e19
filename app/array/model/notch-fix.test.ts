/*
 * Runs the notch search on a small venue and measures its result again with `predict`, apart from
 * the search's own meter. The wrapper `fixNotch` steps through the generator and compares the
 * project at each pause. The search writes into the project that it is given, so the tests take
 * copies first.
 */
import { expect, test } from 'vitest'
import { defaultProject } from './default-project'
import { presetCatalogue } from './loudspeakers/loudspeaker-catalogue'
import { fixNotch as search } from './notch-fix'
import { activeElements } from './prediction/elements'
import { predict } from './prediction/prediction'
import { RF } from './prediction/response-curve'

const models = presetCatalogue()

/** The whole search, which must leave the project alone while it pauses. */
function fixNotch(...[scene, mic]: Parameters<typeof search>) {
  const before = JSON.stringify(scene.project)
  const steps = search(scene, mic)
  for (let step = steps.next(); ; step = steps.next()) {
    // The last step is the one that may write the splays, so it returns before the comparison.
    if (step.done) return step.value
    expect(JSON.stringify(scene.project)).toBe(before)
  }
}

function smallVenue() {
  const project = defaultProject('test', models)
  const [left, right] = project.spk
  // Three cabinets have two joints. The name must come back in the text unescaped.
  Object.assign(left, { name: 'A & <B>', n: 3, splays: [1, 4] })
  Object.assign(right, { mute: true })
  return { project, models }
}

test.each([
  ['with all that sounds', null],
  ['of a solo array', { ganged: new Set([2]), sel: { kind: 'spk', id: 1 } }],
])('the worst notch in the plot rises as reported, %s, and only splays change', (_, selection) => {
  // The neutral fields come first, so those of the table's row win.
  const solo = selection && {
    ...{ selCabinet: null, multiSelGroupId: null, multiSelCabinets: new Set<number>() },
    ...selection,
  }
  const scene = { ...smallVenue(), solo }
  const [array] = scene.project.spk
  // Solo ignores a speaker's own mute, so the array is still found and improved.
  if (solo) array.mute = true
  const mic = scene.project.mic[0]
  const before = structuredClone(scene.project)
  const worstNotch = () => {
    const elements = activeElements(scene)
    const { x, y, z } = mic
    return Math.min(...RF.map(f => predict([x, y, z], [0.985 * f, f, 1.015 * f], true, elements)))
  }
  const notchBefore = worstNotch()
  const { ok, text } = fixNotch(scene, mic)
  const notchAfter = worstNotch()
  expect(ok).toBe(true)
  expect(notchAfter).toBeGreaterThan(notchBefore + 0.05)
  // Taken from the unrounded levels: −12.34 → −10.26 reads −12.3 → −10.3, yet the gain is +2.1.
  const gain = (notchAfter - notchBefore).toFixed(1)
  expect(text).toBe(
    `Notch terdalam: ${notchBefore.toFixed(1)} dB → ${notchAfter.toFixed(1)} dB (+${gain} dB). Splay diubah di: A & <B>.`,
  )
  expect(array.splays?.every(splay => splay >= 0 && splay <= 10 && Number(splay.toFixed(2)) === splay)).toBe(
    true,
  )
  // With the old splays put back, any other change in the project would show.
  array.splays = before.spk[0].splays
  expect(scene.project).toEqual(before)
})

test('splays that can’t be bettered stay, and nothing is to commit', () => {
  const scene = smallVenue()
  const mic = scene.project.mic[0]
  // Stops at the first run without a gain. That run writes nothing, so the next one starts from
  // the same splays and ends the same way.
  for (let run = 0; run < 9 && fixNotch(scene, mic).ok; run++);
  const splays = [...scene.project.spk[0].splays!]
  const { ok, text } = fixNotch(scene, mic)
  expect(ok).toBe(false)
  expect(text).toContain('Tidak ditemukan kombinasi splay')
  expect(scene.project.spk[0].splays).toEqual(splays)
})

// The first two rows silence the array; the other two leave it sounding but without joints to
// turn.
test.each([
  ['a muted zone', { zoneId: 77 }, false],
  ['a muted profile', {}, true],
  ['no joints', { splays: [] }, false],
  ['a point model', { model: 'pt12' }, false],
])('with %s there is no array to fix', (_, settings, mute) => {
  const scene = { ...smallVenue(), dspProfile: () => ({ mute }) }
  scene.project.zones = [{ id: 77, name: 'Zona 1', color: '#000000', mute: true }]
  Object.assign(scene.project.spk[0], settings)
  expect(() => fixNotch(scene, scene.project.mic[0])).toThrow('Tidak ada array speaker aktif')
  // The microphone is checked before the arrays, so this text wins although both are lacking.
  expect(() => fixNotch(scene, undefined)).toThrow('Pilih mikrofon dulu')
})
