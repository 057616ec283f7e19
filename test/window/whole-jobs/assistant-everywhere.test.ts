/*
 * Has a scripted model do one job across the views, and checks that tools, page and tables agree
 * on the result. The provider starts first because the design server needs its URL, and the window
 * then loads from that server. `ask` scripts a reply with tool calls, sends a message in the chat
 * and takes the tools' results from the request that follows. The test compares those with the
 * page's globals and tables, then undoes step by step until `cabinet` gives what it gave at the
 * start.
 */
import { afterAll, expect, test } from 'vitest'
import { type ScriptedReply, startScriptedProvider } from '../../scripted-provider'
import { openWindow } from '../open-window'
import { startDesignServer } from '../workstation'
import { PATIENT, userOf } from './user'

const provider = await startScriptedProvider()
const server = await startDesignServer({ QUORSEL_AI_URL: provider.url })
const { window, close } = await openWindow({ address: server.address })
// The window closes ahead of the servers it talks to, and these stop even if closing it fails.
afterAll(() => close().finally(() => Promise.all([server.stop(), provider.stop()])))
const { read, soon, sees, show } = userOf(window)

/** One turn whose model makes these calls; their results as the provider gets them. */
async function ask(...calls: NonNullable<ScriptedReply['calls']>): Promise<string[]> {
  provider.script({ calls })
  await window.fill('#chatInput', 'Please')
  await window.keyboard.press('Enter')
  // A turn takes two requests: the first is answered with the calls, the second brings their
  // results. The count has to start anew with each script, since every turn waits for 2.
  await expect.poll(() => provider.requests.length, PATIENT).toBe(2)
  await sees('#chatMsgs .chat-bubble >> nth=-1').toBe('OK')
  // The results are the last messages of the second request, one for each call and in the same
  // order.
  const results = provider.requests[1].body.messages.slice(-calls.length).map(({ content }) => content ?? '')
  // Comparing the failed results with an empty list puts their texts into the test's report.
  expect(results.filter(result => result.startsWith('Error'))).toEqual([])
  return results
}

/**
 * The chat is left out because it grows with each turn and undo doesn't shorten it. The tables are
 * taken as text, so a view that missed an undo shows up as well.
 */
const cabinet = () =>
  read(`[(({ meta, chatHistory, ...design }) => JSON.parse(JSON.stringify(design)))(serializeProjectState()),
    simData.metrics, document.querySelector('aside:has(#cutListBody)').textContent, bomPreview.textContent]`)

test('the assistant changes box, interior, groups and array, reads what the views show, and undoes the cabinet', async () => {
  await window.request.post(`${server.address}api/settings/api-key`, { data: { apiKey: 'sk-scripted' } })
  await show('ai')
  const atStart = await cabinet()
  const driver = await read('newDriverGroup().driver')

  const [, , , single] = await ask(
    ['set_dimensions', { W: 420, H: 700 }],
    ['set_box', { volume: 90 }],
    ['add_designer_element', { elementType: 'h_brace', ny: 0.15 }],
    ['get_design_state'],
  )
  // Two braces of 384 × 364 × 18 mm, less their holes.
  await soon('simData.metrics.boxVolume').toBeCloseTo(85.1, 0)
  expect(JSON.parse(single).simulationResults.F3_Hz).toBe(await read('simData.metrics.f3'))
  // The outer 420 × 700 mm less 18 mm of wood on both sides: 420 − 36 = 384 and 700 − 36 = 664.
  await sees('#cutListBody').toContain('384 × 664')
  await sees('#bomPreview').toMatch(/H-Brace\s*2\s*384 × 364/)

  const groups = [
    { label: 'LF', driver, boxType: 'ported', volume: 60, tuningFreq: 40, crossoverHigh: 800 },
    { label: 'MF', band: 'mid', driver, boxType: 'sealed', volume: 15, crossoverLow: 800 },
  ]
  const [, , venue] = await ask(
    ['set_driver_groups', { groups }],
    ['set_array_speaker', { name: 'Array kiri', model: 'quorsel', gainDb: -3 }],
    ['get_array3d_state'],
  )
  // The figures of the groups are read once the status is current, or they could belong to the
  // design before.
  await soon('__mwResultStatus').toBe('current')
  const most = await read<number>('multiwayData.metrics.combinedMaxSPL_dB')
  expect(venue).toContain(`Quorsel (project aktif, ${most.toFixed(0)}dB)`)
  expect(await window.locator('.mw-group-card').count()).toBe(2)

  const undo = window.locator('#aiUndoBtn')
  // The height of the stack is read once, and the loop then counts down with it. Waiting after
  // each click keeps the next one from coming before the last undo is done.
  for (let left = await read<number>('__aiUndoStack.length'); left > 0; left--) {
    await undo.click()
    await soon('__aiUndoStack.length').toBe(left - 1)
  }
  // The figures are calculated anew after the last undo, so the comparison is repeated until they
  // have caught up.
  await expect.poll(cabinet).toEqual(atStart)
  // The venue is no part of a project: it has its own undo, and hangs whatever cabinet is being designed.
  await soon('Array3D.getState().speakers[0]').toMatchObject({
    gainDb: -3,
    modelLabel: `Quorsel (project aktif, ${(await read<number>('simData.metrics.maxSPL')).toFixed(0)}dB)`,
  })
})
