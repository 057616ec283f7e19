import { afterAll, beforeAll, expect, test } from 'vitest'
import { hasSettled, hasStarted, openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

/** A venue with something of every kind, processing and a measured table. Loaded, it has no edits to undo. */
beforeAll(async () => {
  await window.evaluate(`{
    Array3D.addSubGroup(3)
    Array3D.addSubCardioidRow('Sub Array 1', 1.5)
    Array3D.setSpeaker({ name: 'Sub kiri', delayMs: 4 })
    Array3D.importPolar({ speakerName: 'Front fill kiri', axis: 'H', csv: 'angle,1000\\n0,0\\n20,-9' })
    for (const id of ['addZone', 'addWall', 'addArea']) document.getElementById('a3d-' + id).click()
    Array3D.setSpeaker({ name: 'Array kiri', tiltDeg: -5 })
    const file = { 1: { delayMs: 7, gainDb: -2, eq: [{ type: 'peaking', freq: 1000, gainDb: 6, q: 1 }] }, 3: { mute: true } }
    QuorselSystemSync.importArrayDesign(Array3D.getRawProject(), file)
  }`)
  await window.locator('#a3d-respSide').getByText('Simpan Trace').dispatchEvent('click')
  await window.reload()
  await hasStarted(window)
  await hasSettled(window)
  await window.evaluate(IN_PAGE)
})

/** What the table below is written in, and `outcome`, which does an edit and undoes all that there is. */
const IN_PAGE = `{
  globalThis.confirm = () => true
  globalThis.alert = () => {}
  const all = selector => [...document.querySelectorAll(selector)]
  const find = (selector, text) => {
    const says = element => [element.textContent, element.title, element.ariaLabel].some(said => said?.includes(text))
    const found = all(selector).find(says)
    if (!found) throw new Error('No ' + selector + ' says ' + text)
    return found
  }
  globalThis.press = (text, place = '#a3d-insp') => find(place + ' button', text).click()
  const enter = (field, value) => {
    field.focus()
    if (field.type === 'checkbox') field.checked = value
    else field.value = value
    field.dispatchEvent(new Event('input', { bubbles: true }))
    field.dispatchEvent(new Event('change', { bubbles: true }))
  }
  globalThis.set = (text, value, place = '#a3d-insp') => {
    const found = find(place + ' :is(label, input, select)', text)
    enter(found.querySelector('input, select') ?? found, value)
  }
  /** As someone types it who hasn't left the field yet. */
  globalThis.type = (text, value, place = '#a3d-insp') => {
    const field = find(place + ' :is(label, input)', text)
    const input = field.querySelector('input') ?? field
    input.focus()
    input.select()
    document.execCommand('insertText', false, value)
  }
  globalThis.pressEnter = () => {
    const field = document.activeElement
    for (const type of ['keydown', 'keyup']) field.dispatchEvent(new KeyboardEvent(type, { key: 'Enter', bubbles: true }))
    field.dispatchEvent(new Event('change', { bubbles: true }))
  }
  /** As a mouse or a key does: it leaves the field that was typed in. */
  globalThis.tick = text => {
    const box = find('#a3d-insp label', text).querySelector('input')
    box.focus()
    box.click()
  }
  globalThis.dragToZone = speaker => {
    const item = find('#a3d-spkList .a3d-item', speaker)
    const zones = all('#a3d-spkList [data-zone]')
    const drop = (type, on) => on.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true }))
    drop('dragstart', item)
    const block = zones.find(zone => !zone.contains(item))
    drop('dragover', block)
    drop('drop', block)
  }
  globalThis.editElsewhere = () => {
    const project = stored()
    const key = 'quorsel.array3d.project'
    localStorage[key] = JSON.stringify({ ...project, projectName: 'Aula ' + performance.now() })
    dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }))
  }
  globalThis.design = id => document.getElementById('a3d-' + id).click()

  /** Another design, in which a known model and the processing differ. */
  globalThis.openDesign = async () => {
    const speaker = { id: 1, name: 'Lain', model: 'la10', x: 0, y: 9, z: 0, n: 4 }
    const { room, aud, mic } = Array3D.getRawProject()
    const design = {
      format: 'quorsel-array-design',
      schemaVersion: 1,
      project: { room, aud, mic, spk: [speaker, { ...speaker, id: 2, model: 'baru' }] },
      modelDefinitions: { la10: { spl: 100 }, baru: { name: 'Baru' } },
      virtualDspBySpeakerId: { 1: { delayMs: 50 } },
    }
    const picker = document.getElementById('a3d-qsdFile')
    const picked = new DataTransfer()
    picked.items.add(new File([JSON.stringify(design)], 'Lain.qsd'))
    picker.files = picked.files
    picker.dispatchEvent(new Event('change'))
    while (Array3D.getState().speakers[0].name !== 'Lain') await new Promise(requestAnimationFrame)
  }

  const stored = () => {
    dispatchEvent(new Event('pagehide'))
    return JSON.parse(localStorage['quorsel.array3d.project'])
  }
  const state = () => ({
    project: Array3D.getRawProject(),
    stored: stored(),
    processing: { ...QuorselSystemSync.getState(), revision: 0 },
    storedProcessing: { ...JSON.parse(localStorage.quorsel_system_sync_v1), revision: 0 },
    sound: [[-3, 1.2, 6], [0, 5, 35]].map(place => Array3D.predictAt(...place, 'bb')),
    models: all('#a3d-addModel option').map(({ value }) => value),
    reports: all('#a3d-subResult, #a3d-respSide [role=status]').map(({ textContent }) => textContent),
  })
  /** What one undo after the other brings back, beside what was there. */
  globalThis.twoEdits = (object, first, second) => {
    find('#a3d-venueNav .a3d-item', object).click()
    const states = [Array3D.getRawProject()]
    for (const edit of [first, second]) {
      edit()
      states.push(Array3D.getRawProject())
    }
    const undone = [states[2]]
    while (Array3D.undo()) undone.unshift(Array3D.getRawProject())
    return { states, undone }
  }
  globalThis.outcome = async (object, edit) => {
    find('#a3d-venueNav .a3d-item', object).click()
    const before = state()
    await edit()
    const isChanged = JSON.stringify(state()) !== JSON.stringify(before)
    let steps = 0
    while (Array3D.undo()) steps++
    return { before, isChanged, steps, after: state() }
  }
}`

interface Outcome {
  before: object
  isChanged: boolean
  steps: number
  after: object
}

const EDITS: [object: string, ...edits: string[]][] = [
  ['Ruangan', "set('Tinggi (m)', 9)", 'Array3D.setRoom({ l: 50 })'],
  ['Area penonton (lantai)', "set('Kemiringan lantai (°)', 5)", 'Array3D.setAudience({ z1: 30 })'],
  [
    'Balkon 1',
    "set('Nama area', 'Galeri')",
    "set('Lebar (m)', 9)",
    "set('Tebal balkon visual (m)', 1)",
    "press('Hapus area')",
    "design('addArea')",
  ],
  [
    'Dinding 1',
    "set('Nama objek', 'Pilar')",
    "set('Putar sumbu-Y', 30)",
    "press('Duplikat cermin')",
    "press('Hapus objek')",
    "design('addWall')",
  ],
  [
    'Tengah',
    "set('Nama mikrofon', 'FOH')",
    "set('Z jarak', 9)",
    "press('Hapus mikrofon')",
    "design('addMic')",
    "Array3D.setMic({ name: 'Depan', y: 4 })",
    "Array3D.deleteMic('Depan')",
    "press('Simpan Trace', '#a3d-respSide')",
    "press('Tampil/sembunyi', '#a3d-respSide')",
    "press('Hapus', '#a3d-respSide')",
    "set('Offset', 3, '#a3d-respSide')",
    "set('Sinyal uji', 'sine', '#a3d-respSide')",
    "set('Target SPL', 90, '#a3d-respSide')",
    "press('Selaraskan delay', '#a3d-respSide')",
  ],
  [
    'Zona 1',
    "set('Nama zona', 'Utama')",
    "press('#be4bdb')",
    "press('Mute zona', '#a3d-spkList')",
    "press('Hapus zona')",
    "design('addZone')",
    "design('addSpk')",
  ],
  [
    'Array kiri',
    "set('Nama speaker', 'PA')",
    "set('Zona', document.querySelector('#a3d-insp option:nth-child(2)').value)",
    "set('Model speaker', 'pt12')",
    "set('Model speaker', 'quorsel')",
    "set('X kiri-kanan', -6)",
    "set('Jumlah kabinet', 5)",
    "press('Splay otomatis')",
    "set('Gain trim kabinet', -6)",
    "set('Mute', true, '#a3d-insp .a3d-trims')",
    "set('Gain (dB)', -3)",
    "set('Balik polaritas', true)",
    "set('Rear-leak', 5)",
    "press('Duplikat cermin')",
    "press('Hapus speaker')",
    "design('addArrayBtn')",
    "design('autoSplayAllBtn')",
    'Array3D.straightenAzimuth()',
    "Array3D.setElement({ name: 'Array kiri', elementIndex: 2, gainDb: -9 })",
    "Array3D.importPolar({ speakerName: 'Array kiri', axis: 'V', data: [{ angleDeg: 0, splDb: -8 }] })",
    "Array3D.importPolar({ speakerName: 'Front fill kiri', axis: 'H', data: [{ angleDeg: 0, splDb: 0 }] })",
  ],
  [
    'Sub Array 1',
    "set('Z jarak', 3)",
    "set('Pola susunan sub', 'stack')",
    "set('Box per baris', 5)",
    "set('Satuan jarak grid sub', 'ms')",
    "set('Jarak antar box', 2)",
    "set('Hitung pantulan', false)",
    "press('+ Tambah baris')",
    "press('Duplikat sebagai grup baru')",
    "press('Per-kabinet'); set('Delay (ms)', 5)",
    "set('Matikan seluruh grup', true)",
    "set('Goal', 'endfire')",
    "press('Jalankan')",
    "set('Delay grup (ms)', 8); press('Atur delay')",
    "press('Hapus grup')",
    'Array3D.subComposerApplySpacing({ spacingM: 3 })',
    'toggleSubComposerPanel(); runSubComposerAuto(); toggleSubComposerPanel()',
  ],
  ['Array kanan', "design('newProj')", 'await openDesign()', 'await autoFixNotch()'],
]

test.each(EDITS)('%s: each edit is one step, and its undo leaves nothing of it', async (object, ...edits) => {
  for (const edit of edits) {
    const { before, after, steps, isChanged } = await window.evaluate<Outcome>(
      `outcome(${JSON.stringify(object)}, async () => { ${edit} })`,
    )
    expect({ edit, steps, isChanged }).toEqual({ edit, steps: 1, isChanged: true })
    expect(after, edit).toEqual(before)
  }
})

/** What somebody does at once after something else. An odd `n` is for another field, and each for another value. */
const HANDS = {
  'types a number': "type(n % 2 ? 'Gain (dB)' : 'Delay (ms)', n)",
  'types a number and presses Enter': "type('Target SPL', 80 + n, '#a3d-respSide'); pressEnter()",
  'types a number and leaves the field': "type('Azimut', -n); document.activeElement.blur()",
  'types a name': "type(n % 2 ? 'Nama speaker' : 'Rear-leak', n)",
  'moves a slider': "set('Splay ' + (n % 2 ? '1↔2' : '2↔3'), n)",
  'ticks a box': "tick('Balik polaritas')",
  'chooses from a list': "n % 2 ? set('Sinyal uji', 'sine', '#a3d-respSide') : set('Model speaker', 'pt12')",
  'presses a button': "press('Simpan Trace', '#a3d-respSide')",
  'drags an item': "dragToZone('Front fill kiri')",
  'asks the assistant': "applyAiToolCall('set_array_speaker', { name: 'Array kanan', gainDb: -n })",
  'edits in another window': 'editElsewhere()',
}

test.each(Object.entries(HANDS))(
  'who %s and does something else undoes one after the other',
  async (_, first) => {
    for (const second of [...Object.values(HANDS), "press('Hapus speaker')"]) {
      const { states, undone } = await window.evaluate<Record<string, object[]>>(
        `twoEdits('Array kiri', () => { const n = 3; ${first} }, () => { const n = 4; ${second} })`,
      )
      expect(undone, second).toEqual(states)
      expect(states[1], second).not.toEqual(states[0])
      expect(states[2], second).not.toEqual(states[1])
    }
  },
)
