/*
 * Reads the map legend as it stands after the first computation, then changes band, weighting and
 * scale mode and checks that figures, unit and title follow.
 */
import { expect, test } from 'vitest'
import { openWindow } from '../open-window'

test('the first maps come by themselves; legend and scale follow the map bar', async () => {
  const { window, close } = await openWindow()
  const legend = window.locator('#a3d-legend')
  const levels = () => legend.locator('span').allTextContents()
  await window.waitForFunction(() => document.querySelector('#a3d-legend span'))
  expect(await levels()).toEqual(['135', '129', '123', '117', '114'])
  expect(await legend.getAttribute('title')).toBe('dBZ SPL · 1 kHz · 114–135 dB (warna bawah: < 114 dB)')

  await window.selectOption('#a3d-band', 'subbb')
  await window.selectOption('#a3d-weighting', 'A')
  await window.selectOption('#a3d-scaleMode', 'auto')
  await window.waitForFunction(() => document.getElementById('a3d-scaleUnit')?.textContent === 'dBA')
  expect(await window.isVisible('#a3d-scaleFixedVal')).toBe(false)
  const [top, ...lower] = (await levels()).map(Number)
  // The automatic top depends on the computed levels, so only its step of 3 dB and the distances
  // below it are fixed. A top of 135 would give 129, 123, 117 and 114, as above.
  expect(top % 3).toBe(0)
  expect(lower).toEqual([6, 12, 18, 21].map(below => top - below))
  expect(await legend.getAttribute('title')).toBe(
    `dBA SPL · Rata-rata 20–120 Hz · ${top - 21}–${top} dB (warna bawah: < ${top - 21} dB)`,
  )
  await close()
})
