/*
 * Drives the assistant in a live page while a scripted provider plays the model. A test queues
 * replies, sends a message, then reads the outcome from the requests the provider got, the chat
 * history, the visible bubbles, or the form and the page's globals. One window, one server and one
 * provider serve all tests, which run in order, and the project taken at the start is loaded again
 * before each test but the keyless one. The stored API key, the answer to dialogs and localStorage
 * are not reset by that, so the keyless test stands first and the others put back what they
 * switch.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import { DEFAULT_DRIVER as driver } from '../../app/design/default-driver'
import type { ChatMessage } from '../../contract/assistant/chat'
import { AI_TOOLS } from '../../contract/assistant/tools'
import { held, type ScriptedReply, startScriptedProvider } from '../scripted-provider'
import { openWindow } from './open-window'
import { startDesignServer } from './workstation'

/**
 * The order is fixed: the design server needs the provider's address as its AI endpoint, and the
 * window needs the address of the design server.
 */
const provider = await startScriptedProvider()
const server = await startDesignServer({ QUORSEL_AI_URL: provider.url })
const { window, errors, close } = await openWindow({ address: server.address })
/** What was asked, and what is answered. */
const asked = { questions: [] as string[], answer: true }
// Once a dialog listener is registered, Playwright leaves the page blocked until the dialog is
// accepted or dismissed, so both branches have to settle it. The answer stays as the last test
// left it.
window.on('dialog', dialog => {
  asked.questions.push(dialog.message())
  return asked.answer ? dialog.accept() : dialog.dismiss()
})
await window.evaluate("switchView('ai')")
/**
 * Taken before any test has touched the design, so that each reload leads back to the same values,
 * among them a volume of 60, an Fs of 40 and the elements driver, port and h_brace.
 */
const firstProject = await window.evaluate<string>('JSON.stringify(serializeProjectState())')

// Stopped in reverse order of the start, so that neither the window nor the design server outlives
// what it talks to.
afterAll(async () => {
  await close()
  await server.stop()
  provider.stop()
})

/**
 * The project is already JSON text; the second JSON.stringify turns it into a quoted string
 * literal that can stand inside the evaluated source. The loader gets an object shaped like a file
 * input.
 */
const openFirstProject = () =>
  window.evaluate(`loadProjectFile({ files: [new File([${JSON.stringify(firstProject)}], 'first.json')] })`)

// The name prefix is what exempts the keyless test, so renaming it would give it a key. It also
// has to run before the others, since a posted key stays with the server.
beforeEach(async ({ task }) => {
  if (task.name.startsWith('without a key')) return
  await window.request.post(`${server.address}api/settings/api-key`, { data: { apiKey: 'sk-scripted' } })
  await openFirstProject()
})

/**
 * evaluate hands back a serialized copy, so a history that was read earlier does not change while
 * the talk goes on.
 */
const history = () => window.evaluate<ChatMessage[]>('chatHistory')
const bubbles = () => window.locator('#chatMsgs .chat-bubble').allInnerTexts()
const field = (id: string) => window.locator(`#${id}`).inputValue()
/**
 * The value of the expression is that of sendChat(), and evaluate waits for it when it is a
 * promise. Awaiting send therefore waits for the end of the turn; tests that look into a running
 * turn keep the promise and await it later.
 */
const send = (text: string) => window.evaluate(`chatInput.value = ${JSON.stringify(text)}; sendChat()`)

/** One whole turn. */
async function turn(...script: ScriptedReply[]) {
  // The replies have to be queued before the message goes out, because the request follows at
  // once. When the queue is used up, the provider answers OK, which is how turns with tool calls
  // come to an end.
  provider.script(...script)
  await send('Please')
}

/** A turn whose model makes these calls; their results as the provider gets them. */
async function results(...calls: NonNullable<ScriptedReply['calls']>) {
  // One reply carries all the calls, so the second request, at index 1, is the first to bring
  // their results, one message per call at its end. The index holds because the list of requests
  // begins anew with each script. The check for OK makes sure that the turn ended normally before
  // anything is read.
  await turn({ calls })
  expect((await bubbles()).at(-1)).toBe('OK')
  return provider.requests[1].body.messages.slice(-calls.length).map(({ content }) => content ?? '')
}

/**
 * The state is expected as JSON on the fourth line of a snapshot message, unbroken. A line added
 * above it in the snapshot text makes this parse the wrong one.
 */
const stateIn = ({ content }: ChatMessage) => JSON.parse(content?.split('\n')[3] ?? '')

test('without a key a chip is answered from the local articles', async () => {
  expect((await bubbles())[0]).toMatch(/^Selamat datang di Quorsel Studio AI Assistant/)
  await window.getByRole('button', { name: 'MDF vs Birch?' }).click()
  await expect.poll(async () => (await history()).at(-1)?.content).toContain('**Birch plywood**')
  // An empty list shows that the answer was found without the provider. This also relies on no
  // earlier test having sent a request.
  expect(provider.requests).toEqual([])
})

test('"Generate from Prompt" asks the assistant, and a blank prompt nothing', async () => {
  // Without arguments nothing is queued, so the request gets the plain OK.
  provider.script()
  await window.evaluate("switchView('designer')")
  const generate = window.getByRole('button', { name: 'Generate from Prompt' })
  // The blank prompt is tried first: had it sent anything, an additional bubble and an additional
  // request would stand before the real ones in the lists compared below.
  await window.locator('#quickPrompt').fill('  ')
  await generate.click()
  await window.locator('#quickPrompt').fill(' Subwoofer 12 inch, 35 Hz ')
  await generate.click()
  // slice(1) leaves out the greeting. The text arrives without its outer spaces, so the prompt is
  // trimmed before it is sent.
  await expect.poll(async () => (await bubbles()).slice(1)).toEqual(['Subwoofer 12 inch, 35 Hz', 'OK'])
  expect(await window.locator('#view-ai').isVisible()).toBe(true)
  expect(await field('quickPrompt')).toBe('')
  expect(provider.requests.map(({ body }) => body.messages.at(-1)?.content)).toEqual([
    'Subwoofer 12 inch, 35 Hz',
  ])
})

test('a typed request changes the design, reads its new result, and the button takes it back', async () => {
  // Kept as the reference for three checks: the snapshot sent with the message has this value, the
  // reading after the change lies more than 3 above it, and the last undo leads back to exactly
  // it.
  const before = await window.evaluate<number>('simData.metrics.f3')
  // The first reply makes three calls in one go, the reading last, so that it has to report what
  // the two changes before it have led to. The second reply mixes markup with an HTML tag.
  provider.script(
    {
      text: 'Saya ubah.',
      calls: [
        ['set_box', { volume: 30.2 }],
        ['set_driver_param', { param: 'basketIn', value: 12 }],
        ['get_design_state'],
      ],
    },
    { text: '**Ø** <img src=x> *selesai*\n`F3`' },
  )
  await window.locator('#chatInput').fill(' Kecilkan box ')
  await window.keyboard.press('Enter')
  // Sent by the Enter key, the turn leaves no promise to await, so the roles in the history tell
  // when it is over.
  await expect
    .poll(async () => (await history()).map(({ role }) => role).join(' '))
    .toBe('system user assistant tool tool tool assistant')
  // The two changes share one bubble with a tick each, while the reading adds no line to it. The
  // requested 30.2 is reported as 30.
  expect((await bubbles()).slice(1, 4)).toEqual([
    'Kecilkan box',
    'Saya ubah.',
    '✓ Box: volume=30L\n✓ basketIn → 12',
  ])
  // The tag from the model comes out as escaped text while bold, emphasis, code and the line break
  // become elements; escaping has to come before the markup is converted.
  expect(await window.locator('.chat-bubble').last().innerHTML()).toBe(
    '<strong>Ø</strong> &lt;img src=x&gt; <em>selesai</em><br><code>F3</code>',
  )
  const messages = await history()
  // Message 0 is the snapshot taken before the turn, so it still has the former F3 and no stale
  // mark. Message 5 is the third tool result and must already hold the new simulation.
  const { F3_Hz, stale } = stateIn(messages[0]).simulationResults
  expect([F3_Hz, stale]).toEqual([before, undefined])
  expect(JSON.parse(messages[5].content ?? '').simulationResults.F3_Hz).toBeGreaterThan(before + 3)
  expect(await window.locator('#volLabel').textContent()).toBe('30')

  // Each call is its own undo step, newest first: the first press empties basketIn and leaves the
  // volume at 30, the second restores the volume and hides the button, as no step is left.
  await window.locator('#aiUndoBtn').click()
  await expect.poll(() => field('basketIn')).toBe('')
  expect(await field('boxVolume')).toBe('30')
  await window.locator('#aiUndoBtn').click()
  await window.locator('#aiUndoBtn').waitFor({ state: 'hidden' })
  expect(await window.evaluate('simData.metrics.f3')).toBe(before)
})

test('an undo that would take later work along asks first, and only then', async () => {
  await results(['set_box', { volume: 30 }], ['set_driver_param', { param: 'Fs', value: 50 }])
  asked.questions = []
  // Returns the fields that tell which step was taken back, followed by the number of questions
  // asked so far, which is never reset between the calls.
  const undo = async () => {
    await window.evaluate('manualUndoAiChange()')
    return [await field('boxVolume'), await field('Fs'), await field('projName'), asked.questions.length]
  }
  expect(await undo()).toEqual(['30', '40', 'Speaker Cabinet', 0])
  // The name is changed after the last AI step, so restoring the older snapshot would overwrite
  // it. That is what the question is for.
  await window.evaluate("document.getElementById('projName').value = 'Sub'")
  asked.answer = false
  // Declined, the undo must leave everything: the volume stays at 30 and the name at Sub. Accepted
  // below, the volume returns to 60 and the name is lost with it.
  expect(await undo()).toEqual(['30', '40', 'Sub', 1])
  expect(asked.questions[0]).toContain('sudah diubah lagi')
  asked.answer = true
  expect(await undo()).toEqual(['60', '40', 'Speaker Cabinet', 2])

  // What follows a step by itself, such as dividers between groups, is no work of the user.
  await results(
    ['add_designer_element', { elementType: 'h_brace' }],
    ['set_dimensions', { D: 600 }],
    ['set_driver_groups', { groups }],
    ['set_driver_groups', { groups: groups.slice(0, 1) }],
  )
  // Both simulation timers have to run out first, so that whatever the steps set off by themselves
  // has happened before the undo compares the design with its snapshots.
  await expect.poll(() => window.evaluate('Boolean(simTimer || _mwSimTimer)')).toBe(false)
  // Undoes until the stack is empty; the count of questions staying at 2 proves that none of these
  // steps was taken for the user's own work.
  while (await window.evaluate('__aiUndoStack.length')) await undo()
  expect(asked.questions).toHaveLength(2)
})

test('the model undoes its change and is told not to redo it; a refused snapshot stays', async () => {
  // Fs and the preset show the first change, the height of the brace the second, so the three
  // values tell which of the two is still in place.
  const design = async () => [
    await field('Fs'),
    await field('driverPreset'),
    await window.evaluate("DS.elements.find(({ type }) => type === 'h_brace').ny"),
  ]
  await results(
    ['load_driver_preset', { presetKey: 'bc_10cl51' }],
    ['update_designer_element', { id: 3, ny: 0.3 }],
  )
  expect(await design()).toEqual(['60', 'bc_10cl51', 0.3])
  // The button takes back only the brace, from 0.3 to 0.5. The preset is left for the model's own
  // undo_last_change, which returns Fs from 60 to 40 and tells the model not to redo it.
  await window.evaluate('manualUndoAiChange()')
  expect(await design()).toEqual(['60', 'bc_10cl51', 0.5])
  expect(await results(['undo_last_change'])).toEqual([
    expect.stringMatching(/nothing is to be redone.*dikembalikan/),
  ])
  expect(await design()).toEqual(['40', '', 0.5])
  expect(await results(['undo_last_change'])).toEqual(['Error: Tidak ada perubahan AI untuk di-undo.'])

  // Of 25 snapshots 20 are kept, so index 19 is the newest and the next to be restored. The
  // unknown material makes it one that the restore refuses.
  await window.evaluate(
    "for (let i = 0; i < 25; i++) pushAiUndoSnapshot(); __aiUndoStack[19].fields.material = 'glass'",
  )
  expect(await results(['undo_last_change'])).toEqual([expect.stringMatching(/^Error: Undo gagal/)])
  // Still 20: a snapshot that could not be restored is not taken off the stack.
  expect(await window.evaluate('__aiUndoStack.length')).toBe(20)
})

test('bad calls change nothing and are marked; without permission only reading tools run', async () => {
  // The chat history is blanked because each turn adds to it, and meta is left out as well; what
  // remains is the design that has to stay equal.
  const project = () =>
    window.evaluate('JSON.stringify({ ...serializeProjectState(), meta: 0, chatHistory: 0 })')
  const before = await project()
  // The name constructor is inherited by every plain object, so a mere property lookup would find
  // a tool or a preset of that name. The set_box call joins a valid volume with an invalid type:
  // it must be refused as a whole, which the comparison of projects at the end confirms.
  expect(
    await results(
      ['constructor'],
      ['load_driver_preset', { presetKey: 'constructor' }],
      ['set_box', { volume: 20, boxType: 'vented' }],
      ['set_driver_param', { param: 'settingsApiKeyInput', value: 'x' }],
      ['set_driver_param', { param: 'Fs', value: 'low' }],
      ['add_designer_element', { elementType: 'port', nx: 'left' }],
      ['set_network_segments', '{"segments'],
      ['set_subgrid_spacing', { groupName: 'Sub', spacingZ: 1200 }],
    ),
  ).toEqual(
    [
      'tool tidak dikenal: constructor',
      'preset tidak dikenal',
      '"vented"',
      'param tidak',
      '"low"',
      '"nx"',
      'segments harus',
      '"spacingZ" harus berupa angka dalam meter',
    ].map(text => expect.stringMatching(`^Error: .*${text}`)),
  )
  // The bubble before the final OK has to consist of exactly eight failed lines, one per call.
  expect((await bubbles()).at(-2)).toMatch(/^(✗ Error: .*\n?){8}$/)

  // The stack is emptied here so that its being empty at the end shows that a skipped call leaves
  // no undo step behind.
  await window.evaluate('settingsAiCanEdit.checked = false; __aiUndoStack = []')
  await results(['set_box', { volume: 20 }], ['calculate_max_spl'])
  // Switched back on before the checks below, so that a failing one does not leave editing
  // disabled for the tests that follow.
  await window.evaluate('settingsAiCanEdit.checked = true')
  expect((await bubbles()).at(-2)).toMatch(
    /^⚠ Skipped — user disabled AI design editing in Settings.\n✓ Max SPL/,
  )
  expect([await project(), await window.evaluate('__aiUndoStack')]).toEqual([before, []])
})

test("a design that can't be simulated doesn't pass for one with the former result", async () => {
  // The first two answers only prepare the case, an Fs of 0 being what cannot be simulated. The
  // remaining ones all have to carry the warning except the last, the deletion in the venue, which
  // pop() takes out first.
  const [, , ...answers] = await results(
    ['add_array_speaker', { model: 'quorsel', name: 'Q' }],
    ['set_driver_param', { param: 'Fs', value: 0 }],
    ['get_design_state'],
    ['get_simulation_curve'],
    ['calculate_max_spl'],
    ['calculate_room_spl', { volume_m3: 50 }],
    ['simulate_whatif', { driverOverrides: { Fs: 40 } }],
    ['get_array3d_state'],
    ['delete_array_speaker', { name: 'Q' }],
  )
  expect(answers.pop()).not.toContain('GAGAL')
  for (const answer of answers) expect(answer).toContain('GAGAL disimulasikan')
})

test('a message right after an edit tells that the result is still the former one', async () => {
  provider.script()
  // All in one evaluated script, so no timer can run in between and finish a simulation. Setting
  // value by script fires no input event either, so the snapshot has to notice the difference by
  // itself.
  await window.evaluate("Fs.value = '44'; chatInput.value = 'Now?'; sendChat()")
  expect(stateIn((await history())[0]).simulationResults.stale).toContain('belum selesai disimulasikan')
})

test('what a tool did not do stands behind no tick, and is said', async () => {
  // The volume as it stands is sent back to set_box, which makes the call valid but without
  // effect.
  const volume = Number(await field('boxVolume'))
  const answers = await results(
    ['delete_designer_element', { id: 999 }],
    ['set_box', { volume }],
    ['set_array_room', {}],
    ['simulate_whatif', { driverOverrides: { Fs: -1 } }],
    ['set_driver_groups', { groups: [{ ...groups[0], volume: -1 }] }],
  )
  // The first three did nothing and say so. The what-if has no check of its own here; like the
  // others it is covered by the absence of any tick in the bubble.
  for (const answer of answers.slice(0, 3)) expect(answer).toContain('(Tidak ada yang berubah.)')
  expect(answers[4]).toMatch(/^Multi-way system GAGAL/)
  expect((await bubbles()).at(-2)).not.toContain('✓')
})

test('↩ leaves the venue to its own undo, and the cabinet as the user has made it since', async () => {
  // Leaves only the steps of this test for the button. It meets them newest first: the venue
  // change, then the refused set_box.
  await window.evaluate('__aiUndoStack = []')
  await results(['set_box', { volume: 'big' }], ['set_array_speaker', { name: 'Array kiri', gainDb: -3 }])
  await window.evaluate("switchView('designer')")
  // Typed by the user after both steps. Neither press may bring back the older Fs, so 55 has to
  // survive to the end.
  await window.locator('#Fs').fill('55')
  await window.evaluate("switchView('ai')")
  await window.locator('#aiUndoBtn').click()
  await expect.poll(() => window.locator('#toast').textContent()).toMatch(/^⚠ .*Undo di view Array/)
  await window.locator('#aiUndoBtn').click()
  await expect.poll(() => window.locator('#toast').textContent()).toMatch(/^⚠ .*tidak mengubah apa pun/)
  expect(await window.locator('#aiUndoBtn').isVisible()).toBe(false)
  expect(await field('Fs')).toBe('55')
  // The elements are evaluated from left to right: the gain is read while the change is still in
  // place, and only then does the venue's own undo report that it had something to take back.
  expect(await window.evaluate('[Array3D.getState().speakers[0].gainDb, Array3D.undo()]')).toEqual([-3, true])
})

test('a long talk takes along only the newest snapshot and what tools have changed', async () => {
  const readings: ScriptedReply = {
    text: 'I look.',
    calls: [['get_design_state'], ['set_box', { volume: 70 }], ['list_driver_presets']],
  }
  // Makes three requests: the calls, the reply cut off by its length, and the continuation, whose
  // last message tells the model about the cut.
  await turn(readings, { text: 'Half', finish: 'length' })
  const own = provider.requests[2].body.messages
  expect(own.at(-1)?.content).toContain('cut off')
  // Within their own turn the readings are kept in full; they are replaced only in the requests of
  // later turns.
  expect(own.filter(({ content }) => content?.includes('out of date, call again'))).toEqual([])

  const lengths: number[] = []
  // Only the first request of each turn is measured, so the lengths compare what the talk so far
  // costs before new tool results join in.
  for (let question = 2; question <= 4; question++) {
    await turn(readings)
    lengths.push(JSON.stringify(provider.requests[0].body.messages).length)
  }
  const { messages } = provider.requests[0].body
  // The first system message is set aside. Of the snapshots only one may remain, directly before
  // the user's message, although several turns have passed.
  const [, ...snapshots] = messages.filter(({ role }) => role === 'system')
  expect(snapshots).toEqual([messages.at(-2)])
  expect(stateIn(snapshots[0]).box.volume).toBeCloseTo(await window.evaluate('getBox().volume'))
  const answers = messages.filter(({ role }) => role === 'tool').map(({ content }) => content)
  // Both readings of the first turn are replaced by a note, while the answer of set_box stays,
  // since it records a change.
  expect(answers.slice(0, 3)).toEqual([
    'out of date, call again',
    'Box: volume=70L',
    'out of date, call again',
  ])
  // Growth from question 2 to question 4, in characters: two further turns may add less than 2000
  // together, which old snapshots or readings kept in full would exceed.
  expect(lengths[2] - lengths[0]).toBeLessThan(2000)
})

// Each row holds a name, the overrides for the what-if, the tool call meant to do the same for
// real, and for the slot a text that both answers must contain: a width of 30 cm and a diameter of
// 12 give 300×120mm.
test.each<[string, object, [keyof typeof AI_TOOLS, object], string?]>([
  ['the volume', { boxOverrides: { volume: 140 } }, ['set_box', { volume: 140 }]],
  ['the tuning', { boxOverrides: { tuningFreq: 35.2 } }, ['set_box', { tuningFreq: 35.2 }]],
  ['the height of a slot', { portOverrides: { diameter: 12 } }, ['set_port', { diameter: 12 }], '300×120mm'],
  ['the length', { portOverrides: { lengthMm: 250 } }, ['set_port', { lengthMm: 250 }]],
  ['the count', { portOverrides: { count: 2 } }, ['set_port', { count: 2 }]],
  ['the lining', { dimensionOverrides: { damping: 'wool' } }, ['set_material', { damping: 'wool' }]],
  [
    'the walls',
    { dimensionOverrides: { W: 700, wallThick: 30 } },
    ['set_dimensions', { W: 700, wallThick: 30 }],
  ],
])('a what-if promises %s that its tool makes', async (_, overrides, making, named = '') => {
  // Gives all rows the same slot and length to start from, so that the diameter acts as the height
  // of a slot.
  await window.evaluate("slotPortW.value = '30'; portDiam.value = '6'; portLengthMm.value = '200'")
  // The prediction is asked first, then the change is made, then an empty what-if reads the
  // figures as they are now.
  const answers = await results(['simulate_whatif', overrides], making, ['simulate_whatif', {}])
  // Takes each figure's name with the value behind the arrow, the predicted one. The next line
  // takes the value before the arrow, the current one. Had the prediction read F3: 40 Hz → 45 Hz,
  // the empty what-if would have to begin with F3: 45 Hz.
  const promised = [...answers[0].matchAll(/^- (.*): .*→ (\S+)/gm)].map(([, ...figure]) => figure)
  const made = [...answers[2].matchAll(/^- (.*?): (\S+)/gm)].map(([, ...figure]) => figure)
  expect(promised).toEqual(made)
  for (const answer of answers.slice(0, 2)) expect(answer).toContain(named)
})

test('a divider that the chamber model accepts is reported as dividing the box', async () => {
  await window.evaluate("DS.elements[0].chamberId = 'chamber-a'")
  // The port and the brace go first, because a brace in the way of the divider keeps it from
  // dividing the box, as the steps for the interior show.
  const [, added] = await results(
    ['delete_designer_elements', { ids: [2, 3] }],
    ['add_designer_element', { elementType: 'v_shelf', role: 'acoustic_divider' }],
  )
  expect(added).toContain('(box sekarang benar-benar terbagi jadi Chamber A/B independen, lihat')
})

test('an undo back to a box of impossible size restores the whole project', async () => {
  // The undo takes back only the groups, so it has to return to a project with W at -5 and H at 0.
  // The element list shows that the markers and dividers of the groups are gone too.
  await results(['set_dimensions', { W: -5, H: 0 }], ['set_driver_groups', { groups }], ['undo_last_change'])
  expect(await window.evaluate('DS.elements.map(({ type }) => type)')).toEqual(['driver', 'port', 'h_brace'])
  expect(await window.locator('#toast').textContent()).toContain('Project dimuat')
})

test('a reply grows line by line, and a failure replaces all of it', async () => {
  const { pause, release } = held()
  // The first reply stops in the middle of an emphasis and is then cut. The second is complete and
  // contains an empty line, which has to survive as two breaks.
  provider.script({ text: '**A**\nB *c', pause, ending: 'cut' }, { text: '**A**\n\nB *c*\n' })
  // Not awaited, because the turn cannot end before release() is called.
  const failing = send('First')
  // The finished line is already formatted, while the open asterisk in the unfinished one is shown
  // as it is.
  await expect.poll(() => window.locator('.typing').allInnerTexts()).toEqual(['A\nB *c'])
  release()
  await failing
  expect((await bubbles()).at(-1)).toMatch(/^⚠️ Connection error/)
  await send('Second')
  expect(await window.locator('.chat-bubble').last().innerHTML()).toBe(
    '<strong>A</strong><br><br>B <em>c</em><br>',
  )
})

test('a reply that comes while another view is shown is in sight on return', async () => {
  // Sixty lines make the chat taller than its pane, so that the newest bubble is out of sight
  // unless the view scrolls to it.
  await turn({ text: Array(60).fill('Baris').join('\n') })
  await window.evaluate("switchView('designer')")
  await turn({ text: 'Terbaru' })
  await window.evaluate("switchView('ai')")
  const newest = window.locator('.chat-bubble', { hasText: 'Terbaru' })
  // Compares the edges of the bubble with those of the pane: both values are true only when the
  // bubble is entirely in view.
  const distance = () =>
    newest.evaluate(bubble => {
      const [row, pane] = [bubble, bubble.closest('#chatMsgs')!].map(part => part.getBoundingClientRect())
      return [row.top >= pane.top, row.bottom <= pane.bottom]
    })
  await expect.poll(distance).toEqual([true, true])
})

test('a turn makes the limit plus one requests, cut replies included', async () => {
  // With a limit of 1 a turn may make two requests. The first turn spends them on a cut reply and
  // a reading, the second in the opposite order, and the closing text differs by which came last.
  await window.evaluate("localStorage.quorsel_ai_max_rounds = '1'")
  const reading: ScriptedReply = { calls: [['get_design_state']] }
  const cut = { text: 'Half', finish: 'length' }
  await turn(cut, reading)
  expect(provider.requests.map(({ body }) => body.messages.at(-1)?.content)).toEqual([
    'Please',
    expect.stringContaining('cut off'),
  ])
  expect((await bubbles()).at(-1)).toMatch(/^\(Berhenti setelah 1 langkah/)
  await turn(reading, cut)
  expect((await bubbles()).at(-1)).toMatch(/^\(Terpotong .* 1 langkah/)
  // localStorage outlasts this test, and a limit of 1 would stop the later turns that need more
  // requests.
  await window.evaluate("localStorage.removeItem('quorsel_ai_max_rounds')")
})

test('a failure shows its text, early or late, and the next turn works', async () => {
  await turn({ status: 402 })
  await turn({ text: 'Half', ending: 'cut' })
  await turn()
  // Dropping the user's bubbles and the greeting leaves one outcome per turn: a refusal before any
  // text, a break after some of it, and a normal reply, which shows that the failures block
  // nothing.
  expect((await bubbles()).filter(text => text !== 'Please').slice(1)).toEqual([
    expect.stringMatching(/^⚠️ Connection error: Saldo/),
    expect.stringMatching(/^⚠️ Connection error: .*terputus/),
    'OK',
  ])
  // Exactly one page error is allowed. The provider's 402 reaches the window as a 502 from the
  // server between them, and the broken reply adds none. As the list is emptied only here, errors
  // from earlier tests would show up as well.
  expect(errors.splice(0)).toEqual([expect.stringContaining('502')])
})

test('a message sent during a turn waits, and takes its snapshot afterwards', async () => {
  const { pause, release } = held()
  // The reply is held with its change still to come, so the second message is certain to be sent
  // while the first turn runs.
  provider.script({ text: 'Wait', pause, calls: [['set_box', { volume: 100 }]] })
  const turns = [send('First'), send('Second')]
  await expect.poll(() => window.locator('.typing').allInnerTexts()).toEqual(['Wait'])
  expect(await window.locator('#chatWaiting .chat-bubble').innerText()).toBe('Second')
  release()
  await Promise.all(turns)
  const messages = await history()
  expect(messages.map(({ role }) => role).join(' ')).toBe(
    'system user assistant tool assistant system user assistant',
  )
  // Messages 0 and 5 are the snapshots of the two turns. The second is taken when its turn begins,
  // not when the message was typed, so it already has the volume of 100: 40 more than the former
  // 60.
  const [first, second] = [messages[0], messages[5]].map(stateIn)
  expect(second.box.volume - first.box.volume).toBeCloseTo(40)
  expect(second.simulationResults.F3_Hz).toBeLessThan(first.simulationResults.F3_Hz)
})

/** Declined first, which leaves the talk and its running turn. */
async function clearChat(): Promise<void> {
  // Two messages, the snapshot and the question, and one bubble still being written.
  const state = async () => [(await history()).length, await window.locator('.typing').count()]
  for (const answer of [false, true]) {
    Object.assign(asked, { answer, questions: [] })
    // On the second pass this check proves that declining has neither emptied the talk nor stopped
    // the turn. The loop ends with answer set to true, as the tests after it need.
    expect(await state()).toEqual([2, 1])
    await window.getByRole('button', { name: 'Clear Chat' }).click()
    expect(asked.questions).toEqual([expect.stringContaining('Hapus 2 pesan')])
  }
}

test.each([
  ['Clear Chat', clearChat],
  ['opening a project', openFirstProject],
])('%s ends the running turn and the waiting one', async (_, end) => {
  // The pause is never released, so only the action under test can end the turn.
  provider.script({ text: 'Wait', pause: held().pause, calls: [['set_box', { volume: 100 }]] })
  const turns = [send('First'), send('Second')]
  await expect.poll(() => window.locator('.typing').allInnerTexts()).toEqual(['Wait'])
  await end()
  await Promise.all(turns)
  // A single entry means that the waiting message never reached the provider.
  expect(await Promise.all(provider.requests.map(({ closed }) => closed))).toEqual([false])
  expect([await history(), await window.locator('.chat-bubble').count()]).toEqual([[], 1])
})

/**
 * A string is looked for anywhere in the answer, a RegExp is matched as it stands. The lists below
 * are sequences: a step may rely on ids, names or values left by the ones before it, so a new step
 * can disturb later ones.
 */
type Step = [tool: keyof typeof AI_TOOLS, args: object, result: string | RegExp]

/**
 * Two groups that meet at a crossover of 800. MF names no volume, so applying it yields the
 * default of 20, which a later test uses to tell a replaced group from an edited one.
 */
const groups = [
  { label: 'LF', driver, boxType: 'ported', volume: 30, tuningFreq: 42, crossoverHigh: 800 },
  {
    label: 'MF',
    band: 'mid',
    driver,
    crossoverLow: 800,
    acousticOffset: 150,
    internal: { segments: [{ type: 'chamber', volume: 9 }] },
  },
]
/**
 * The name that add_sub_group is expected to assign; the steps after it address the group by this
 * name.
 */
const groupName = 'Sub Array 1'

// biome-ignore format: one line per call
const JOBS: Record<string, Step[]> = {
  'the single driver': [
    ['list_driver_presets', {}, '"bc_10cl51":{"Fs":60'],
    ['simulate_whatif', { groups: [] }, /F3: (\d+) Hz → \1 Hz \(\+0 Hz\).*Qtc: 0.000 → 0.000 \(\+0.000\)/s],
    ['simulate_whatif', { driverOverrides: { Mms: 85 }, boxOverrides: { type: 'sealed', volume: 30 } }, /Qtc: 0.000 → 0.7.*→ (28\.\d) L \(-.*⚠ Volume 30 L dihitung seperti set_box: \1 L/s],
    ['simulate_whatif', { driverOverrides: { Mms: 125 } }, /\(\+0 Hz\).*⚠ Fs, Qes, Qms, Vas, Re and Sd lead/s],
    ['simulate_whatif', { boxOverrides: { boxVolume: 30 } }, 'varian ini tidak mengubah apa pun'],
    ['simulate_whatif', { driverOverrides: { Fs: -1 } }, /^What-if simulation gagal: /],
    ['load_driver_preset', { presetKey: 'jbl_2206h' }, 'Driver preset dimuat: JBL 2206H'],
    ['set_driver_param', { param: 'Pe', value: 500 }, 'Pe → 500'],
    ['set_driver_param', { param: 'Fs', value: null }, 'Fs → null'],
    ['set_box', { boxType: 'ported', volume: 1000, tuningFreq: 35, alignment: 'qb3' }, 'Box: type=ported, volume=600L, Fb=35Hz, alignment=qb3'],
    ['set_dimensions', { W: 400, H: 700, D: 500, wallThick: 15 }, 'Dimensi: W=400mm, H=700mm, D=500mm, wall=15mm'],
    ['set_material', { material: 'birch', bracing: 'x', massLoadingKgM2: 2 }, 'Material: material=birch, bracing=x, mass-loading=2kg/m²'],
    ['set_box_shape', { shape: 'tapered', tiltDeg: 5, taperDeg: 6 }, /^Bentuk box: tapered \(taper 6°\)$/],
    ['set_port', { diameter: 10, count: 2, lengthMm: 200 }, 'Port: Ø=10cm, count=2, L=200mm (aktual)'],
    ['get_design_state', {}, /"Fs":55.*lebih kecil.*"lengthMm_actual":200.*"derivedFb"/],
    ['get_simulation_curve', {}, '"mode":"single-driver"'],
    ['calculate_max_spl', { targetSPLdB: 100 }, /Pe=500W.*vs target 100dB: \+/s],
    ['calculate_room_spl', { volume_m3: 100 }, '"roomGain_dB":8.63'],
    ['set_network_segments', { segments: [{ type: 'horn' }, { type: 'duct', areaStart: 40 }] }, '2 segmen (chamber → duct)'],
    ['get_design_state', {}, /"type":"network".*"volume":5},\{"type":"duct","length":300,"areaStart":40,"areaEnd":40/],
    ['set_box', { boxType: 'ported' }, /^Box: type=ported\n\n⚠ Yang disimulasikan tetap jalur duct dan chamber/],
  ],
  'the interior': [
    ['add_designer_element', { elementType: 'port' }, 'port @ (0.72, 0.25, 0.00) — id:4'],
    ['add_designer_element', { elementType: 'port' }, 'id:5'],
    ['add_designer_element', { elementType: 'v_shelf', axis: 'transverse', role: 'acoustic_divider' }, /0.33\) sebagai ACOUSTIC DIVIDER \(⚠ BRACE_CROSSES_DIVIDER.*#3.*TIDAK membagi/],
    ['get_design_state', {}, '"chamberError":"BRACE_CROSSES_DIVIDER'],
    ['update_designer_element', { id: 6, spanNxEnd: 1.4, notDriverHole: true, dryRun: true }, /"wouldChange":\["spanNxEnd","notDriverHole"\].*1\.4/],
    ['update_designer_element', { id: 6, angleDeg: 9 }, 'Error: angleDeg elemen id:6 saat ini 0°'],
    ['update_designer_element', { id: 6, role: 3 }, "Error: role harus 'structural' atau 'acoustic_divider', dapat: 3."],
    ['update_designer_element', { id: 6, label: 'Wall', nz: 0.6 }, 'v_shelf "Wall" (id:6) — field diubah: nz, label.'],
    ['get_designer_layout', {}, /"tag":"Wall #6".*"spanNx":\[0,1\].*"overlapWarnings":\["/],
    ['export_design_report', {}, /6 elemen, [1-9]\d* warning aktif/],
    ['delete_designer_element', { id: 1 }, '(driver) tidak bisa dihapus'],
    ['delete_designer_element', { id: 6 }, 'Elemen dihapus: v_shelf "Wall" @ (0.50, 0.50, 0.60) (id:6)'],
    ['delete_designer_elements', { ids: [5, 5, 999] }, 'Dihapus 1/3: port "Port" (id:5). Dilewati: id:5 (tidak ditemukan), id:999'],
  ],
  'driver groups': [
    ['simulate_whatif', { groups }, /Bands: — → 2\n.*Belum ada hasil Multi-Way live/s],
    ['sweep_cardioid_delay', { groups, targetLabel: 'MF', delayValues: [0, 1] }, '- delay=1ms'],
    ['set_driver_groups', { groups: [groups[0]] }, /: 1 marker driver per grup\.$/],
    ['set_driver_groups', { groups }, /^Multi-way system diset: 2 grup \(LF, MF\).*sekat pembatas otomatis/],
    ['set_material', { damping: 'wool' }, 'damping=wool'],
    ['simulate_whatif', { groups: [groups[0], { ...groups[1], label: 'X' }] }, /F3: (\d+) Hz → \1 Hz .*- LF: .*\(\+0.0 dB\)\n- X: — dB/s],
    ['get_design_state', {}, /"internal":\{"segments".*BELUM punya divider.*"resultStatus":"current"/],
    ['get_simulation_curve', {}, '"mode":"multi-way"'],
    ['calculate_max_spl', {}, /\nLF: SPL1W=97.5dB.*\nMF: /],
    ['set_dimensions', { D: 600 }, 'D=600mm'],
    ['get_design_state', {}, /panelResonancePassbandWarnings.*"resultStatus":"current"/],
    ['set_dimensions', { wallThick: 400 }, 'wall=400mm'],
    ['get_design_state', {}, /^((?!panelResonancePassbandWarnings).)*"resultStatus":"stale"/],
    ['calculate_max_spl', {}, '⚠ Hasil Multi-Way live berstatus "stale"'],
    ['set_dimensions', { wallThick: 18 }, 'wall=18mm'],
    ['set_box', { volume: 90 }, /^Box: volume=90L\n\n⚠ Mode Multi-Way aktif/],
    ['load_group_driver_preset', { groupLabel: 'MF', presetKey: 'bc_8ndl51' }, 'Preset BC 8NDL51 dimuat ke grup "MF"'],
    ['apply_chamber_geometry_volume', { groupLabel: 'LF', volumeL: 12.3456 }, 'diset ke 12.35L'],
    ['add_designer_element', { elementType: 'v_shelf', role: 'acoustic_divider', angleDeg: 10 }, 'volume grup TIDAK ikut berubah'],
    ['export_design_report', {}, /DIVIDER_IS_ANGLED.*"chamberVolumesFromGeometryPolygon".*"warnings":\[.*Pasang utk Driver/],
  ],
  'the venue': [
    ['add_array_speaker', { model: 'la8', name: 'Side', x: 9, elementCount: 4 }, '"elementCount":4'],
    ['set_array_speaker', { name: 'Side', gainDb: -3, splaysDeg: [1, 2, 3] }, '"splaysDeg":[1,2,3]'],
    ['set_array_element', { name: 'Side', elementIndex: 1, gainDb: -2 }, '"elementGainDb":-2'],
    ['import_array_polar', { speakerName: 'Side', axis: 'vertical', data: [{ angleDeg: 0, splDb: 0 }, { angleDeg: 30, splDb: -9 }] }, '"anglesImported":2'],
    ['set_array_speaker', { name: 'Sub kiri', elementCount: 4 }, /"elementCount":1,.*"warnings":\["elementCount tidak diterapkan/],
    ['delete_array_speaker', { name: 'Side' }, '"deleted":"Side"'],
    ['set_array_room', { w: 33 }, '"w":33'],
    ['set_array_audience', { rake: 2 }, '"rake":2'],
    ['add_array_mic', { name: 'Desk' }, '"name":"Desk"'],
    ['set_array_mic', { name: 'Desk', newName: 'Bar', x: 3 }, '"name":"Bar","x":3'],
    ['get_array3d_state', {}, /"w":33.*"Bar"/],
    ['delete_array_mic', { name: 'Bar' }, '"deleted":"Bar"'],
    ['set_array_coverage', { freqHz: 60, mode: 'power' }, '{"band":"63","mode":"pow"}'],
    ['add_sub_group', { count: 2 }, groupName],
    ['add_sub_cardioid_row', { groupName, spacingZ: 1 }, '"rows":2,"totalElements":4'],
    ['set_subgrid_spacing', { groupName, spacingX: 1.5 }, '"spacingX":1.5,"spacingZ":1'],
    ['run_group_auto_delay', { groupName, goal: 'cardioid', tuneHz: 60 }, '"polarityInverted":true'],
    ['get_sub_composer_candidates', {}, '"best":true'],
    ['run_sub_composer_auto', { goal: 'arcdelay' }, '"goal":"arcdelay"'],
    ['duplicate_sub_group', { groupName, spacingZ: 2 }, '"spacingZ":2'],
    ['add_array_speaker', { model: 'sub18' }, '"model":"sub18"'],
    ['apply_sub_composer_spacing', { spacingM: 2 }, '"movedCount"'],
    ['get_sub_designer_state', {}, '"name":"Sub Array 2"'],
  ],
}

test.each(Object.entries(JOBS))('the tools of %s', async (_, steps) => {
  // The loader has scheduled a simulation, which would mark the groups' result stale.
  await expect.poll(() => window.evaluate('simTimer')).toBeUndefined()
  // All steps go out as the calls of one reply and are carried out in order on one project. For
  // example, id:5 is deleted once and then reported as not found when the same list names it
  // again.
  const answers = await results(...steps.map(([tool, args]): [string, object] => [tool, args]))
  // A soft check goes on after a mismatch, so that a single run lists all failing steps of a job,
  // each under the name of its tool.
  for (const [i, [tool, , expected]] of steps.entries()) expect.soft(answers[i], tool).toMatch(expected)
  // Whatever they have made can be saved and opened again.
  expect(
    await window.evaluate('applyLoadedProject(new Blob([JSON.stringify(serializeProjectState())]))'),
  ).toBe(true)
})

test('no tool is left without a call above', () => {
  // Collects the tools from the step lists alone. A newly added tool fails here until it gets a
  // step; undo_last_change is the exception because other tests call it.
  const called = Object.values(JOBS).flatMap(steps => steps.map(([tool]) => tool as string))
  expect(Object.keys(AI_TOOLS).filter(tool => !called.includes(tool))).toEqual(['undo_last_change'])
})

test('the groups that the state reports can be resent without a loss', async () => {
  // Adds the fields most easily lost on the way through the reported state: the shape and size of
  // the slot, and the mute flag.
  const slot = { portShape: 'slot', slotPortWMm: 300, slotPortHMm: 40, mute: true }
  const asMade = [{ ...groups[0], ...slot }, groups[1]]
  const [, state] = await results(['set_driver_groups', { groups: asMade }], ['get_design_state'])
  const before = await window.evaluate('driverGroups')
  const reported = { groups: JSON.parse(state).multiWaySystem.groups }
  // The what-if comes first and compares the reported groups with the live ones. Only then are
  // they applied, after which the page's own list must equal the one read before.
  const [whatIf] = await results(['simulate_whatif', reported], ['set_driver_groups', reported])
  expect(whatIf).toContain('varian ini tidak mengubah apa pun')
  expect(await window.evaluate('driverGroups')).toEqual(before)
})

test('groups that the user edits during an answer are not replaced until the model has read them; a look at them is no edit', async () => {
  await results(['set_driver_groups', { groups }])
  const { pause, release } = held()
  const resend: ScriptedReply = { calls: [['set_driver_groups', { groups }]] }
  const readBeside: ScriptedReply = { calls: [['get_design_state'], ['set_driver_groups', { groups }]] }
  // Three attempts to resend the groups: blindly, side by side with a reading, and after the
  // reading has been answered.
  provider.script({ text: 'Saya ubah.', pause, ...resend }, readBeside, resend)
  const answered = send('Please')
  // Waits until the request is out, so that the edit is certain to come after the state the model
  // was given.
  await expect.poll(() => provider.requests.length).toBe(1)
  await window.evaluate("updateDriverGroupField(1, 'volume', '33', true)")
  release()
  await answered
  const told = (await history()).filter(({ role }) => role === 'tool').map(({ content }) => content)
  // The second attempt is refused although a reading stands before it, because the model wrote
  // both calls before it saw the 33. Only the third was written with that knowledge.
  expect(told.slice(-4)).toEqual([
    expect.stringMatching(/^Error: Pengguna sudah mengubah .* panggil get_design_state sekarang/),
    expect.stringMatching(/"volume":33,/),
    expect.stringMatching(/^Error: Pengguna/),
    expect.stringMatching(/^Multi-way system diset/),
  ])
  expect(await window.evaluate('driverGroups[1].volume')).toBe(20)

  // The views are taken from the page by their id, with the five characters of the prefix cut off,
  // so that a view added later is visited too.
  const views = await window.evaluate<string[]>(
    "[...document.querySelectorAll('[id^=view-]')].map(({ id }) => id.slice(5))",
  )
  const looking = held()
  provider.script({ text: 'Lagi.', pause: looking.pause, ...resend })
  const again = send('Please')
  await expect.poll(() => provider.requests.length).toBe(1)
  // Visiting every view while the reply is held must not count as an edit; otherwise the resent
  // groups would be refused as above.
  for (const view of views) await window.evaluate(`switchView('${view}')`)
  await window.evaluate("switchView('ai')")
  looking.release()
  await again
  expect((await history()).at(-2)?.content).toMatch(/^Multi-way system diset/)
})

test("a midrange's maximum is its own, as the window tells it, and not that of the woofers beside it", async () => {
  // A low Pe keeps the midrange well below the woofer, so a maximum taken from the wrong group
  // would be noticed.
  const midrange = { ...groups[1], internal: null, crossoverHigh: 2000, driver: { ...driver, Pe: 20 } }
  const [, maxima] = await results(
    ['set_driver_groups', { groups: [groups[0], midrange] }],
    ['calculate_max_spl', { targetSPLdB: 115 }],
  )
  // Without a match both values are undefined, and the margin becomes NaN, which fails the next
  // check.
  const [, level, margin] = /MF: .*= ([\d.]+)dB \| vs target 115dB: (\S+)dB/.exec(maxima) ?? []
  expect(Number(margin)).toBeLessThan(0)
  // The window shows the level rounded down: 108.7 would have to appear there as ≤108dBSPL.
  expect(await window.evaluate("document.getElementById('dspRec').textContent")).toMatch(
    new RegExp(`MF: .*≤${Math.floor(Number(level))}dBSPL`),
  )
})
