/*
 * Checks which simulated cabinet the project's speakers play, what is stored of it and what an
 * undo brings back. Each cabinet is known by its maximum level, so 130 or 120 stands for a whole
 * design. `open` imports the modules anew for each window, while `stored` is the storage that all
 * windows of a test share. Simulating, editing and following advance the fake timers, so that
 * delayed work is done before anything is read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const KEY = 'quorsel.array3d.project'
const stored = new Map<string, string>()
const storedSpl = () => JSON.parse(stored.get(KEY)!).cabinet?.model.spl

/** A window that has just opened on what is stored, with its own start design. */
async function open() {
  // The modules keep the open design and the undo steps in variables. Without this a second window
  // would share those of the first.
  vi.resetModules()
  vi.stubGlobal('simData', null)
  const windows: ((event: object) => void)[] = []
  // Listeners are kept for this window alone, whatever event they are for, so that `follow` can
  // tell one window and not the other.
  vi.stubGlobal('addEventListener', (_: string, hear: (event: object) => void) => windows.push(hear))
  const store = await import('./project-store')
  const cabinet = await import('./project-cabinet')
  const { expectCabinet } = await import('./played-cabinet')
  const { keepModels } = await import('./project-models')
  const { MODELS } = await import('../model/loudspeakers/loudspeaker-catalogue')
  const simulate = (maxSPL: number, more: object = {}) => {
    const state = {
      simData: { metrics: { maxSPL, f3: 60 } },
      // Below 100 a cabinet passes for the start design; from 100 on somebody has made it.
      isStartDesign: () => maxSPL < 100,
      isMultiWayActive: () => false,
      ...more,
    }
    // What `more` brings stays for later calls as well, except where the three defaults above
    // replace it.
    for (const [name, value] of Object.entries(state)) vi.stubGlobal(name, value)
    cabinet.refreshQuorselModel()
    vi.advanceTimersByTime(500)
  }
  return {
    ...cabinet,
    expectCabinet,
    simulate,
    keepCabinet: store.keepCabinet,
    undo: store.undoLastChange,
    canUndo: store.canUndo,
    project: () => store.P,
    edit(change: object, index = 0, pauseMs = 500) {
      // Changed in place, then committed, which is what makes it an undo step.
      Object.assign(store.P.spk[index], change)
      store.commit()
      vi.advanceTimersByTime(pauseMs)
    },
    follow() {
      for (const hear of windows) hear({ key: KEY })
      vi.advanceTimersByTime(500)
    },
    /** The venue as a design file brings it, with the present cabinet. */
    openFile() {
      const project = structuredClone(store.P)
      keepModels(project, new Map([['quorsel', MODELS.get('quorsel')!]]))
      store.replaceProject(project)
    },
    spl: () => MODELS.get('quorsel')?.spl,
  }
}

/** A venue whose speakers are a cabinet of 130 dB, designed in a window that has been closed. */
beforeEach(async () => {
  vi.useFakeTimers()
  stored.clear()
  vi.stubGlobal('document', {
    documentElement: { lang: 'id' },
    getElementById: () => null,
    addEventListener: () => {},
  })
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  })
  // This window only fills `stored`. The tests open windows of their own, whose undo steps begin
  // empty.
  const designer = await open()
  designer.simulate(98)
  designer.simulate(130)
  designer.edit({ model: 'quorsel' })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const groups = { isMultiWayActive: () => true, driverGroups: [{ band: 'high' }] }

test('a start, its simulations, another language and a result that is on its way leave a stored cabinet', async () => {
  const { simulate, spl, canUndo, edit } = await open()
  expect(spl()).toBe(130)
  // The start design, then the same with its brace.
  for (const start of [98, 97, 97]) simulate(start)
  // At 140 it is no start design, so that can't be what holds it back here.
  simulate(140, { ...groups, __mwResultStatus: 'pending' })
  expect([spl(), canUndo()]).toEqual([130, false])
  edit({ gain: -3 })
  expect(storedSpl()).toBe(130)
})

test('a changed design takes its place as one undo step; what becomes of the design later is none', async () => {
  const { simulate, spl, undo, edit } = await open()
  simulate(98)
  simulate(120)
  expect([spl(), storedSpl()]).toEqual([120, 120])
  edit({ gain: -3 })
  simulate(121)
  simulate(122)
  expect(storedSpl()).toBe(122)
  // The first undo takes back the gain alone. The second goes from 120 to 130 in one step, though
  // 121 and 122 came after the gain.
  undo()
  expect(spl()).toBe(122)
  undo()
  expect(spl()).toBe(130)
  // 122 was also the last result before the undo, so `takeSimulated` finds no change and the
  // cabinet that was brought back stays.
  simulate(122)
  expect([spl(), undo()]).toEqual([130, false])
  simulate(123)
  expect(spl()).toBe(123)
})

test('so does the cabinet of a project that is opened or begun, and whichever the user asks for', async () => {
  const { simulate, spl, undo, expectCabinet, loadDesignedCabinet } = await open()
  expect(loadDesignedCabinet()).toBeNull()
  simulate(98)
  expectCabinet()
  // The same start design as before, but `expectCabinet` has cleared what it would be compared
  // with, so now it counts as a change.
  simulate(98)
  expect(spl()).toBe(98)
  undo()
  expect(spl()).toBe(130)
  expect(loadDesignedCabinet()?.spl).toBe(98)
  // The entries are evaluated in order: 98 is read, then undone, then 130 is read.
  expect([spl(), undo(), spl()]).toEqual([98, true, 130])
  // The stored cabinet's own project: nothing changes, so there is nothing to undo.
  expectCabinet()
  simulate(130)
  expect([spl(), undo()]).toEqual([130, false])
})

test('another project that is opened is an undo step of its own, also after a cabinet of this window', async () => {
  const { simulate, spl, undo, edit, project, expectCabinet, keepCabinet } = await open()
  simulate(98)
  simulate(120)
  edit({ gain: -3 })
  // The same cabinet in another file: the venue plays the open design, and tells nothing.
  const hasChanged = keepCabinet()
  expectCabinet()
  simulate(120)
  expect([hasChanged(), project().cabinet]).toEqual([false, undefined])
  const hasTakenVenue = keepCabinet()
  expectCabinet()
  expect([spl(), hasTakenVenue()]).toEqual([120, false])
  simulate(125)
  expect([spl(), storedSpl(), hasTakenVenue()]).toEqual([125, 125, true])
  // Each round undoes first and reads afterwards: 125 gives way to 120, then the gain returns to
  // 0, then 120 gives way to 130.
  const undone = [0, 1, 2].map(() => [undo(), spl(), project().spk[0].gain])
  expect(undone).toEqual([
    [true, 120, -3],
    [true, 120, 0],
    [true, 130, 0],
  ])
})

test('an undo also brings back a cabinet that was hung just before another project was opened', async () => {
  const { simulate, spl, undo, edit, expectCabinet, keepCabinet } = await open()
  simulate(120)
  edit({ model: 'pt12' })
  // Without a pause, whatever the commit has put off is still waiting when `keepCabinet` is
  // called.
  edit({ model: 'quorsel' }, 0, 0)
  const hasTakenVenue = keepCabinet()
  expectCabinet()
  simulate(125)
  expect([spl(), hasTakenVenue(), undo(), spl()]).toEqual([125, true, true, 120])
})

test.each(['changed', 'opened'])(
  'an undo brings the cabinet before a design that was %s back only where it hangs',
  async how => {
    const { simulate, spl, undo, edit, expectCabinet, keepCabinet } = await open()
    simulate(98)
    edit({ model: 'pt12' })
    edit({ gain: -3 })
    if (how === 'opened') {
      keepCabinet()
      expectCabinet()
    }
    // No speaker plays the cabinet at this moment, so the new design replaces one that hangs
    // nowhere.
    simulate(125)
    undo()
    edit({ model: 'quorsel' })
    expect([spl(), storedSpl()]).toEqual([125, 125])
    undo()
    undo()
    expect(spl()).toBe(130)
  },
)

test('the groups that multi-way mode begins with leave the cabinet that hangs there, until someone edits them', async () => {
  const { simulate, spl, canUndo, expectCabinet } = await open()
  const first = { ...groups, __mwResultStatus: 'current', areFirstDrivers: () => true }
  simulate(98)
  simulate(140, first)
  // Back from multi-way mode, the start design still isn't a change: the groups weren't taken as
  // the last design.
  simulate(98)
  expect([spl(), canUndo()]).toEqual([130, false])
  simulate(120)
  simulate(140, first)
  expect([spl(), storedSpl()]).toEqual([120, 120])
  simulate(141, { ...first, areFirstDrivers: () => false })
  expect(spl()).toBe(141)
  // The same groups are taken this time, since the last design, 141, was a multi-way one already
  // and `isMereLook` no longer holds.
  simulate(140, first)
  expect(spl()).toBe(140)

  simulate(120)
  // This marks the last design as multi-way, so the groups are taken even right after the 120 of a
  // single design.
  expectCabinet()
  simulate(140, first)
  expect(spl()).toBe(140)
})

test('a result that was due when a design file was opened leaves its cabinet; the next edit takes its place', async () => {
  const { simulate, spl, openFile, expectCabinet } = await open()
  simulate(98)
  // The request is part of what `presentDesign` returns. Opening the file notes it, and a result
  // for the same request is then no change.
  vi.stubGlobal('presentRequest', () => 'Fs 50')
  openFile()
  simulate(120)
  expect(spl()).toBe(130)
  simulate(121, { presentRequest: () => 'Fs 51' })
  expect(spl()).toBe(121)
  // The request is again the one that the file was opened over, but the change to 121 has cleared
  // that note, so 120 is taken.
  simulate(120, { presentRequest: () => 'Fs 50' })
  expect(storedSpl()).toBe(120)

  openFile()
  // This clears the note as well: 122 is taken although the request is still 'Fs 50'.
  expectCabinet()
  simulate(122)
  expect(spl()).toBe(122)
})

test('it outlives its last speaker while the window is open, but is stored only with one', async () => {
  const { simulate, spl, canUndo, edit, undo } = await open()
  simulate(98)
  edit({ model: 'pt12' })
  expect([spl(), storedSpl()]).toEqual([130, undefined])
  edit({ model: 'quorsel' })
  expect([spl(), storedSpl()]).toEqual([130, 130])
  edit({ model: 'pt12' })
  // Goes back to the first state, in which the speaker plays `quorsel`, so that the next edit is
  // the only step.
  while (canUndo()) undo()
  edit({ model: 'pt12' })
  simulate(120)
  undo()
  // Designing 120 while no speaker played the cabinet added no step: one undo empties the list,
  // and 130 is back instead of 120.
  expect([spl(), canUndo()]).toEqual([130, false])
})

test('a cabinet that another window designs is followed as one undo step, and stays the design of that window', async () => {
  const designer = await open()
  designer.simulate(98)
  const before = stored.get(KEY)!
  designer.simulate(120)
  const first = stored.get(KEY)!
  designer.edit({ gain: -3 })
  designer.simulate(121)
  const second = stored.get(KEY)!

  // Storage goes back to the time before the design of 120, so the watcher opens on 130 and then
  // meets both versions one after the other.
  stored.set(KEY, before)
  const watcher = await open()
  watcher.simulate(98)
  for (const text of [first, second]) {
    stored.set(KEY, text)
    watcher.follow()
  }
  expect(watcher.spl()).toBe(121)
  watcher.edit({ delay: 5 })
  const edited = stored.get(KEY)!
  watcher.undo()
  watcher.undo()
  // The two undos took back the delay and the gain. One more goes from 121 straight to 130, so 120
  // and 121 were followed as a single step.
  expect([watcher.spl(), watcher.project().spk[0].gain]).toEqual([121, 0])
  watcher.undo()
  expect([watcher.spl(), watcher.canUndo()]).toEqual([130, false])

  stored.set(KEY, edited)
  designer.simulate(122)
  // The watcher's text holds the older 121 under the designer's own design name. For that name
  // `cabinetFromElsewhere` returns undefined, so the designer takes over the delay of 5 but keeps
  // and stores its 122.
  stored.set(KEY, edited)
  designer.follow()
  expect([designer.project().spk[0].delay, designer.spl(), storedSpl()]).toEqual([5, 122, 122])
})
