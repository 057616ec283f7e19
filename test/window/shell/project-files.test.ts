/*
 * Drives saving, opening, exporting and replacing a project in one browser window, with pickers
 * that answer from the browser's private storage instead of a user. A test sets `picker` to choose
 * the next answer and `agrees` to choose the reply to dialogs, then reads the toast, `questions`,
 * `asked` or the stored text to see what happened. The tests run in order and build on one
 * another: box.json, its Fs of 77 and the open handle pass from one to the next, so a test can't
 * be moved or run alone without a look at what it inherits.
 */
import { buffer } from 'node:stream/consumers'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { held } from '../../scripted-provider'
import { hasStarted, openWindow } from '../open-window'

/**
 * Pickers that need no user: they answer with a file of the browser's own storage, box.json unless `globalThis.picker`
 * names another one, or says what goes wrong.
 */
function installPickers() {
  // Reads `picker` at each call, so a test can change the answer without installing anything
  // again. The count goes up before the cancel is thrown, which is why a cancelled picker counts
  // as asked.
  const pick = async () => {
    const { picker } = globalThis as { picker?: string }
    Object.assign(globalThis, { asked: (globalThis as { asked?: number }).asked! + 1 })
    if (picker === 'cancel') throw new DOMException('The user aborted a request.', 'AbortError')
    const folder = await navigator.storage.getDirectory()
    // Only a name that ends in .json picks a file; 'locked' and 'full' are states of box.json.
    const name = picker?.endsWith('.json') ? picker : 'box.json'
    const file = await folder.getFileHandle(name, { create: true })
    const refuse = () => Promise.reject(new Error(`disk ${picker}`))
    if (picker === 'locked') file.createWritable = refuse
    if (picker === 'full') {
      // The browser writes beside the file, and may learn only at the end that there is no room for it.
      const content = await file.createWritable()
      // Writing works and only close fails: it aborts the stream, which throws the written text
      // away and leaves the file as it was, and then rejects with `disk full`.
      file.createWritable = async () => Object.assign(content, { close: () => content.abort().then(refuse) })
    }
    return file
  }
  const showOpenFilePicker = async () => [await pick()]
  Object.assign(globalThis, { asked: 0, showSaveFilePicker: pick, showOpenFilePicker })
}

const { window, close } = await openWindow({ before: installPickers })
// It leaves the browser more time than the Array's 3-D scene does.
await window.evaluate("switchView('designer')")
afterAll(close)

/** What was asked since it was last emptied, and the answer to it. */
const questions: string[] = []
let agrees = true
// Once a listener is registered Playwright leaves the answer to it, and the page stands still
// until the dialog is accepted or dismissed. `agrees` is read when the dialog comes up, so it has
// to be set before the step that asks.
window.on('dialog', async dialog => {
  questions.push(dialog.type())
  await (agrees ? dialog.accept() : dialog.dismiss())
})

const notice = () => window.locator('#toast').textContent()

interface Saved {
  fields: Record<string, string>
  [member: string]: unknown
}

/** Everything that a save would write now, with the project's id in place of `meta`. */
const project = () =>
  window.evaluate<Saved>('({ ...JSON.parse(JSON.stringify(serializeProjectState())), meta: __projectId })')

const savedFile = () =>
  window.evaluate<string>(`navigator.storage.getDirectory()
    .then(folder => folder.getFileHandle('box.json'))
    .then(handle => handle.getFile())
    .then(file => file.text())`)

/** Chooses the last or the first entry of every list of the project's fields, and moves their numbers by one. */
const changeEveryField = (step: 1 | -1) =>
  window.evaluate(`
    for (const id of [...PROJECT_DRIVER_FIELDS, ...PROJECT_BOX_FIELDS, ...PROJECT_DIM_FIELDS]) {
      const control = document.getElementById(id)
      if (control.options) control.selectedIndex = ${step} > 0 ? control.options.length - 1 : 0
      else control.value = Number(control.value) + ${step}
    }`)

/** The browser's question keeps the reload from ending. */
const tryToLeave = () => window.evaluate('void setTimeout(() => location.reload())').catch(() => {})

/**
 * The entry is found by its translation key, so the language shown doesn't matter. This waits for
 * the clicks alone; callers poll for what the command does.
 */
const press = async (entry: string) => {
  await window.locator('#fileMenuDropdown > summary').click()
  await window.locator(`[data-i18n="${entry}"]`).click()
}

test('a cancelled picker is silent; a file that refuses the text becomes a download, and that is the last word', async () => {
  // Each of the three commands asks once, hence the count of 3, and a chain that ran to its end
  // shows that none of them rejected.
  await window.evaluate("picker = 'cancel'; saveProject().then(saveProjectAs).then(triggerLoadProject)")
  expect(await window.evaluate('[asked, projectFileHandle]')).toEqual([3, null])
  expect(await notice()).toBe('')

  await window.evaluate("document.getElementById('driverPreset').value = 'jbl_2206h'")
  for (const [disk, command, said] of [
    ['locked', 'saveProject', /^⚠ Tidak bisa tulis .*: disk locked$/],
    ['full', 'saveProject', /^⚠ Tidak bisa tulis .*: disk full$/],
    ['full', 'saveProjectAs', /^⚠ Gagal Save As, .*: disk full$/],
  ] as const) {
    const saving = window.evaluate(`picker = '${disk}'; ${command}()`)
    const [download] = await Promise.all([window.waitForEvent('download'), saving])
    expect(download.suggestedFilename()).toBe('quorsel_project_jbl_2206h.json')
    expect(await notice()).toMatch(said)
    // A file that refused the text isn't kept as the project's file; otherwise the next round's
    // Save would go to the old handle and ask no picker for the new state.
    expect(await window.evaluate('projectFileHandle')).toBeNull()
  }
  // Back to a picker that works and a count of zero: the next test expects 3 at its end, one each
  // for the first Save, Save As and opening.
  await window.evaluate("picker = undefined; asked = 0; document.getElementById('driverPreset').value = ''")
})

test('what was saved comes back, and Save goes on writing to the file that was last named or opened', async () => {
  const atStart = await project()
  // Every field has to differ from its start value, or a field that is lost in the file would come
  // back right by its default. Fs, for one, goes from 40 to 41.
  await changeEveryField(1)
  await window.evaluate(`
    networkSegments = [{ type: 'duct', length: 700, areaStart: 80, areaEnd: 90, turnAngle: 45, fill: 'light' }]
    networkFrontSegments = [{ type: 'chamber', volume: 3, widthMm: 120 }]
    syncNetworkDucts()`)
  const before = await project()
  expect(Object.keys(before.fields)).toHaveLength(36)
  for (const [id, value] of Object.entries(before.fields)) expect(value, id).not.toBe(atStart.fields[id])

  await press('file_save')
  await expect.poll(notice).toBe('✓ Project disimpan: box.json')
  await window.evaluate("switchView('array'); saveProject().then(() => switchView('designer'))")
  expect(await notice()).toMatch(/^✓ Project disimpan: box.json — Venue tidak ada di file ini.*desain array/)
  const text = await savedFile()
  expect(Object.keys(JSON.parse(text))).toEqual([
    'meta',
    'fields',
    'networkSegments',
    'networkFrontSegments',
    'designerElements',
    'multiWay',
    'chambers',
    'measurements',
    'chatHistory',
  ])
  expect(text).toContain('\n  "fields": {\n    "Fs": "41",')

  await window.evaluate("picker = 'copy.json'")
  await press('file_saveas')
  await expect.poll(notice).toBe('✓ Project disimpan sebagai: copy.json')
  await changeEveryField(-1)
  // With the fields stepped back and both networks emptied, the content now differs from box.json.
  // The unchanged text there proves that Save followed Save As to copy.json.
  await window.evaluate('networkSegments = []; networkFrontSegments = undefined; saveProject()')
  expect([await notice(), await savedFile()]).toEqual(['✓ Project disimpan: copy.json', text])

  // Also while the opened design is still being simulated.
  const { pause, release } = held()
  // Every simulation waits here until `release`, which holds the opening half done: the fields are
  // filled, the result isn't there.
  await window.route('**/api/simulate', route => pause.then(() => route.continue()))
  await window.evaluate('picker = undefined')
  await press('file_load')
  await expect.poll(() => window.locator('#Fs').inputValue()).toBe(before.fields.Fs)
  // The handle has already moved from copy.json to box.json by now. If it moved only after the
  // simulation, this save would put the opened design into copy.json.
  await window.evaluate('saveProject()')
  expect(await notice()).toBe('✓ Project disimpan: box.json')
  release()
  await window.unrouteAll({ behavior: 'wait' })
  await expect.poll(notice).toBe('✓ Project dimuat: box.json')
  expect(await project()).toEqual(before)
  expect(await window.locator('#volLabel').textContent()).toBe(before.fields.boxVolume)

  await window.evaluate("document.getElementById('Fs').value = '77'; saveProject()")
  await expect.poll(async () => JSON.parse(await savedFile()).fields.Fs).toBe('77')
  expect(await window.evaluate('asked')).toBe(3)
})

test('Save asks before it replaces what another window has saved, and writes a file anew that is gone', async () => {
  const inFolder = (work: string) => window.evaluate(`navigator.storage.getDirectory().then(${work})`)
  // Writes past the workstation, as another window would, then saves. It gives the questions asked
  // and whether the foreign text is still there: ['confirm', true] after a refusal, ['confirm',
  // false] after consent.
  const saveOverAnother = async () => {
    await inFolder(`async folder => {
      const content = await (await folder.getFileHandle('box.json')).createWritable()
      await content.write('newer')
      await content.close()
    }`)
    questions.length = 0
    await window.evaluate('saveProject()')
    return [...questions, (await savedFile()) === 'newer']
  }
  agrees = false
  expect(await saveOverAnother()).toEqual(['confirm', true])
  agrees = true
  expect(await saveOverAnother()).toEqual(['confirm', false])

  questions.length = 0
  // A save that follows an accepted one must not ask, since the file's content is now the
  // workstation's own. Nor must a save to a missing file: there is nothing to replace, so it is
  // written again without a question.
  await window.evaluate('saveProject()')
  await inFolder("folder => folder.removeEntry('box.json')")
  await window.evaluate('saveProject()')
  expect(JSON.parse(await savedFile()).fields.Fs).toBe('77')
  expect([questions, await notice()]).toEqual([[], '✓ Project disimpan: box.json'])
})

test('an unsaved cabinet is asked about before it goes, and one that was kept is not', async () => {
  const boxWidth = window.locator('#boxW')
  const saved = await boxWidth.inputValue()
  await boxWidth.fill('512')
  agrees = false
  questions.length = 0
  await tryToLeave()
  await expect.poll(notice).toContain('Perubahan kabinet belum disimpan')
  expect(questions).toEqual(['beforeunload'])

  await press('file_load')
  await expect.poll(() => questions).toEqual(['beforeunload', 'confirm'])
  // As from the file input, where there is no picker.
  await window.evaluate(`loadProjectFile({ files: [new File(['{"fields": {"boxW": "300"}}'], 'x')] })`)
  expect(questions).toEqual(['beforeunload', 'confirm', 'confirm'])
  expect(await boxWidth.inputValue()).toBe('512')

  questions.length = 0
  await boxWidth.fill(saved)
  // A look at the other mode leaves two groups, and what was tried there and taken back leaves more in their records.
  const switchMode = () => window.evaluate("document.getElementById('mwEnabled').click()")
  await switchMode()
  for (const [field, values] of Object.entries({
    quantity: [2, 1],
    portDiamCm: [8, 7],
    lateralOffset: [9, 0],
  }))
    for (const value of values) await window.evaluate(`updateDriverGroupField(0, '${field}', ${value}, true)`)
  await window.evaluate("updateDriverGroupField(0, 'lateralOffset', null, true)")
  await switchMode()
  // Two groups are left although the mode is off again, so the comparison with the saved file
  // really has this leftover to overlook.
  expect(await window.evaluate('driverGroups.length')).toBe(2)
  await press('file_load')
  await expect.poll(notice).toBe('✓ Project dimuat: box.json')
  expect(questions).toEqual([])
  agrees = true
})

test("the basket's size is saved while it is set, and a file without one empties its field", async () => {
  const basket = window.locator('#basketIn')
  for (const size of ['15', '']) {
    await basket.fill(size)
    const { fields } = await project()
    // An empty field is left out of the file, not stored as an empty text. The 8 set next means
    // that loading has to act in both rounds: 8 becomes 15 in the first and empty in the second.
    expect(fields.basketIn).toBe(size || undefined)
    await basket.fill('8')
    await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify({ fields }))}]))`)
    expect(await basket.inputValue()).toBe(size)
  }
})

test('a refused file leaves the open design, its file and the undo list as they are', async () => {
  // This one entry must survive every refusal here; the loads that succeed in the next test empty
  // the list.
  await window.evaluate('globalThis.__aiUndoStack = [1]')
  const before = await project()
  const whole = JSON.stringify({ fields: { Fs: '1', Qts: '2' }, networkSegments: [], chatHistory: [] })
  // Each row has a file's text and a part of the message it must give. The first is cut off inside
  // the name `chatHistory`. In the third, `replace` touches only the first `[]`, which belongs to
  // `networkSegments`. The last two also carry a valid Fs of 50, so a loader that filled fields
  // before checking them all would be found out below.
  const refused = [
    [whole.slice(0, 60), 'JSON'],
    ['{"driver": {"Fs": 40}}', 'File bukan project Quorsel Studio yang valid (field "fields" tidak ada)'],
    [whole.replace('[]', '[{"type": "duct", "length": {}}]'), 'isi "networkSegments.0.length" tidak valid'],
    // The slider would go to its middle, the list would choose nothing.
    ['{"fields": {"Fs": "50", "boxVolume": "60 L"}}', 'isi "fields.boxVolume" tidak valid'],
    ['{"fields": {"Fs": "50", "material": "glass"}}', 'isi "fields.material" tidak valid'],
  ]
  for (const [text, reason] of refused) {
    await window.evaluate(`
      globalThis.showOpenFilePicker = async () => [{ getFile: async () => new File([${JSON.stringify(text)}], 'x') }]
      triggerLoadProject()`)
    expect(await notice()).toMatch(/^✗ Gagal load project: /)
    expect(await notice()).toContain(reason)
  }
  expect(await project()).toEqual(before)
  expect(await window.evaluate('[projectFileHandle.name, __aiUndoStack.length]')).toEqual(['box.json', 1])
})

test('without pickers a project is downloaded and chosen again, twice if need be', async () => {
  await window.evaluate('showSaveFilePicker = showOpenFilePicker = undefined')
  const { fields } = await project()
  const [download] = await Promise.all([window.waitForEvent('download'), window.evaluate('saveProject()')])
  const content = await buffer(await download.createReadStream())
  // The same name twice, because a browser's file input reports no change when the file it already
  // holds is chosen again.
  for (const name of ['a.json', 'a.json']) {
    await changeEveryField(-1)
    const [chooser] = await Promise.all([
      window.waitForEvent('filechooser'),
      window.evaluate('triggerLoadProject()'),
    ])
    await chooser.setFiles({ name, mimeType: 'application/json', buffer: content })
    await expect.poll(async () => (await project()).fields).toEqual(fields)
  }
  // A file from an input can't be written back to, so the handle of box.json has to go, or the
  // next Save would land there.
  expect(await window.evaluate('[projectFileHandle, __aiUndoStack.length]')).toEqual([null, 0])
})

test('the design export carries what the simulation was asked and what it answered to that', async () => {
  const exported = async () => {
    const [download] = await Promise.all([window.waitForEvent('download'), press('file_json')])
    expect(download.suggestedFilename()).toBe('quorsel_design.json')
    return JSON.parse(String(await buffer(await download.createReadStream())))
  }
  await window.evaluate("document.getElementById('Mms').value = '85'")
  const summary = await exported()
  expect(Object.keys(summary)).toEqual([
    'meta',
    'driver',
    'box',
    'port',
    'options',
    'metrics',
    'panelResonances',
  ])
  // The export divides the field's number by 1000: 85 becomes 0.085.
  expect(summary).toMatchObject({ meta: { version: '2.0' }, driver: { Mms: 0.085 } })
  expect(summary.metrics).toEqual(await window.evaluate('simData.metrics'))

  const type = (Fs: string) => window.evaluate(`document.getElementById('Fs').value = '${Fs}'`)
  // With an Fs of 0 there is no result to export. The input is still written down, but metrics and
  // resonances are empty and not those of the former design.
  await type('0')
  const { driver, metrics, panelResonances } = await exported()
  expect([driver.Fs, metrics, panelResonances]).toEqual([0, {}, []])
  expect(await window.textContent('#toast')).toContain('⚠ JSON diekspor tanpa hasil simulasi: Fs')
  await type('40')
  expect((await exported()).metrics.f3).toBeGreaterThan(0)
})

/** Opens a file while the replies to `request` take so long that the scheduled simulation overtakes the first. */
async function openSlowly(request: string, file: object): Promise<void> {
  await window.route(request, route => window.waitForTimeout(900).then(() => route.continue()))
  onTestFinished(() => window.unrouteAll({ behavior: 'wait' }))
  await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify(file))}]))`)
}

test("a slow server doesn't leave the former project's port in the bill", async () => {
  await window.evaluate("switchView('drawings')")
  const fields = {
    boxType: 'ported',
    boxVolume: '30',
    tuningFreq: '40',
    portDiam: '8',
    slotPortW: '0',
    portLengthMm: '',
  }
  await openSlowly('**/api/simulate', { fields, designerElements: [] })
  // Read as soon as the loading resolves, without a poll: the boxVolume of 30 shows that the
  // metrics are the opened project's by then.
  const portCm = await window.evaluate<number>('simData.metrics.portRecommendation.length')
  expect(await window.evaluate('simData.metrics.boxVolume')).toBe(30)
  // Centimetres become whole millimetres: a length of 12.34 would read 123 mm, and the portDiam of
  // 8 reads Ø80.
  await expect
    .poll(() => window.locator('#bomFull').textContent())
    .toContain(`Ø80 mm, ${Math.round(10 * portCm)} mm long`)
})

test('nor does a multi-way project count as open before its result is there', async () => {
  await window.evaluate("document.getElementById('mwEnabled').click()")
  await openSlowly('**/api/simulate-multiway', await window.evaluate('serializeProjectState()'))
  expect(await window.evaluate('multiwayData?.bands.length')).toBe(2)
})

test('the records of every subsystem go back into the file', async () => {
  const records = {
    designerElements: [{ id: 3, type: 'port' }],
    multiWay: { enabled: true, groups: [{ id: 'grp-1', chamberId: null }], dismissedAutoDividers: ['a:b'] },
    chambers: { 'chamber-b': 'ported' },
    measurements: { formatVersion: 1, datasets: [{ id: 'meas-1' }] },
    chatHistory: [{ role: 'user', content: 'Hi' }],
  }
  const file = JSON.stringify({ fields: {}, ...records })
  await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(file)}]))`)
  expect(await project()).toMatchObject(records)
})

/** A conversation from before, and a multi-way simulation that fails after the project was saved meanwhile. */
const FAILING_SIMULATION = `
  chatHistory.splice(0, Infinity, { role: 'user', content: 'Former' })
  appendMsg('Former', 'user')
  void (globalThis.simulateMultiway = () => {
    globalThis.savedMeanwhile = serializeProjectState().chatHistory
    return Promise.reject(new Error('no answer'))
  })`

test('every subsystem finds its records again, and a failed simulation keeps the conversations apart', async () => {
  await window.evaluate(FAILING_SIMULATION)
  // The file below has an element 3 too. A selection kept by number could then fall on something
  // else, so both must be empty afterwards.
  await window.evaluate('DS.selected = 3; DS.isolateIds.add(3)')
  const settings = () =>
    window.evaluate("[...document.querySelectorAll('.settings input')].map(({ value }) => value)")
  const settingsBefore = await settings()
  const conversation = [
    { role: 'user', content: 'Hi <b>' },
    { role: 'assistant', content: 'Hello' },
  ]
  const file = {
    meta: { name: 'Two-way', projectId: 'p-1' },
    // Neither a dialog nor a file input is a field, and the settings are the user's.
    fields: {
      newProjectModal: 'x',
      loadProjectInput: 'C:\\x.json',
      settingsApiKeyInput: 'sk-x',
      settingsAiMaxRounds: 30,
      'meas-settings-warn': 1,
      Fs: 50,
    },
    designerElements: [
      { id: 9, type: 'port' },
      { id: 3, type: 'group_driver' },
      { id: 4, type: 'v_shelf', mwAutoDivider: true },
      { type: 'driver' },
    ],
    multiWay: {
      enabled: true,
      groups: [{ label: 'HF' }, { id: 'grp-1' }, { id: 'grp-7' }, { id: 'grp-7' }],
      dismissedAutoDividers: ['grp-1:grp-7'],
    },
    measurements: { datasets: [{ id: 'meas-4' }] },
    chatHistory: [conversation[0], { role: 'system', content: 'state' }, conversation[1]],
  }
  expect(
    await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify(file))}]))`),
  ).toBe(true)
  expect(await notice()).toBe('✓ Project dimuat: Two-way')

  expect(await settings()).toEqual(settingsBefore)
  const saved = await project()
  // Of the four elements only the port 9 is saved: the group driver, the automatic divider and the
  // driver without an id aren't written.
  expect(saved).toMatchObject({
    meta: 'p-1',
    fields: { Fs: '50' },
    designerElements: [{ id: 9, type: 'port' }],
    multiWay: { dismissedAutoDividers: ['grp-1:grp-7'] },
    chambers: { 'chamber-a': 'sealed' },
    measurements: file.measurements,
    chatHistory: conversation,
  })
  const { groups } = saved.multiWay as { groups: { id: string }[] }
  // Usable ids stay. The missing one and the second grp-7 get new ones, counted on from the
  // highest number in the file: after 7 come 8 and 9.
  expect(groups.map(({ id }) => id)).toEqual(['grp-8', 'grp-1', 'grp-7', 'grp-9'])
  // The failing simulation took this when it was called: by then the file's conversation is in
  // place and 'Former' is gone. The system entry isn't taken over.
  expect(await window.evaluate('savedMeanwhile')).toEqual(conversation)
  // The second class of a row tells who speaks. Reading `textContent` also shows whether the tag
  // in the message stayed text: read as markup, it would be missing.
  const said = await window
    .locator('#chatMsgs .chat-row')
    .evaluateAll(rows => rows.map(row => `${row.classList[1]}: ${row.lastElementChild?.textContent}`))
  expect(said).toEqual(['user: Hi <b>', 'ai: Hello', expect.stringContaining('2 pesan riwayat chat')])
  expect(await window.evaluate('[DS.selected, DS.isolateIds.size]')).toEqual([null, 0])
  // The port keeps 9 and the elements made anew are numbered on from it, so the 3 and 4 of the
  // file aren't used again.
  expect(await window.evaluate('DS.elements.map(({ id }) => id)')).toEqual([9, 10, 11, 12, 13])
})

test('a new project starts the window anew in the chosen mode', async () => {
  const dialog = window.locator('#newProjectModal')
  agrees = false
  await press('file_new')
  expect(await dialog.isVisible()).toBe(false)

  await window.locator('#Fs').evaluate(field => ((field as HTMLInputElement).value = '99'))
  agrees = true
  questions.length = 0
  await press('file_new')
  await Promise.all([window.waitForEvent('load'), dialog.getByRole('button', { name: 'Multi-Way' }).click()])
  await hasStarted(window)
  // One question only: the reload that the choice brings must not ask a second time through
  // beforeunload.
  expect(questions).toEqual(['confirm'])
  expect(await window.locator('#view-designer').isVisible()).toBe(true)
  expect(await window.locator('#Fs').inputValue()).toBe('40')
  // The chosen mode crosses the reload in sessionStorage and is gone once used; left there it
  // could also act on the next reload.
  expect(await window.evaluate("sessionStorage.getItem('quorsel_newProjectMode')")).toBeNull()

  // As if the switch had been ticked after the designer started.
  const kinds = (list: string) => () => window.evaluate(`${list}?.map(({ type }) => type)`)
  await expect.poll(kinds('__singleModeSnapshot')).toEqual(['driver', 'port', 'h_brace'])
  expect(await kinds('DS.elements')()).toEqual(['group_driver', 'group_driver', 'group_port', 'group_port'])
})

test('a design that was never saved is asked about too, by ↻ and before the tab goes', async () => {
  await window.locator('#boxW').fill('512')
  agrees = false
  questions.length = 0
  await window.locator('#appRefreshBtn').click()
  expect(questions).toEqual(['confirm'])
  await tryToLeave()
  // `questions` isn't emptied in between, so the list shows both in order. The reload starts from
  // a timer, hence the poll.
  await expect.poll(() => questions).toEqual(['confirm', 'beforeunload'])
  expect(await window.locator('#boxW').inputValue()).toBe('512')
})
