import { expect, test } from 'vitest'
import { carriedInterior } from './carried-interior'
import { readProject } from './project-file'

const [driver, port, shelf] = ['driver', 'port', 'v_shelf'].map((type, id) => ({ id, type }))
const opened = (members: object) => readProject(JSON.stringify({ fields: {}, ...members }))

test("without a designer the single cabinet's parts still follow the mode, and none is lost", () => {
  const single = opened({ designerElements: [driver, shelf, port] })
  expect(carriedInterior(single, false).elements).toEqual([driver, shelf, port])
  expect(carriedInterior(single, true)).toMatchObject({
    elements: [shelf],
    singleModeSnapshot: [driver, port],
  })

  const multiWay = opened({
    designerElements: [shelf],
    multiWay: { enabled: true, singleModeSnapshot: [driver, port] },
  })
  expect(carriedInterior(multiWay, true)).toMatchObject({
    elements: [shelf],
    singleModeSnapshot: [driver, port],
  })
  expect(carriedInterior(multiWay, false).elements).toEqual([shelf, driver, port])
})
