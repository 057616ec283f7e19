/*
 * Puts requests through the acoustics routes and checks the replies as the window would receive
 * them. `ask` registers the routes anew on what `openDoor` returns and injects one POST, so a case
 * needs no listening port. A value that can't be simulated comes back with status 200 and
 * `success: false`, whereas a body of the wrong shape gets 400.
 */
import { expect, test } from 'vitest'
import { openDoor } from '../door'
import { acousticsRoutes } from './acoustics-routes'
import { exampleDesign } from './example-design'
import { exampleGroup, type GroupChanges, HORN } from './multiway/example-groups'

async function ask(url: string, payload: object, language = 'en') {
  const app = await openDoor()
  acousticsRoutes(app)
  const headers = { host: '127.0.0.1', origin: 'http://127.0.0.1', 'accept-language': language }
  return app.inject({ method: 'POST', url, headers, payload })
}

test.each([
  ['a design', exampleDesign(), 200, { success: true, data: { metrics: { boxType: 'ported' } } }],
  [
    'an empty field',
    exampleDesign({ driver: { Re: 0 } }),
    200,
    { success: false, error: expect.stringContaining('Re') },
  ],
  [
    'a malformed record',
    { driver: {} },
    400,
    { success: false, error: expect.stringContaining('driver.Fs') },
  ],
])('%s', async (_what, payload, status, reply) => {
  const answer = await ask('/api/simulate', payload)
  expect(answer.statusCode).toBe(status)
  // Matches a part only: a simulation returns far more than the fields that the table lists.
  expect(answer.json()).toMatchObject(reply)
})

test('its notes and refusals are in the language of the window', async () => {
  const design = exampleDesign({ port: { lengthMm: 250 } })
  // Both requests are under way together, so a language kept in one shared variable could turn up
  // in the wrong reply. `Promise.all` keeps the order: Indonesian first.
  const notes = ['id', 'en'].map(async language => {
    const answer = await ask('/api/simulate', design, language)
    return answer.json().data.metrics.fbPortLengthOverride.note
  })
  expect(await Promise.all(notes)).toEqual([
    expect.stringMatching(/^Port sepanjang 250 mm/),
    expect.stringMatching(/^A port of 250 mm/),
  ])
  const refused = await ask('/api/simulate', exampleDesign({ driver: { Re: 0 } }), 'id')
  expect(refused.json().error).toBe('Re masih kosong: isi hambatan DC dalam Ω.')
})

// Null and 0 both count as empty, as the two rows for Fs and Pe show. `JSON.parse` returns `any`,
// which gets a string past the type of `GroupChanges`.
test.each<[string, GroupChanges]>([
  ['Fs is empty', { driver: { Fs: null } }],
  ['Pe is empty', { driver: { Pe: 0 } }],
  ['driver.Re: should be a number', { driver: { Re: JSON.parse('"5 Ω"') } }],
  ['Volume is empty', { box: { volume: null } }],
  ['Tuning Fb is empty', { box: { type: 'ported' } }],
  ['Mouth Height is empty', { horn: { ...HORN, mouthHeight: null } }],
  ['Crossover Low is -80 Hz', { crossoverLow: -80 }],
  ['Crossover order is 3', { crossoverOrder: 3 }],
  ['Gain is 400 dB', { gainDb: 400 }],
  ['Delay is 1000000 ms', { delayMs: 1e6 }],
  ['Quantity is 65', { quantity: 65 }],
])('a group is refused by its label: %s', async (text, changes) => {
  // The first group stays valid, so the refusal has to find the second and name it by its own
  // label.
  const groups = [exampleGroup(), exampleGroup({ ...changes, label: 'MF' })]
  const answer = await ask('/api/simulate-multiway', { groups, options: { arraySummation: true } })
  expect(answer.json()).toEqual({ success: false, error: expect.stringContaining(`Group "MF": ${text}`) })
})

test.each([
  [undefined, {}],
  ['No group is labelled "Sub"', { targetLabel: 'Sub' }],
  ['Every group is muted', { groups: [exampleGroup({ mute: true })] }],
  ['33 groups', { groups: Array(33).fill(exampleGroup()) }],
  ['1001 delays', { delayValues: Array(1001).fill(0) }],
  ['Group "LF": Delay is 5000 ms', { delayValues: [0, 5000] }],
])('the refusal of a sweep is %s', async (text, changes) => {
  // `changes` comes last and replaces whole fields: `[0, 5000]` takes the place of `[0, 1]`. The
  // row without changes proves that the defaults pass, so a refusal can only come from what its
  // row changed.
  const sweep = { groups: [exampleGroup()], targetLabel: 'LF', delayValues: [0, 1], ...changes }
  const reply = (await ask('/api/sweep-multiway-delay', sweep)).json()
  expect(reply).toMatchObject(
    text ? { success: false, error: expect.stringContaining(text) } : { success: true },
  )
})
