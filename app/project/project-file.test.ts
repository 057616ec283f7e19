/*
 * Pins down which project texts readProject accepts, refuses or trims, and which turns of a
 * conversation plainTurns keeps.
 */
import { expect, test } from 'vitest'
import { plainTurns } from './plain-turns'
import { readProject } from './project-file'

/**
 * Supplies the fields that readProject insists on, so that a case is refused for its own member. A
 * case may still replace them, as members are spread last.
 */
const file = (members: object) => JSON.stringify({ fields: {}, ...members })

test('a project is taken as it stands, with members and values that nobody here knows', () => {
  const project = {
    meta: { name: 'Box', formatVersion: 9, later: true },
    fields: { Fs: '40', boxVolume: 60, portLengthMm: '', gone: null },
    networkSegments: [{ type: 'duct', length: 300, widthMm: null, fill: 'none' }],
    designerElements: [{ id: 4, type: 'horn_wing', frontXmm: 12 }, { type: 'driver' }],
    multiWay: {
      enabled: false,
      groups: [{ driver: { Fs: null, Qts: '0.4' }, facing: 'front', internal: null, id: 7 }],
    },
    chambers: { 'chamber-b': 'ported' },
    measurements: { datasets: [{ id: 'meas-3', data: [{ frequencyHz: 20, value: 80, phaseDeg: null }] }] },
  }
  expect(readProject(JSON.stringify(project))).toEqual(project)
})

// The endless number is written as raw text because JSON.stringify would turn Infinity into null,
// which passes; parsed, 1e999 becomes Infinity and fails the finite check. An empty list of fields
// is truthy, so it gets past the first test for fields and is refused by the schema instead.
test.each([
  ['cut off', '{"fields": {"Fs": "4'],
  ['not JSON', 'frequency,spl'],
  ['a list', '[1, 2]'],
  ['a design export, which has no fields', '{"driver": {"Fs": 40}}'],
  ['without records where records belong', file({ fields: [] })],
  ['with a record for a field', file({ fields: { Fs: {} } })],
  ['with a record for a chain', file({ networkSegments: { type: 'duct' } })],
  ['with an unknown segment', file({ networkFrontSegments: [{ type: 'pipe' }] })],
  ['with a text for a length', file({ networkSegments: [{ type: 'duct', length: '300' }] })],
  ['with an element that is none', file({ designerElements: [null] })],
  ['with a text for an element id', file({ designerElements: [{ type: 'driver', id: 'a' }] })],
  ['with a driver that is none', file({ multiWay: { groups: [{ driver: [40] }] } })],
  ['with an endless number', '{"fields": {}, "multiWay": {"groups": [{"volume": 1e999}]}}'],
  ['with a text for the switch', file({ multiWay: { enabled: 'yes' } })],
  ['with an unknown kind of chamber', file({ chambers: { 'chamber-a': 'open' } })],
  ['with a dataset without a list of points', file({ measurements: { datasets: [{ data: 5 }] } })],
])('a file %s is refused', (_, text) => {
  expect(() => readProject(text)).toThrow()
})

// The path runs from the file's root with list positions as numbers, so group 0 is the first. The
// expected wording is the one given while isEnglish() is false.
test('the refusal names what is wrong', () => {
  const text = file({ multiWay: { groups: [{ driver: { Fs: {} } }] } })
  expect(() => readProject(text)).toThrow('isi "multiWay.groups.0.driver.Fs" tidak valid')
})

// The assistant's second turn stays but loses its tool_calls, since the schema's output holds only
// role and content. Null content and content of mere white space fail the check.
test('of a conversation only what user and assistant said is kept', () => {
  const history = [
    { role: 'system', content: 'state' },
    { role: 'user', content: 'Bigger port?' },
    { role: 'assistant', content: null, tool_calls: [{ id: 'a' }] },
    { role: 'tool', content: 'done', tool_call_id: 'a' },
    { role: 'assistant', content: 'Yes.', tool_calls: [{ id: 'b' }] },
    { role: 'user', content: ' \n' },
    null,
  ]
  expect(plainTurns(history)).toEqual([
    { role: 'user', content: 'Bigger port?' },
    { role: 'assistant', content: 'Yes.' },
  ])
})

// The 5 is dropped before the schema runs. Once datasets is a list, a bad entry in it refuses the
// whole file, as in the cases above.
test('a file whose datasets are no list opens without measurements', () => {
  expect(readProject(file({ measurements: { datasets: 5 } })).measurements).toBeUndefined()
})
