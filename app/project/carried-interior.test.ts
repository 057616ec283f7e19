/*
 * Checks how `carriedInterior` moves parts between an opened file's lists when the window's mode
 * differs from the saved one, and that switching back restores them.
 */
import { expect, test } from 'vitest'
import { carriedInterior } from './carried-interior'
import { readProject } from './project-file'

const [driver, port, shelf, brace] = ['driver', 'port', 'v_shelf', 'h_brace'].map((type, id) => ({
  id,
  type,
}))
/**
 * It has the shelf's type, so only the flag tells the two apart when the parts come back.
 */
const divider = { id: 9, type: 'v_shelf', mwAutoDivider: true }
const opened = (members: object) => readProject(JSON.stringify({ fields: {}, ...members }))

test("without a designer either cabinet's parts still follow the mode, and none is lost", () => {
  const single = opened({ designerElements: [driver, shelf, port] })
  expect(carriedInterior(single, false).elements).toEqual([driver, shelf, port])
  expect(carriedInterior(single, true)).toMatchObject({
    elements: [shelf],
    singleModeSnapshot: [driver, port],
  })

  const multiWay = opened({
    designerElements: [shelf, brace],
    multiWay: { enabled: true, singleModeSnapshot: [driver, port], autoDividers: [divider] },
  })
  expect(carriedInterior(multiWay, true)).toMatchObject({
    elements: [shelf, brace],
    singleModeSnapshot: [driver, port],
    autoDividers: [divider],
  })
  // The brace counts for either cabinet: it leaves the elements as a port would, but goes aside
  // with the divider, while the shelf stays.
  const { elements, multiModeSnapshot } = carriedInterior(multiWay, false)
  expect([elements, multiModeSnapshot]).toEqual([
    [shelf, driver, port],
    [brace, divider],
  ])
  // The way back: brace and divider share one list here and must be split again by the flag.
  const left = opened({ designerElements: elements, multiWay: { enabled: false, multiModeSnapshot } })
  expect(carriedInterior(left, true)).toEqual({
    elements: [shelf, brace],
    singleModeSnapshot: [driver, port],
    autoDividers: [divider],
  })
})
