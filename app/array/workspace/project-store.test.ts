/*
 * Opens the project store as a freshly loaded window would and checks what it takes from storage,
 * what it writes back, and what undo returns. State lives in module variables of the store, so
 * each opening resets the modules, and a test imports related pieces such as the selection after
 * that to get the same instances. A map plays the browser's storage, and time moves by hand,
 * because both the write and the end of an undo step wait for 400 ms of quiet. Later tests add a
 * second window that changes the same storage and announces it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ArrayProject } from '../model/array-project'
import { mirrored } from './inspector/mirrored'
import { savedForm } from './stored-project'

/**
 * The tests write and read the stored text under this key directly, so it has to equal STORE_KEY
 * in the store.
 */
const KEY = 'quorsel.array3d.project'
const stored = new Map<string, string>()

/** A window that has just opened. */
async function open(project?: unknown) {
  // A string is stored as it is, which lets a test supply broken JSON. Without an argument the
  // storage stays as the test left it.
  if (project) stored.set(KEY, typeof project === 'string' ? project : JSON.stringify(project))
  // The project, the id counter and the undo stack are set up while the module loads. Storage and
  // stubbed globals must therefore be ready before this point, and without the reset a second
  // opening would return the former window's state.
  vi.resetModules()
  return await import('./project-store')
}
/**
 * The smallest project the tests edit. Its largest id is 6, so the next one given is 7. The
 * argument replaces whole top-level keys: a changed `aud` has to repeat the rest of it.
 */
const small = (more: object = {}) => ({
  projectId: 'one',
  room: { w: 10, l: 20, h: 5, stage: 3 },
  aud: { w: 8, z0: 2, z1: 15, ear: 1.2, rake: 0 },
  spk: [{ id: 4, name: 'Kiri', model: 'pt12', x: 0, y: 2, z: 0 }],
  mic: [{ id: 6, name: 'Depan', x: 0, y: 1.2, z: 8 }],
  ...more,
})

beforeEach(() => {
  vi.useFakeTimers()
  stored.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('Without a usable stored project the example opens, under a new id until it is edited', async () => {
  const { room, aud, mic } = small()
  // In order: nothing stored, JSON that breaks off, JSON without a project, and projects that lack
  // the speakers, the room or the audience.
  for (const useless of [
    undefined,
    '{"spk":',
    'null',
    { room, aud, mic },
    { spk: [], aud, mic },
    { spk: [], room, mic },
  ]) {
    stored.clear()
    const store = await open(useless)
    expect(store.P.spk[0].name).toBe('Array kiri')
    expect(store.nextId()).toBe(10)
  }
  // Opening the example stores nothing, so the second window finds 'null' again and makes its own
  // id.
  const [first, second] = [(await open('null')).P.projectId, (await open('null')).P.projectId]
  expect(first).not.toBe(second)
})

test('An older project gets what it lacks, and an id that is stored at once', async () => {
  const area = { id: 9, name: 'Balkon 1', w: 5, z0: 8, z1: 12, ear: 1.2, rake: 0, elev: 4 }
  const store = await open(
    small({
      projectId: undefined,
      traces: {},
      areas: [area],
      aud: { ...small().aud, floorThickness: 'tebal' },
    }),
  )
  // The text 'tebal' is no number and gives way to 0.35, while the area had no thickness at all
  // and gets 0.6.
  expect(store.P).toMatchObject({
    traces: [],
    walls: [],
    zones: [],
    headroom: { targetSpl: 100, signal: 'pink' },
    aud: { floorThickness: 0.35 },
    areas: [{ thickness: 0.6 }],
  })
  // The area has the largest id, 9, and areas share the counter with speakers and microphones.
  expect(store.uid).toBe(10)
  // No edit was made: the lack of an id alone schedules this write, and without it the project
  // would get a different id at each opening.
  vi.advanceTimersByTime(400)
  expect(JSON.parse(stored.get(KEY)!).projectId).toBe(store.P.projectId)
})

test('A thickness stored as text stays as it is', async () => {
  const store = await open(small({ aud: { ...small().aud, floorThickness: '0.5' } }))
  expect(store.P.aud.floorThickness).toBe('0.5')
})

test('The saved form drops run-time keys and keeps the five that belong to the design', () => {
  const project = small({
    spk: [
      {
        id: 1,
        _micAlignMs: 3,
        _mesh: 1,
        subgrid: { _rowOrderVersion: 2, _generatedPerRow: 4, _generatedRows: 2 },
      },
    ],
    areas: [{ id: 2, _canvas: {} }],
    polarOverrides: { _horn: { H: 1, _sourceSig: 'a', _other: 1 } },
  })
  // A leading underscore doesn't decide it alone: `_horn` stays because it is the key of a model
  // here, whereas `_other` inside its record goes.
  const saved = JSON.parse(savedForm(project as unknown as ArrayProject))
  expect(saved.spk).toEqual([
    { id: 1, _micAlignMs: 3, subgrid: { _rowOrderVersion: 2, _generatedPerRow: 4 } },
  ])
  expect(saved.areas).toEqual([{ id: 2 }])
  expect(saved.polarOverrides).toEqual({ _horn: { H: 1, _sourceSig: 'a' } })
})

test('Edits less than 400 ms apart are one undo step and one write', async () => {
  const store = await open(small())
  const move = (x: number) => {
    store.P.spk[0].x = x
    store.changed()
  }
  move(1)
  vi.advanceTimersByTime(300)
  move(2)
  vi.advanceTimersByTime(300)
  // 600 ms after the first edit but only 300 after the second, which restarted the wait, so
  // storage still has the 0 it was opened with.
  expect(JSON.parse(stored.get(KEY)!).spk[0].x).toBe(0)
  vi.advanceTimersByTime(200)
  expect(JSON.parse(stored.get(KEY)!).spk[0].x).toBe(2)
  // This burst is still open when undo is called. Undo closes it first, so it counts as a full
  // step and leads back to 2.
  move(3)

  expect(store.undoLastChange()).toBe(true)
  expect(store.P.spk[0].x).toBe(2)
  expect(store.undoLastChange()).toBe(true)
  expect(store.P.spk[0].x).toBe(0)
  expect([store.canUndo(), store.undoLastChange()]).toEqual([false, false])
})

test('A number that is typed slowly is one undo step', async () => {
  const field = {}
  const report: Record<string, (event: object) => void> = {}
  const addEventListener = (type: string, hear: (event: object) => void) => (report[type] = hear)
  // It has to be there before the store is opened, since the listeners the test calls are
  // registered while the modules load. The store also looks up its button and notice as soon as a
  // document exists, hence getElementById.
  vi.stubGlobal('document', { activeElement: field, getElementById: () => null, addEventListener })
  const store = await open(small())
  const type = (x: number) => {
    report.input({ type: 'input', target: field })
    store.P.spk[0].x = x
    store.changed()
    // Far longer than the 400 ms of quiet, yet the burst goes on, because its timer starts again
    // while the entry is unfinished.
    vi.advanceTimersByTime(1000)
  }
  type(1)
  type(12)
  // Ends the entry, so the burst closes with 12 during the next second and the 3 becomes a step of
  // its own.
  report.change({ type: 'change', target: field })
  vi.advanceTimersByTime(1000)
  type(3)
  store.undoLastChange()
  expect(store.P.spk[0].x).toBe(12)
  store.undoLastChange()
  expect(store.P.spk[0].x).toBe(0)
})

test('A drag that begins right after another edit is undone whole', async () => {
  const store = await open(small())
  store.P.room.w = 12
  store.changed(true)
  // Closes the burst of the room at once, with x still 0. Otherwise its timer would run out during
  // the drag and settle x = 1, and undo would return to that.
  store.beginEdit()
  store.P.spk[0].x = 1
  vi.advanceTimersByTime(500)
  store.P.spk[0].x = 2
  store.changed()
  store.undoLastChange()
  expect(store.P).toMatchObject({ room: { w: 12 }, spk: [{ x: 0 }] })
})

test('Arrays that are aimed at the audience follow it, key by key; those that were aimed by hand stay', async () => {
  const store = await open()
  const { autoSplay } = await import('../model/splay')
  const { aim, waitAlike } = await import('./follow-audience')
  const former = JSON.stringify(store.P)
  // The splay angles followed by the tilt, which is therefore the last element.
  const angles = (at: number) => store.P.spk[at].splays?.concat(store.P.spk[at].tilt)
  const aimed = () => {
    const speaker = { ...store.P.spk[0] }
    autoSplay(speaker, store.P)
    return speaker.splays!.concat(speaker.tilt)
  }
  // Each number is what the field holds after one more key, so 4, 40 is 40 typed digit by digit.
  // The pause afterwards ends the burst, which makes one entry one undo step.
  const enter = (row: 'z0' | 'z1', ...keys: number[]) => {
    for (const metres of keys) {
      store.P.aud[row] = metres
      store.changed(true)
    }
    vi.advanceTimersByTime(500)
  }
  // 40 is where the last row already was. Passing through 4 must leave no trace in the angles,
  // which works because they are followed from where everything stood before the first digit.
  enter('z1', 4, 40)
  expect(JSON.stringify(store.P)).toBe(former)
  const usual = angles(0)
  // Nobody sits between a first row at 45 m and the last one at 40.
  enter('z0', 4, 45)
  expect(angles(0)).toEqual(usual)
  enter('z1', 8, 80)
  expect(angles(0)).toEqual(aimed())
  expect(angles(0)).not.toEqual(usual)
  // One step for the last row and one for the first.
  store.undoLastChange()
  store.undoLastChange()
  expect(JSON.stringify(store.P)).toBe(former)

  // A mirrored pair, hung beyond the last row before the field behind it is entered.
  store.P.spk[0].z = 62
  aim(store.P.spk[0], store.P)
  // The copy is announced as one that waits like its source. The next array has equal angles but
  // is not announced, and that difference decides which of them follows.
  const copy = { ...mirrored(store.P.spk[0], 'x', 'az'), id: store.nextId() }
  waitAlike(copy, store.P.spk[0], store.P)
  // Someone has set another one to the same angles.
  const byHand = { ...copy, id: store.nextId(), splays: [...copy.splays!] }
  // push returns the new length, so two less is the index of the copy, and the one set by hand
  // comes right after it.
  const beyond = store.P.spk.push(copy, byHand) - 2
  store.changed()
  enter('z1', 120)
  expect(angles(0)).toEqual(aimed())
  expect(angles(0)).not.toEqual(usual)
  expect([angles(beyond), angles(beyond + 1)]).toEqual([aimed(), usual])
  store.undoLastChange()
  store.undoLastChange()

  store.P.spk[1].tilt = -5
  store.changed()
  enter('z1', 6, 60)
  expect(angles(0)).toEqual(aimed())
  // The tilt alone was changed by hand, but that keeps the splay angles from following too.
  expect(angles(1)).toEqual([...usual!.slice(0, -1), -5])
  // As a better notch does.
  store.P.spk[0].splays![0] = 3
  // Even with `room` set, the arrays are only aimed anew when the audience or an area differs from
  // the last edit, so the 3 survives.
  store.commit(true)
  expect(angles(0)![0]).toBe(3)
})

test('Undo takes back the last edit alone, and what is still there stays selected', async () => {
  const store = await open(small())
  const { selection } = await import('./selection')
  store.P.mic.push({ id: store.nextId(), name: 'Baru', x: 0, y: 1, z: 1 })
  store.save()
  vi.advanceTimersByTime(500)
  store.P.spk[0].x = 3
  store.changed()
  // 7 is the id the new microphone got. It survives the first undo and disappears with the second,
  // where the selection falls back to what exists.
  Object.assign(selection, { sel: { kind: 'mic', id: 7 }, selMic: 7 })
  store.undoLastChange()
  expect(store.P).toMatchObject({ mic: [{}, { name: 'Baru' }], spk: [{ x: 0 }] })
  expect(selection).toMatchObject({ sel: { kind: 'mic', id: 7 }, selMic: 7 })
  store.undoLastChange()
  expect(store.P.mic).toHaveLength(1)
  expect(store.uid).toBe(7)
  expect(selection).toMatchObject({ sel: { kind: 'spk', id: 4 }, selMic: 6 })
})

test('What changes nothing takes no step, and neither does an edit that is reversed at once', async () => {
  const store = await open(small())
  store.commit()
  expect(store.canUndo()).toBe(false)
  // The step is pushed at 1 and taken off again when the burst ends at 0.
  for (const x of [1, 0]) {
    store.P.spk[0].x = x
    store.commit()
  }
  vi.advanceTimersByTime(500)
  expect(store.canUndo()).toBe(false)
})

test('Undo steps share the polar tables', async () => {
  const store = await open(
    small({ polarOverrides: { pt12: { H: { freqs: [1000], angles: [0], grid: [] } } } }),
  )
  const tables = store.P.polarOverrides
  store.P.room.w = 12
  store.changed(true)
  store.undoLastChange()
  // Identity matters, not just equal content: unpacked tables are remembered by the stored object,
  // so a copy would be unpacked again.
  expect(store.P.polarOverrides).toBe(tables)
})

test('An id that still has a profile is not given again', async () => {
  const store = await open(small())
  vi.stubGlobal('QuorselSystemSync', { getOutputForSpeaker: (id: number) => (id < 9 ? {} : null) })
  // 7 and 8 still have a profile and are skipped.
  expect([store.nextId(), store.nextId()]).toEqual([9, 10])
})

test('Undo brings back a replaced project whole', async () => {
  const store = await open(small())
  store.P.spk[0].x = 3
  store.changed()
  store.P.mic.push({ id: store.nextId(), name: 'Baru', x: 0, y: 1, z: 1 })
  // The new microphone was never committed. Replacing the project settles the present state first,
  // so the step includes it.
  store.replaceProject(store.exampleProject())
  store.changed(true)
  store.undoLastChange()
  expect(store.P).toMatchObject({ projectId: 'one', spk: [{ x: 3 }], mic: [{ id: 6 }, { name: 'Baru' }] })
})

test('Thirty undo steps are kept', async () => {
  const store = await open(small())
  for (let x = 1; x <= 31; x++) {
    store.P.spk[0].x = x
    store.changed()
    vi.advanceTimersByTime(500)
  }
  let steps = 0
  while (store.undoLastChange()) steps++
  // The 31st edit pushes out the oldest step, the one that led to 0, so undo ends at 1.
  expect([steps, store.P.spk[0].x]).toEqual([30, 1])
})

/** What another window of the browser does to this one. */
async function besideAnother(project: object) {
  const windows: ((event: object) => void)[] = []
  vi.stubGlobal('addEventListener', (_: string, hear: (event: object) => void) => windows.push(hear))
  const store = await open(project)
  const storeElsewhere = (change: object) => {
    // Built from the small project each time, so whatever an earlier call added is gone again
    // unless it is repeated.
    stored.set(KEY, JSON.stringify(small(change)))
    for (const hear of windows) hear({ key: KEY })
  }
  return { store, storeElsewhere }
}

test('What another window stores is taken over as an undo step, and not written again', async () => {
  const polarOverrides = { pt12: { H: { freqs: [1000], angles: [0], grid: [['1000|0', -3]] } } }
  const { store, storeElsewhere } = await besideAnother(small({ polarOverrides }))
  const { MODELS } = await import('../model/loudspeakers/loudspeaker-catalogue')
  const { selection, chooseObject } = await import('./selection')
  const tables = store.P.polarOverrides
  chooseObject('mic', 6)
  storeElsewhere({ polarOverrides, projectName: 'Aula' })
  expect([store.P.projectName, store.P.polarOverrides === tables]).toEqual(['Aula', true])
  storeElsewhere({})
  expect([MODELS.get('pt12')!.polarH, selection.sel]).toEqual([null, { kind: 'mic', id: 6 }])
  // A marker that any write from this window would overwrite.
  stored.set(KEY, 'untouched')
  vi.advanceTimersByTime(1000)
  expect(stored.get(KEY)).toBe('untouched')

  store.undoLastChange()
  expect(MODELS.get('pt12')!.polarH!.grid.get('1000|0')).toBe(-3)
  store.undoLastChange()
  expect([store.P.projectName, store.canUndo()]).toEqual([undefined, false])
})

test('Undo brings back the processing that loading the design dropped, or another window replaced', async () => {
  const { store, storeElsewhere } = await besideAnother(small())
  const { page } = await import('../../shell/page')
  await import('../system-sync')
  const sync = page.QuorselSystemSync!
  const delay = () => sync.getOutputForSpeaker(4)?.processing.delayMs
  const output = 'array3d:one:4'
  sync.importArrayDesign(store.P, { 4: { delayMs: 7 } })
  // Removes all the speakers. The step noted next takes the profiles along before the second
  // import drops them.
  const [speaker] = store.P.spk.splice(0)
  store.changed()
  sync.importArrayDesign(store.P)
  expect(delay()).toBe(undefined)
  store.undoLastChange()
  expect([store.P.spk, delay()]).toEqual([[speaker], 7])

  // An edit of the same version leaves the processing to whoever set it since.
  store.finishSaving()
  // Same project id and same time of opening, so this counts as an edit. Speaker 4 still has its
  // output, and undo leaves that at 8.
  storeElsewhere({ projectName: 'Aula' })
  sync.updateOutput(output, { delayMs: 8 })
  store.undoLastChange()
  expect(delay()).toBe(8)
  store.finishSaving()
  // A different time of opening marks the next version as a replacement although its id is the
  // same. That makes a step even if nothing else differs, and its undo puts back the 8 noted at
  // the takeover.
  stored.set('quorsel.array3d.openedAt', '1')
  storeElsewhere({})
  sync.updateOutput(output, { delayMs: 50 })
  store.undoLastChange()
  expect(delay()).toBe(8)
})

test('A window keeps what it has not stored yet, also when storage is full', async () => {
  const { store, storeElsewhere } = await besideAnother(small())
  const edit = (w: number) => {
    store.P.room.w = w
    store.changed(true)
  }
  edit(12)
  storeElsewhere({ projectName: 'Aula' })
  // The unsaved edit wins: the other window's text is ignored and then overwritten.
  expect([store.P.projectName, store.finishSaving()]).toEqual([undefined, true])

  const { localStorage } = globalThis
  const full = () => {
    throw new Error('full')
  }
  vi.stubGlobal('localStorage', { ...localStorage, setItem: full })
  edit(13)
  expect(store.finishSaving()).toBe(false)
  storeElsewhere({ projectName: 'Aula' })
  expect(store.P).toMatchObject({ room: { w: 13 } })
  vi.stubGlobal('localStorage', localStorage)
  // A failed write isn't scheduled again by itself. It takes another edit before finishSaving has
  // something to write.
  edit(14)
  expect(store.finishSaving()).toBe(true)
})

test('A window that closes right after an edit still stores it', async () => {
  const store = await open(small())
  store.P.room.w = 12
  store.changed(true)
  store.finishSaving()
  expect(JSON.parse(stored.get(KEY)!).room.w).toBe(12)
})
