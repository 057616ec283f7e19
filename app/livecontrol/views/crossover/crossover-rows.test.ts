/*
 * Plays the crossover table against a simulated controller to check two promises: no output loses
 * its high-pass without someone meaning it, and the rows admit whatever the controller does not
 * hold. A seeded generator drives both the delays of the answers and the acts of a long random
 * test; the tests after it pin single sequences. Each test connects a row set to the transport,
 * changes the groups on the shared page object, calls the row functions, and lets the answers
 * drain with settled before comparing device, rows and design. Skipping that wait would compare
 * states that are still in flight.
 */
import { beforeEach, expect, test } from 'vitest'
import type { DriverGroup } from '../../../../contract/driver-group'
import { page } from '../../../shell/page'
import { IN_DOUBT } from '../../components/link-doubt'
import type { WireCrossover } from '../../viz/value-layouts'
import { alignmentOf, isSameAlignment, type NumberField, textsOf } from './alignment-texts'
import { crossoverRows, enter, type Row } from './crossover-rows'
import { type CrossoverTransport, losesHighPass } from './high-pass-guard'

const LIMIT_HZ = 20_000

/** The same sequence in every run. */
function randomFrom(seed: number) {
  let state = seed
  const below = (count: number) => {
    // The unsigned shift keeps the state between 0 and 2^32 - 1; a negative one would give
    // negative indices. From seed 1 the state becomes 1015568748, about 0.236 of the range, so
    // below(9) returns 2.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  // An empty list gives index 0 and therefore undefined, which the card act has to check for.
  return { below, oneOf: <Item>(items: readonly Item[]) => items[below(items.length)] }
}
type Random = ReturnType<typeof randomFrom>
type Device = ReturnType<typeof controller>['device']

/** A controller whose answers take their time. */
function controller({ below }: Random) {
  const device = {
    crossovers: [45, 1900, 0, 0].map((crossoverLow): WireCrossover => {
      return { crossoverLow, crossoverHigh: 0, crossoverOrder: 4 }
    }),
    delays: [0, 0, 0, 0],
    isReachable: true,
    isReadable: true,
    /** Writes that have taken an output's high-pass away. */
    losses: [] as string[],
    connections: 0,
  }
  async function travel(isPossible = true) {
    // Remembered at departure, so that a request which began before a reconnection fails on
    // arrival instead of touching the device.
    const connection = device.connections
    // Zero to eight microtask turns and no timers, so a single setImmediate outlasts whole chains
    // of requests.
    for (let steps = below(9); steps > 0; steps--) await undefined
    if (!device.isReachable || !isPossible || connection !== device.connections) {
      throw new Error('connection closed')
    }
  }
  const transport = {
    async readCrossover(output) {
      await travel(device.isReadable)
      // A copy taken between the two journeys: a write that lands during the way back makes this
      // answer outdated, as on a real link.
      const held = { ...device.crossovers[output] }
      await travel()
      return held
    },
    async readDelay(output) {
      await travel()
      return { delayMs: device.delays[output] }
    },
    async writeCrossover(output, asked) {
      await travel()
      const before = device.crossovers[output].crossoverLow
      const held = { ...(asked as WireCrossover) }
      held.crossoverHigh = Math.min(LIMIT_HZ, held.crossoverHigh)
      // Compared with what the device holds at this moment, not with what a row believes. An entry
      // reads like "1900 → 500 Hz", and Send's check relies on that ending.
      if (losesHighPass(before, held.crossoverLow)) device.losses.push(`${before} → ${held.crossoverLow} Hz`)
      device.crossovers[output] = held
      // The value is already held when the answer travels back, so an outage here makes a write
      // look failed although it took hold.
      await travel()
      return { dispatch_result: held.crossoverHigh === asked.crossoverHigh ? 'OK' : 'CLAMPED' }
    },
    async writeDelay(output, { delayMs }) {
      await travel()
      device.delays[output] = delayMs!
      await travel()
      return { dispatch_result: 'OK' }
    },
  } satisfies CrossoverTransport
  return { device, transport }
}

const group = (label: string, crossoverLow: number, crossoverHigh: number) =>
  ({ id: label, label, crossoverLow, crossoverHigh, crossoverOrder: 4, delayMs: 0 }) as DriverGroup
/**
 * New objects on each call, with the same ids. The rows compare groups by identity, so another
 * call stands for another project even where the values are equal.
 */
const threeWay = () => [group('LF', 45, 500), group('HF', 1900, 0), group('VHF', 8000, 0)]

/** Every answer is in. */
const settled = () => new Promise(done => setImmediate(done))

/**
 * Joins a row set to a transport and starts reading its rows without waiting. Clearing isMounted
 * on the returned view makes replies to this row set come to nothing, which is how a reconnection
 * retires it.
 */
function connect(transport: CrossoverTransport) {
  const view = { isMounted: true, notices: [] as string[] }
  const crossovers = crossoverRows(transport, {
    isMounted: () => view.isMounted,
    paint() {},
    notify: notice => view.notices.push(notice),
    settle() {},
  })
  for (const row of crossovers.rows) crossovers.loadRow(row)
  return { ...crossovers, view }
}

// Vitest runs the returned function after each test. Since tests edit the groups in place, each
// starts with its own.
beforeEach(() => {
  Object.assign(globalThis, { driverGroups: threeWay(), designedGroups: () => page.driverGroups })
  return () => {
    for (const name of ['driverGroups', 'designedGroups']) Reflect.deleteProperty(globalThis, name)
  }
})

const sendDesign = ({ syncFromDriverGroup, followDesign }: ReturnType<typeof connect>) => {
  // Each push claims its output before its first await, so followDesign already sees the new
  // claims although no write has finished.
  for (const index of page.driverGroups!.keys()) syncFromDriverGroup(index)
  followDesign()
}

/** The design's groups that the controller holds otherwise, or not at all, though nothing tells of them. */
function concealed({ rows, nameOf, waitingNames }: ReturnType<typeof connect>, device: Device) {
  const told = waitingNames()
  return page.driverGroups!.filter(group => {
    // Asks the device itself, not the row's texts: a row that wrongly believes in its value would
    // otherwise vouch for itself.
    const isHeld = ({ index }: Row) => {
      const held = { ...device.crossovers[index], delayMs: device.delays[index] }
      return isSameAlignment(textsOf(held), textsOf(group))
    }
    // Matched by name and not by index, because a group keeps its output when one before it is
    // removed.
    return !told.includes(group.label) && !rows.some(row => nameOf(row) === group.label && isHeld(row))
  })
}

test('no sequence of edits, projects, outages and connections takes a high-pass away, or claims what is not held', async () => {
  for (let seed = 1; seed <= 400; seed++) {
    const random = randomFrom(seed)
    const { below, oneOf } = random
    const { device, transport } = controller(random)
    // Includes no corner, a negative one and one above LIMIT_HZ, so refusals and clamping happen
    // along with plain edits.
    const corner = () => oneOf([0, 1.8, -1900, 45, 190, 500, 900, 1900, 2500, 30_000])
    page.driverGroups = threeWay()
    let isMultiWay = true
    page.designedGroups = () => (isMultiWay ? page.driverGroups! : [])
    let link = connect(transport)
    const sendAll = () => {
      if (isMultiWay) sendDesign(link)
      else link.followDesign()
    }
    // Sent while the first reads are still under way, so from the start these pushes overtake
    // them.
    sendAll()
    await settled()
    const acts: Record<string, () => unknown> = {
      'the mode'() {
        isMultiWay = !isMultiWay
        link.followDesign()
      },
      card() {
        const index = below(page.driverGroups!.length)
        const edited = page.driverGroups![index]
        // Removals can empty the design, and below(0) is 0, so there may be no group to edit.
        if (!edited || !isMultiWay) return
        edited[oneOf<NumberField>(['crossoverLow', 'crossoverHigh', 'delayMs'])] = corner()
        link.syncFromDriverGroup(index)
      },
      field() {
        const row = oneOf(link.rows)
        if (row.isLocked) return
        const field = oneOf<NumberField>(['crossoverLow', 'crossoverHigh', 'delayMs'])
        enter(row, field, oneOf(['', String(corner())]))
        link.editRow(row)
      },
      addition() {
        const index = page.driverGroups!.length
        // Stops at four groups, as many as the device has outputs.
        if (index > 3 || !isMultiWay) return
        // Named like one that stood there, or not.
        const label = oneOf(['HF', `Way ${story.length}`])
        // The story already contains this act, so its length gives an id that no other addition of
        // the run has.
        page.driverGroups!.push({ ...group(label, 1900, 0), id: `added ${story.length}` })
        link.syncFromDriverGroup(index)
      },
      async Send() {
        await settled()
        // Gathered before sending, since success clears isHeldBack. Only these corners may replace
        // a high-pass on purpose.
        const meant = link
          .waiting()
          .flatMap(({ isHeldBack, texts }) => (isHeldBack ? texts.crossoverLow : []))
        const before = device.losses.length
        link.sendWaiting()
        await settled()
        // Takes out the losses of this Send and puts back those nobody meant. With "500" held
        // back, "1900 → 500 Hz" is excused, while "1900 → 0 Hz" stays and fails the run.
        const unmeant = device.losses
          .splice(before)
          .filter(loss => !meant.some(low => loss.endsWith(`→ ${low} Hz`)))
        device.losses.push(...unmeant)
      },
      removal() {
        if (!isMultiWay) return
        // An index past the end removes nothing, yet groupRemoved must cope with that too.
        page.driverGroups!.splice(below(3), 1)
        link.groupRemoved()
      },
      project() {
        page.driverGroups = threeWay().map(each => ({ ...each, crossoverLow: corner() }))
        sendAll()
      },
      'project of a single driver'() {
        page.driverGroups = threeWay()
        link.followDesign()
      },
      async outage() {
        // It begins in the middle of anything, and ends when all that was under way has failed.
        if (!device.isReachable) await settled()
        // Requests look at this flag only on arrival. Restoring it before they have failed would
        // let them slip through the outage.
        device.isReachable = !device.isReachable
        for (const row of link.rows) if (!row.isLocked) row.status = IN_DOUBT
      },
      Connect() {
        // Fails what is still travelling on the old connection; the acts use the new link from
        // here on, as they read the variable when they run.
        device.connections += 1
        link.view.isMounted = false
        link = connect(transport)
        sendAll()
      },
      // What another client sets can't be known without reading it: one or the other.
      async [seed % 2 ? 'another client' : 'unreadable crossovers']() {
        await settled()
        // Set directly, past writeCrossover, so a corner that someone else takes away does not
        // count as a loss of ours.
        if (seed % 2) device.crossovers[below(3)].crossoverLow = oneOf([0, 1900, 4000])
        else device.isReadable = !device.isReadable
        for (const row of link.rows) if (!row.isLocked) row.status = IN_DOUBT
      },
    }
    const story: string[] = []
    for (let step = 0; step < 25; step++) {
      const act = oneOf(Object.keys(acts))
      story.push(act)
      await acts[act]()
      // Up to 29 turns, while one journey takes at most eight: the next act may fall before,
      // within or after a request.
      for (let wait = below(30); wait > 0; wait--) await undefined
      // About two steps in three go on unchecked, so that acts pile up on unfinished ones.
      if (below(3)) continue
      await settled()
      for (const { index, status, texts } of link.rows.filter(({ status }) => status.tone === 'ok')) {
        const held = { ...device.crossovers[index], delayMs: device.delays[index] }
        // An "ok" row must match the device in every field; rows with another tone promise nothing
        // here.
        expect(held, `${seed}: ${story.join(', ')}: ${status.text}`).toEqual(alignmentOf(texts))
      }
      if (isMultiWay) expect(concealed(link, device), `${seed}: ${story.join(', ')}`).toEqual([])
    }
    await settled()
    expect(device.losses, `${seed}: ${story.join(', ')}`).toEqual([])
  }
})

test('a lower corner waits for the higher one that is still on its way; one that is overtaken is not sent', async () => {
  const { device, transport } = controller(randomFrom(1))
  const answers: (() => void)[] = []
  const asked: unknown[] = []
  const { rows, syncFromDriverGroup, view } = connect({
    ...transport,
    writeCrossover(output, value) {
      asked.push(value.crossoverLow)
      // The device changes only once the test calls the stored function, which holds the first
      // write open.
      return new Promise(done => answers.push(() => done(transport.writeCrossover(output, value))))
    },
  })
  await settled()
  const send = (crossoverLow: number) => {
    Object.assign(page.driverGroups![2], { crossoverLow })
    syncFromDriverGroup(2)
  }
  send(8000)
  await settled()
  send(9000)
  // Overtakes 9000 before its turn comes, so 9000 is dropped. When 100 gets its turn the device
  // holds 8000, and the step down is held back; judged by the 0 read at the start, it would have
  // gone out.
  send(100)
  await settled()
  expect(asked).toEqual([8000])
  answers[0]()
  await settled()
  expect([asked, device.crossovers[2].crossoverLow]).toEqual([[8000], 8000])
  expect(rows[2].status.text).toMatch(/8000 Hz.*100 Hz/)
  expect(view.notices).toEqual([expect.stringMatching(/^⚠ VHF: .*8000 Hz.*100 Hz/)])
})

test.each<[string, () => unknown]>([
  ['a newer edit', () => Object.assign(page.driverGroups![1], { crossoverLow: 2500 })],
  ['the removal of the group', () => page.driverGroups!.pop()],
  ['another project', () => Object.assign(page, { driverGroups: threeWay() })],
])('%s during the reading keeps an edit from being sent', async (_, overtake) => {
  const { transport } = controller(randomFrom(3))
  const asked: unknown[] = []
  let duringReading = () => {}
  const { syncFromDriverGroup } = connect({
    ...transport,
    async readCrossover(output) {
      const held = await transport.readCrossover(output)
      duringReading()
      return held
    },
    writeCrossover(output, value) {
      asked.push(value.crossoverLow)
      return transport.writeCrossover(output, value)
    },
  })
  await settled()
  // Cut to two groups so that pop removes the very one being edited.
  page.driverGroups = [threeWay()[0], threeWay()[1]]
  syncFromDriverGroup(1)
  await settled()
  duringReading = () => {
    // Disarmed first, because the newer edit starts a reading of its own, which would call this
    // again.
    duringReading = () => {}
    overtake()
    if (page.driverGroups![1]?.crossoverLow === 2500) syncFromDriverGroup(1)
  }
  page.driverGroups[1].crossoverLow = 2000
  syncFromDriverGroup(1)
  await settled()
  expect(asked).not.toContain(2000)
})

test('Send takes what is held back as it stands, and nothing of a group that has left', async () => {
  const { device, transport } = controller(randomFrom(2))
  const link = connect(transport)
  const lows = () => device.crossovers.map(({ crossoverLow }) => crossoverLow)
  await settled()
  page.driverGroups![1].crossoverLow = 500
  sendDesign(link)
  await settled()
  enter(link.rows[1], 'crossoverLow', '700')
  link.editRow(link.rows[1])
  // Pressed while the edit's write is unfinished. The row stays held back through it, so 700
  // counts as meant and replaces 1900.
  link.sendWaiting()
  await settled()
  expect([lows(), link.rows[1].status.text]).toEqual([[45, 700, 8000, 0], 'APPLIED'])
  expect(page.driverGroups![1].crossoverLow).toBe(700)

  page.driverGroups![2].crossoverLow = 0
  sendDesign(link)
  await settled()
  expect(link.waiting()).toEqual([link.rows[2]])
  page.driverGroups!.splice(0, 1)
  link.sendWaiting()
  await settled()
  // "synced" is the status of a reading: the 0 meant for the departed group was dropped and the
  // row read anew.
  expect([lows()[2], link.rows[2].status.text, link.waiting()]).toEqual([8000, 'synced', []])
})

test('groups that a project without its first one sends to other places are named; without sending none is', async () => {
  const { transport } = controller(randomFrom(6))
  const link = connect(transport)
  sendDesign(link)
  await settled()
  page.driverGroups!.shift()
  link.groupRemoved()
  await settled()
  expect(link.waitingNames()).toEqual([])

  page.driverGroups = threeWay().slice(1)
  sendDesign(link)
  await settled()
  link.sendWaiting()
  await settled()
  // The outputs keep their former order, so neither the pushes nor Send go through, and both
  // groups stay named.
  expect(link.waitingNames()).toEqual(['HF', 'VHF'])
  // They stand at their outputs again, until another removal.
  page.driverGroups.unshift(threeWay()[0])
  link.followDesign()
  expect(link.waitingNames()).toEqual([])
  page.driverGroups.shift()
  link.groupRemoved()
  expect(link.waitingNames()).toEqual([])
  // A new row set has its own output order and no refusals, so the same two groups simply take the
  // first two outputs.
  const anew = connect(transport)
  sendDesign(anew)
  await settled()
  expect(anew.waitingNames()).toEqual([])
})

test('Send keeps what was entered before the output had a group, and a limit; what was only read gives way', async () => {
  const { device, transport } = controller(randomFrom(5))
  page.driverGroups = []
  const link = connect(transport)
  await settled()
  const entries = [
    ['delayMs', '3'],
    ['crossoverHigh', '30000'],
  ] as const
  for (const [index, [field, text]] of entries.entries()) {
    enter(link.rows[index], field, text)
    link.editRow(link.rows[index])
  }
  await settled()
  page.driverGroups = [group('LF', 60, 500), group('HF', 2500, 0)]
  link.followDesign()
  await settled()
  expect([device.crossovers[0].crossoverLow, link.waitingNames()]).toEqual([45, ['LF', 'HF']])
  link.sendWaiting()
  await settled()
  expect(link.waitingNames()).toEqual([])
  // LF takes 60 and 500 from the design over the 45 that was only read, and keeps the typed delay
  // of 3. HF's entry of 30000 came back as 20000, and Send carries that limit into the design.
  expect(page.driverGroups).toMatchObject([
    { crossoverLow: 60, crossoverHigh: 500, delayMs: 3 },
    { crossoverLow: 2500, crossoverHigh: LIMIT_HZ, delayMs: 0 },
  ])
  expect(device.crossovers[1]).toMatchObject({ crossoverLow: 2500, crossoverHigh: LIMIT_HZ })
})

test('at an output that could never be read, a crossover waits for Send as well, and its delay goes out', async () => {
  const { device, transport } = controller(randomFrom(4))
  // One that no other test has read.
  const output = device.crossovers.push({ crossoverLow: 3000, crossoverHigh: 0, crossoverOrder: 4 }) - 1
  device.isReadable = false
  page.driverGroups = Array.from({ length: output + 1 }, (_, i) => ({
    ...group(`Way ${i}`, 1900, 0),
    delayMs: 2,
  }))
  const link = connect(transport)
  const held = () => [device.crossovers[output].crossoverLow, device.delays[output]]
  link.syncFromDriverGroup(output)
  await settled()
  // The delay goes out alone; 3000 stays because nothing could tell whether 1900 would take a
  // high-pass away.
  expect(held()).toEqual([3000, 2])
  expect(link.rows[output].status).toEqual({
    text: expect.stringMatching(/tidak terbaca.*1900 Hz/),
    tone: 'warn',
  })
  link.sendWaiting()
  await settled()
  expect([...held(), link.rows[output].status.text]).toEqual([1900, 2, 'APPLIED'])
})
