import { expect, test } from 'vitest'
import { openDoor } from '../door'
import { acousticsRoutes } from './acoustics-routes'
import { exampleDesign } from './example-design'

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
  const app = await openDoor()
  acousticsRoutes(app)
  const headers = { host: '127.0.0.1', origin: 'http://127.0.0.1' }
  const answer = await app.inject({ method: 'POST', url: '/api/simulate', headers, payload })
  expect(answer.statusCode).toBe(status)
  expect(answer.json()).toMatchObject(reply)
})
