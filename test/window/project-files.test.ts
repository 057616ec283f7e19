/*
 * Checks in a real browser that a design survives being saved, loaded, refused or started anew.
 * Each test opens a window of its own, so the open file, the notices and the stored file carry
 * over within a test but not between tests. The pickers are replaced or removed before the page's
 * scripts run; a test then acts through the File menu or the page's own functions. It compares
 * what a save would write before and after, and reads the notice and the stored file. Closing the
 * window comes last, since that also fails the test on console errors.
 */
import { buffer } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openWindow, type WindowOptions } from './open-window'

/** Pickers that need no user: they answer with a file of the browser's own storage, or as `globalThis.picker` says. */
function installPickers() {
  // Both pickers share this function. It counts in `asked` before it can fail, so a cancelled
  // picker counts too, and a test can tell whether a save asked for a file again.
  const pick = async () => {
    // Read at each call, so a test can change the answer while its window is open.
    const { picker } = globalThis as { picker?: string }
    Object.assign(globalThis, { asked: (globalThis as { asked?: number }).asked! + 1 })
    // Browsers reject with an AbortError when the user closes a picker, which lets the page tell a
    // cancel from a failure.
    if (picker === 'cancel') throw new DOMException('The user aborted a request.', 'AbortError')
    const folder = await navigator.storage.getDirectory()
    // The same name each time: what one picker's handle has written, the next one opens. It stays
    // in the browser's storage through a reload.
    const file = await folder.getFileHandle('box.json', { create: true })
    // Choosing the file still succeeds here. The failure comes only when the page starts to write,
    // and only on this handle object.
    if (picker === 'full') file.createWritable = () => Promise.reject(new Error('disk full'))
    return file
  }
  Object.assign(globalThis, {
    asked: 0,
    showSaveFilePicker: pick,
    // The platform's open picker answers with an array of handles, the save picker with a single
    // one.
    showOpenFilePicker: async () => [await pick()],
  })
}

/**
 * The names stay on the global object with the value undefined, so a check of the value finds no
 * picker, while one with `in` still would.
 */
function removePickers() {
  Object.assign(globalThis, { showSaveFilePicker: undefined, showOpenFilePicker: undefined })
}

/** The Designer view leaves the browser more time than the Array's 3-D scene does. */
async function openDesigner(before?: WindowOptions['before']) {
  // An init script runs again on every navigation. After a reload the pickers are therefore in
  // place again, and `asked` is back at 0.
  const opened = await openWindow({ before })
  await opened.window.evaluate("switchView('designer')")
  return opened
}

/**
 * Reads the text whether or not the notice is visible, so an earlier message can still be there.
 * After an action that isn't awaited to its end, poll for the new one.
 */
const notice = (window: Page) => window.locator('#toast').textContent()

/** Everything a save would write now, without its time. */
const project = (window: Page) =>
  window.evaluate<Record<string, unknown> & { fields: Record<string, string> }>(
    '({ ...JSON.parse(JSON.stringify(serializeProjectState())), meta: __projectId })',
  )

/**
 * Reads the stored file rather than the page's state. A writable stream's content reaches the file
 * when the stream is closed.
 */
const savedFile = (window: Page) =>
  window.evaluate<string>(
    "navigator.storage.getDirectory().then(f => f.getFileHandle('box.json')).then(f => f.getFile()).then(f => f.text())",
  )

/** Gives every field of the project a value that isn't its first one. */
const changeEveryField = (window: Page) =>
  window.evaluate(() => {
    const page = globalThis as unknown as Record<string, string[]>
    for (const id of [
      ...page.PROJECT_DRIVER_FIELDS,
      ...page.PROJECT_BOX_FIELDS,
      ...page.PROJECT_DIM_FIELDS,
    ]) {
      const control = document.getElementById(id) as HTMLInputElement | HTMLSelectElement
      // A select goes to its last option, a number up by one: Fs from 40 to 41. Setting values by
      // script fires no input or change event.
      if (control instanceof HTMLSelectElement) control.selectedIndex = control.options.length - 1
      else control.value = String(Number(control.value) + 1)
    }
  })

/**
 * Finds the entry by its translation key, not by its wording. The menu has to be opened first, as
 * a click waits until its target is visible.
 */
const press = async (window: Page, entry: string) => {
  await window.locator('#fileMenuDropdown > summary').click()
  await window.locator(`[data-i18n="${entry}"]`).click()
}

test('what was saved comes back, and Save goes on writing to the opened file', async () => {
  const { window, close } = await openDesigner(installPickers)
  const atStart = await project(window)
  await changeEveryField(window)
  await window.evaluate(`
    networkSegments = [{ type: 'duct', length: 700, areaStart: 80, areaEnd: 90, turnAngle: 45, fill: 'light' }]
    networkFrontSegments = [{ type: 'chamber', volume: 3, widthMm: 120 }]`)
  const before = await project(window)
  // Pins the number of fields, and the loop shows that each has left its start value. A field that
  // loading forgot would then differ after the reload.
  expect(Object.keys(before.fields)).toHaveLength(36)
  for (const [id, value] of Object.entries(before.fields)) expect(value, id).not.toBe(atStart.fields[id])

  await press(window, 'file_save')
  await expect.poll(() => notice(window)).toBe('✓ Project disimpan: box.json')
  const text = await savedFile(window)
  // Comparing the keys as an array pins their order in the file as well as their names.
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
  // Pins the indentation by two spaces, and that values are stored as strings: "41" is the start
  // value 40 plus one.
  expect(text).toContain('\n  "fields": {\n    "Fs": "41",')

  // The reload discards the page's state but not the stored file, so what matches afterwards came
  // out of that file.
  await window.reload()
  await window.waitForFunction(() => !document.documentElement.classList.contains('qz-boot'))
  await window.evaluate("switchView('designer')")
  await press(window, 'file_load')
  await expect.poll(() => notice(window)).toBe('✓ Project dimuat: Quorsel Studio Project')
  expect(await project(window)).toEqual(before)
  // The label is an element of its own, so equal fields alone don't show that it follows the
  // loaded volume.
  expect(await window.locator('#volLabel').textContent()).toBe(before.fields.boxVolume)

  await window.evaluate("document.getElementById('Fs').value = '77'; saveProject()")
  await expect.poll(async () => JSON.parse(await savedFile(window)).fields.Fs).toBe('77')
  // The reload set the count to 0 and loading raised it to 1. The save after it wrote to the
  // opened file without asking.
  expect(await window.evaluate('asked')).toBe(1)
  await close()
})

test('a refused file leaves the open design, its file and the undo list as they are', async () => {
  const { window, close } = await openDesigner(installPickers)
  await changeEveryField(window)
  // The save ties the design to box.json, and the one-entry list stands for earlier undo steps.
  // Both must outlast the refusals.
  await window.evaluate('globalThis.__aiUndoStack = [1]; saveProject()')
  const before = await project(window)
  // Complete in itself and with other values than the window has, so a load that took over even a
  // part of it would show in the comparison.
  const whole = JSON.stringify({ fields: { Fs: '1', Qts: '2' }, networkSegments: [], chatHistory: [] })
  // Cutting at 60 characters ends inside the key "chatHistory", after complete fields. In the last
  // case `replace` changes only the first "[]", that of networkSegments.
  const refused = [
    [whole.slice(0, 60), 'JSON'],
    ['{"driver": {"Fs": 40}}', 'File bukan project Quorsel Studio yang valid (field "fields" tidak ada)'],
    [
      whole.replace('[]', '[{"type": "duct", "length": "<b>"}]'),
      'isi "networkSegments.0.length" tidak valid',
    ],
  ]
  for (const [text, reason] of refused) {
    const accepted = await window.evaluate(
      content =>
        (globalThis as never as { applyLoadedProject(f: Blob): unknown }).applyLoadedProject(
          new Blob([content]),
        ),
      text,
    )
    // A refusal is an answer of false, not a rejection, which would make `evaluate` throw.
    expect(accepted).toBe(false)
    expect(await notice(window)).toMatch(/^✗ Gagal load project: /)
    expect(await notice(window)).toContain(reason)
  }
  // Compared once after all three files, so a trace left by any of them fails here.
  expect(await project(window)).toEqual(before)
  expect(await window.evaluate('[projectFileHandle.name, __aiUndoStack.length]')).toEqual(['box.json', 1])
  await close()
})

test('a cancelled picker is silent; a file that can’t be written becomes a download', async () => {
  const { window, close } = await openDesigner(installPickers)
  const downloads: string[] = []
  window.on('download', download => downloads.push(download.suggestedFilename()))
  await window.evaluate("picker = 'cancel'")
  // Save, Save As and Load each open a picker that is cancelled, hence the count of 3. A rejection
  // in one of them would break the chain and fail the test.
  await window.evaluate('saveProject().then(saveProjectAs).then(triggerLoadProject)')
  expect(await window.evaluate('[asked, projectFileHandle]')).toEqual([3, null])
  expect(await notice(window)).toBe('')

  await window.evaluate("picker = 'full'")
  await window.evaluate("document.getElementById('driverPreset').value = 'jbl_2206h'; saveProject()")
  await expect.poll(() => downloads).toEqual(['quorsel_project_jbl_2206h.json'])
  expect(await notice(window)).toContain('✓ Project disimpan (diunduh')
  // The handle whose writing failed isn't kept as the project's file.
  expect(await window.evaluate('projectFileHandle')).toBeNull()
  await close()
})

test('without pickers a project is downloaded and chosen again, twice if need be', async () => {
  const { window, close } = await openDesigner(removePickers)
  await changeEveryField(window)
  const { fields } = await project(window)
  // The wait for the download has to be registered before the save begins, or the event could pass
  // unnoticed.
  const [download] = await Promise.all([window.waitForEvent('download'), window.evaluate('saveProject()')])
  const content = await buffer(await download.createReadStream())
  for (const name of ['<i>a</i>.json', '<i>a</i>.json']) {
    // Overwritten in each round, so the second can't pass on what the first one loaded: Fs has to
    // go from 5 back to 41.
    await window.evaluate("document.getElementById('Fs').value = '5'")
    const [chooser] = await Promise.all([
      window.waitForEvent('filechooser'),
      window.evaluate('triggerLoadProject()'),
    ])
    await chooser.setFiles({ name, mimeType: 'application/json', buffer: content })
    await expect.poll(async () => (await project(window)).fields).toEqual(fields)
  }
  await close()
})

/** Stand-ins for the designer, the multi-way design, the measurements and the assistant. */
const NEIGHBOURS = `
  let nextGroup = 1
  const members = {
    DS: { elements: [{ id: 1, type: 'port' }], selected: 1, isolateIds: new Set([1]) },
    _elIdCounter: 2,
    chambersConfig: { 'chamber-b': 'ported' },
    driverGroups: [{ id: 'grp-1', label: 'Former' }],
    nextGroupId: () => 'grp-' + nextGroup++,
    __dismissedAutoDividers: new Set(),
    measurements: [],
    chatHistory: [{ role: 'user', content: 'Former' }],
    appendMsg: (text, role) => said.push(role + ': ' + text),
    said: [],
    simulateMultiway() {
      globalThis.savedMeanwhile = serializeProjectState().chatHistory
      return Promise.reject(new Error('no answer'))
    },
  }
  for (const [name, value] of Object.entries(members)) {
    Object.defineProperty(globalThis, name, { value, writable: true, configurable: true })
  }
  Object.defineProperty(globalThis, '_groupIdCounter', {
    get: () => nextGroup, set: next => { nextGroup = next }, configurable: true })`

test('every subsystem finds its records again, and a failed simulation keeps the conversations apart', async () => {
  const { window, close } = await openDesigner()
  await window.evaluate(NEIGHBOURS)
  const conversation = [
    { role: 'user', content: 'Hi <b>' },
    { role: 'assistant', content: 'Hello' },
  ]
  // Holds a case for each rule: records without an id, an id given twice, elements that aren't
  // taken over, and a system message. A browser throws when a file input's value is set to a path,
  // so loading must pass over that key.
  const file = {
    meta: { name: 'Two-way', projectId: 'p-1' },
    // Neither a dialog nor a file input is a field.
    fields: { newProjectModal: 'x', loadProjectInput: 'C:\\x.json', Fs: 50 },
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
  // The inner `stringify` makes the file's text, the outer one a string literal for the
  // expression. The load counts as done although its simulation fails; only the notice tells of
  // that.
  expect(
    await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify(file))}]))`),
  ).toBe(true)
  expect(await notice(window)).toBe('✗ Gagal load project: no answer')

  // `toMatchObject` lets objects have further properties, but arrays must agree in length. So the
  // driver may have gained an id, while the group_driver and the automatic divider must be gone.
  const saved = await project(window)
  expect(saved).toMatchObject({
    meta: 'p-1',
    fields: { Fs: '50' },
    designerElements: [{ id: 9, type: 'port' }, { type: 'driver' }],
    multiWay: { dismissedAutoDividers: ['grp-1:grp-7'] },
    chambers: { 'chamber-a': 'sealed' },
    measurements: file.measurements,
    chatHistory: conversation,
  })
  // Written although the mode's switch is missing here, which counts as off.
  const { groups } = saved.multiWay as { groups: { id: string }[] }
  // The counter has to pass the highest id in the file, 7, before new ones are given. The group
  // without an id gets grp-8 and the second grp-7 becomes grp-9; counting from 1 would have
  // repeated grp-1.
  expect(groups.map(({ id }) => id)).toEqual(['grp-8', 'grp-1', 'grp-7', 'grp-9'])
  // Taken while the simulation was running: a save at that moment must already hold the file's
  // conversation, not the former one.
  expect(await window.evaluate('savedMeanwhile')).toEqual(conversation)
  expect(await window.evaluate('said')).toEqual([
    'user: Hi <b>',
    'ai: Hello',
    expect.stringContaining('2 pesan riwayat chat'),
  ])
  // The highest element id is 9, so the next is 10. The selection and the isolated elements
  // belonged to the former design.
  expect(await window.evaluate('[_elIdCounter, DS.selected, DS.isolateIds.size]')).toEqual([10, null, 0])
  await close()
})

test('a new project starts the window anew in the chosen mode', async () => {
  const { window, close } = await openDesigner()
  const dialog = window.locator('#newProjectModal')
  // The handler has to be there before the press, because an open dialog blocks the page until it
  // is answered.
  window.once('dialog', question => question.dismiss())
  await press(window, 'file_new')
  expect(await dialog.isVisible()).toBe(false)

  // A value to recognise the old design by: it must be gone after the new start.
  await window.locator('#Fs').evaluate(field => ((field as HTMLInputElement).value = '99'))
  window.once('dialog', question => question.accept())
  await press(window, 'file_new')
  await Promise.all([window.waitForEvent('load'), dialog.getByRole('button', { name: 'Multi-Way' }).click()])
  await window.waitForFunction(() => !document.documentElement.classList.contains('qz-boot'))
  expect(await window.locator('#Fs').inputValue()).toBe('40')
  // Session storage outlasts a reload, so a mode left there would still be found at the next one.
  expect(await window.evaluate("sessionStorage.getItem('quorsel_newProjectMode')")).toBeNull()
  await close()
})
