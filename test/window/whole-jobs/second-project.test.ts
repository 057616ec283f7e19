import { afterAll, expect, test } from 'vitest'
import { exampleGroup } from '../../../app/multiway/groups/example-group'
import { framesPass, hasSettled, hasStarted, openWindow } from '../open-window'
import { PATIENT, userOf, WHOLE_JOB_MS } from './user'

const { window, underWay, close } = await openWindow()
afterAll(close)
const { read } = userOf(window)

interface Project {
  fields: Record<string, string>
  multiWay: object
  [member: string]: unknown
}

const plain = await read<Project>('JSON.parse(JSON.stringify(serializeProjectState()))')
const projects: Record<string, Project> = {
  subwoofer: {
    ...plain,
    meta: { projectId: 'p-1' },
    fields: {
      ...plain.fields,
      ...{ Sd: '855', boxVolume: '130', tuningFreq: '35', portDiam: '15', boxW: '500', boxH: '700' },
      ...{ boxShape: 'trapezoid', basketIn: '15', driverPreset: 'bc_15sw115', projName: 'Sub A' },
      ...{ finishType: 'doff', chkBitumen: 'true', mountType: 'pole' },
    },
  },
  'driver groups': {
    ...plain,
    meta: { projectId: 'p-2' },
    fields: { ...plain.fields, boxW: '450', boxH: '900', mwTargetSPL: '128' },
    designerElements: [],
    multiWay: {
      enabled: true,
      groups: [
        exampleGroup({ id: 'grp-1', label: 'LF', portLengthMm: 120, crossoverHigh: 900 }),
        exampleGroup({ id: 'grp-2', label: 'HF', boxType: 'sealed', volume: 5, crossoverLow: 900 }),
      ],
    },
  },
  'a duct path': {
    ...plain,
    meta: { projectId: 'p-3' },
    fields: { ...plain.fields, boxType: 'network' },
    networkSegments: [
      { type: 'chamber', volume: 30 },
      { type: 'duct', length: 400, areaStart: 90, areaEnd: 120, turnAngle: 90, fill: 'none' },
    ],
  },
}

/** What the rails and the shown view say and draw. A 3-D canvas can't be read after its frame. */
const LOOK = `(() => {
  const seen = {}
  for (const part of document.querySelectorAll('#leftPanel, #rightPanel, .view.active')) {
    for (const section of part.querySelectorAll('.acc-block')) section.classList.add('open')
    seen[part.id] = part.innerText
    for (const field of part.querySelectorAll('input, select, textarea')) {
      if (!field.closest('[hidden]')) seen[field.id || field.name] = field.type === 'checkbox' ? field.checked : field.value
    }
    for (const canvas of part.querySelectorAll('canvas')) {
      if (!canvas.checkVisibility() || !canvas.getContext('2d')) continue
      let sum = 0
      for (const sign of canvas.toDataURL()) sum = (31 * sum + sign.charCodeAt(0)) % 1e9
      seen[canvas.id] = sum
    }
  }
  return seen
})()`

/** All published data but counters, charts (their canvases are compared) and what the venue derives when it is shown. */
const RECORDS = `(() => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  const own = new Set(Object.getOwnPropertyNames(frame.contentWindow))
  frame.remove()
  const others = /^(__simCallSeq|_groupIdCounter|_elIdCounter|__arrLastState|charts|\\w+Chart|Array3D|Meas)$/
  const flat = (_, value) => (value instanceof Set || value instanceof Map ? [...value] : value)
  const records = {}
  for (const name of Object.getOwnPropertyNames(globalThis)) {
    if (own.has(name) || others.test(name) || typeof globalThis[name] === 'function') continue
    records[name] = JSON.stringify(globalThis[name], flat)
  }
  return records
})()`

type Seen = Record<string, unknown>

const IS_DUE = `Boolean(simTimer || _mwSimTimer) || statusPill.textContent.includes('Simulating') ||
  (isMultiWayActive() && __mwResultStatus !== 'current')`

/** Every result is the design's own, no answer is on its way, and two looks are alike. */
async function settled(expression: string): Promise<Seen> {
  let last: Seen = {}
  const isSettled = async () => {
    const former = last
    const wasQuiet = underWay.size === 0
    // A chart takes the size of the place that it has come to.
    await framesPass(window)
    // Asked with the look itself: a result that comes right after it would make a former design's figures count.
    const [isDue, seen] = await read<[boolean, Seen]>(`[${IS_DUE}, ${expression}]`)
    last = seen
    return !isDue && wasQuiet && underWay.size === 0 && JSON.stringify(former) === JSON.stringify(last)
  }
  await expect.poll(isSettled, { ...PATIENT, interval: 250 }).toBe(true)
  return last
}

async function openedAndSeen(project: Project): Promise<Record<string, Seen>> {
  await read(`applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify(project))}]))`)
  const views: Record<string, Seen> = {}
  for (const view of ['reverse', 'simulation', 'designer', 'internal', 'drawings']) {
    await read(`switchView('${view}')`)
    // The view's own refresh comes 80 ms after it is shown. A chart that it brings back is fitted 60 ms later.
    for (const ms of [80, 60]) await read(`new Promise(due => setTimeout(due, ${ms}))`)
    views[view] = await settled(LOOK)
  }
  return { ...views, records: await settled(RECORDS) }
}

/** Another driver with entries of its own, Reverse in both modes, a path that is left, the groups' mode, and parts not yet placed. */
const WORK = `(async () => {
  const enter = (id, value) => {
    const field = document.getElementById(id)
    if (field.type === 'checkbox') field.checked = value
    else field.value = value
    for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }))
  }
  enter('driverPreset', 'dayton_um18')
  const entries = {
    ...{ basketIn: 18, portLengthMm: 200, driverFacing: 90, finishType: 'gloss', cornerProt: 'none', grilleType: 'none' },
    ...{ mountType: 'wall', xoverType: 'bw3', xoverFreq: 80, projName: 'Former', designerName: 'X', drawScale: 20 },
    ...{ chkXover: true, chkFeet: false, boxType: 'network' },
  }
  for (const [id, value] of Object.entries(entries)) enter(id, value)
  await runSimulation()
  switchView('reverse')
  initReverseDesigner()
  applyTargetPreset('sealed_tight')
  enter('mwEnabled', true)
  await simulateMultiway()
  initReverseDesigner()
  for (const [id, watts] of Object.entries({ mwTargetSPL: 140, mwTargetMarginDB: 6, mwAmpPowerW: 900 })) enter(id, watts)
  applyAmpPreset('TARVEX3')
  enter('mwEnabled', false)
  vState.front.addMode = 'port'
  vState.plan.polyDrawActive = true
})()`

test(
  'a window that was worked in shows an opened project as a new window does',
  async () => {
    const fresh: Record<string, Record<string, Seen>> = {}
    for (const [name, project] of Object.entries(projects)) {
      await window.reload()
      await hasStarted(window)
      await hasSettled(window)
      fresh[name] = await openedAndSeen(project)
    }
    await read(WORK)
    for (const [name, project] of Object.entries(projects)) {
      const used = await openedAndSeen(project)
      for (const view of Object.keys(used)) expect(used[view], `${name}: ${view}`).toEqual(fresh[name][view])
    }
  },
  WHOLE_JOB_MS,
)
