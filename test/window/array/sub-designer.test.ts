/*
 * Drives the subwoofer panel and the inspector of the array workspace in one window that the tests
 * share, and checks the outcome both on the page and in the raw project. Before each test the
 * speakers whose names begin with "Sub" are deleted; an open panel would stay open. Tests that
 * open it therefore toggle it shut at their end, because the same toggle in the next one would
 * close it instead of opening it. The results of a comparison are polled for, since they come some
 * time after the request.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { SubGroup } from '../../../app/array/model/array-project'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
/**
 * Finds the first speaker of that name, so it will do only while a single group is called Sub
 * Array 1; the test with two groups of the same name reads the end of the list instead.
 */
const group = () => ask<SubGroup>("Array3D.getRawProject().spk.find(({ name }) => name === 'Sub Array 1')")
const result = () => window.locator('#a3d-subResult').innerText()
const resultHeight = () => ask<number>("document.getElementById('a3d-subResult').offsetHeight")
const inspector = window.locator('#a3d-insp')
const field = (label: string | RegExp) => inspector.getByLabel(label, { exact: typeof label === 'string' })
const press = (name: string | RegExp) => inspector.getByRole('button', { name }).click()

/** The example venue without subwoofers. */
beforeEach(async () => {
  await ask(`{
    const { spk } = Array3D.getRawProject()
    for (const name of new Set(spk.map(({ name }) => name))) if (/^Sub/.test(name)) Array3D.deleteSpeaker(name)
  }`)
})

test('without subwoofers the panel places some, and says what it cannot do with them', async () => {
  await ask('openArrayToolbar()')
  await window.locator('#a3d-subComposerBtn').click()
  await ask('closeArrayToolbar()')
  expect(await window.locator('#a3d-subList').textContent()).toBe(
    'Sub (≤150Hz): (tidak ada) · TOP (>150Hz): Array kiri, Array kanan, Front fill kiri, Front fill kanan',
  )
  const count = window.locator('#a3d-subRecN')
  expect(await count.inputValue()).toBe('2')
  await count.fill('1')
  await window.getByRole('button', { name: '✓ Terapkan' }).click()
  expect((await group()).elementX).toHaveLength(1)
  await count.fill('3')
  await window.getByRole('button', { name: '✓ Terapkan' }).click()
  expect(await window.locator('#a3d-subControls').isVisible()).toBe(true)

  await window.locator('#a3d-subApplySpacing').click()
  expect(await result()).toBe('Isi jarak (m) dulu.')
  await window.locator('#a3d-subSpacing').fill('2')
  await window.locator('#a3d-subApplySpacing').click()
  expect(await result()).toContain('Semua sub di sini tergabung dalam grup')
  await window.getByRole('button', { name: /Saran/ }).click()
  const patterns = async () => (await window.locator('.a3d-subCard b').allTextContents()).sort()
  await expect.poll(patterns).toEqual(['Arc delay 90°', 'Broadside (maxout)'])
  // End-fire delays one row against another, and three cabinets side by side have no distance from
  // front to back to work with.
  await window.locator('#a3d-subGoal').selectOption('endfire')
  await expect.poll(result).toContain('End-fire belum bisa dihitung: semua sub berdiri di satu baris.')

  await ask('toggleSubComposerPanel()')
})

test('the open panel follows the venue, and makes a group as long as there is none', async () => {
  await ask('toggleSubComposerPanel()')
  const names = () => window.locator('#a3d-subList').innerText()
  const count = window.locator('#a3d-subRecN')
  const isShown = (id: string) => window.locator(id).isVisible()
  await count.fill('5')
  await ask("for (const name of ['Sub A', 'Sub B']) Array3D.addSpeaker({ model: 'sub18', name })")
  expect(await names()).toContain('Sub (≤150Hz): Sub A, Sub B · TOP')
  // The panel is brought up to date for the added speakers, but the 5 that was typed and not yet
  // applied has to survive that: the group made further down gets its five cabinets from it.
  expect([await isShown('#a3d-subControls'), await count.inputValue()]).toEqual([true, '5'])
  await field('Nama speaker').fill('Sub C')
  expect(await names()).toContain('Sub A, Sub C · TOP')
  await ask("Array3D.deleteSpeaker('Sub A')")
  expect(await isShown('#a3d-subControls')).toBe(false)
  await window.getByRole('button', { name: '✓ Terapkan' }).click()
  expect(await names()).toContain('Sub C, Sub Array 1 (5 elemen) · TOP')
  expect([await isShown('#a3d-subControls'), await isShown('#a3d-subSetup')]).toEqual([true, false])
  await ask('toggleSubComposerPanel()')
})

test('patterns are compared, taken and followed', async () => {
  await ask("Array3D.addSubGroup(3); Array3D.addSubCardioidRow('Sub Array 1', 1); toggleSubComposerPanel()")
  const before = await group()
  await window.getByRole('button', { name: /Saran/ }).click()
  await expect.poll(() => window.locator('.a3d-subCard').count()).toBe(5)
  expect(await result()).toMatch(/^.+\nTERBAIK\nPakai/)
  expect((await group()).elementDelayMs).toEqual(before.elementDelayMs)

  await window.locator('.a3d-subCard', { hasText: 'End-fire' }).getByRole('button').click()
  expect(await window.locator('#a3d-subGoal').inputValue()).toBe('endfire')
  expect(await result()).toMatch(/Depan: [\d.]+ → [\d.]+ dB · Belakang: .*\s+⚠ Jarak antar kabinet/)
  // The first row stands in front and waits for the wave of the one behind: at 0.343 m per ms, 2.9
  // ms is the way over about 1 m between the rows.
  expect((await group()).elementDelayMs?.map(ms => ms?.toFixed(1))).toEqual([
    ...['2.9', '2.9', '2.9', '0.0', '0.0', '0.0'],
  ])
  expect(await window.locator('#a3d-subTuneWrap').isVisible()).toBe(false)
  // Followed by itself, once for two changes.
  await window.locator('#a3d-subGoal').selectOption('arcdelay')
  await window.locator('#a3d-subGoal').selectOption('cardioid')
  expect(await window.locator('#a3d-subTuneWrap').isVisible()).toBe(true)
  await expect.poll(result).toContain('polaritas dibalik')
  // They hold while the whole pattern is delayed, and tell its delays.
  await ask("Array3D.groupDelayShift('Sub Array 1', 30)")
  // Cabinet 2 is in the front row and has 0 ms of its own under cardioid, so a shift by 30 reads
  // 30.0 ms here.
  await expect.poll(result).toMatch(/Depan: [\s\S]*Sub Array 1 #2: delay 30\.0ms/)
  // Figures that an edit made untrue go.
  const height = await resultHeight()
  await inspector.getByLabel('Belakang', { exact: true }).last().check()
  await expect.poll(result).toBe('Sub atau venue berubah setelah ini dihitung: jalankan lagi.')
  // The board below stays where it is, under the hand that edits it.
  expect(await resultHeight()).toBe(height)
  // What was chosen for a venue that an undo or another project replaces at once is not done to the next.
  await window.evaluate(`{
    document.getElementById('a3d-subGoal').dispatchEvent(new Event('change'))
    Array3D.undo()
    new Promise(runs => setTimeout(runs, 300))
  }`)
  // The block above ends in a promise, which evaluate waits for; after those 300 ms a follow-up
  // that still ran would have left its text here.
  expect(await result()).toBe('')
  await ask('toggleSubComposerPanel()')
})

test('a count that is being typed keeps the settings of the cabinets', async () => {
  await ask(
    "Array3D.addSubGroup(12); Array3D.setElementDelay({ name: 'Sub Array 1', elementIndex: 11, delayMs: 3 })",
  )
  // On the way to 13 the field holds 1 for a moment, and the group really shrinks to one cabinet.
  // The 3 ms of the twelfth have to be remembered until the edit is finished.
  await field('Box per baris').fill('1')
  expect((await group()).elementDelayMs).toEqual([0])
  await field('Box per baris').fill('13')
  // Cabinets 10 and 11 get back their 0 and 3 ms; the thirteenth is new and takes the 3 ms of the
  // one before it.
  expect((await group()).elementDelayMs?.slice(10)).toEqual([0, 3, 3])
  await field('Jumlah baris').fill('2.6')
  expect((await group()).subgrid).toMatchObject({ rows: 3, perRow: 13 })
  await field('Jumlah baris').press('Enter')
  expect(await inspector.innerText()).toContain('39 kabinet (3 baris × 13 box).')
  // A finished edit has cut them off for good.
  await field('Box per baris').fill('2')
  await field('Box per baris').press('Enter')
  await field('Box per baris').fill('13')
  expect((await group()).elementDelayMs?.some(Boolean)).toBe(false)
})

test('distances can be read and typed as travel time', async () => {
  await ask('Array3D.addSubGroup(2)')
  await field('Satuan jarak grid sub').selectOption('ms')
  const across = field('Jarak antar box (ms)')
  // Sound covers 0.343 m in a millisecond, so the distance of 1.2 m reads 1.2 / 0.343 = 3.499 ms,
  // and the 1 ms typed below is stored as 0.343 m.
  expect(await across.inputValue()).toBe('3.499')
  await across.fill('1')
  expect((await group()).subgrid.spacingX).toBeCloseTo(0.343, 9)
  // 0.5 ms would be 0.17 m, less than the 0.2 m that the distance is held to. After Enter the
  // field shows the value in force, 0.2 / 0.343 = 0.583.
  await across.fill('0.5')
  await across.press('Enter')
  expect([(await group()).subgrid.spacingX, await across.inputValue()]).toEqual([0.2, '0.583'])
})

test('the group that is shown is the one that is edited, whatever its name', async () => {
  await ask('Array3D.addSubGroup(2); Array3D.addSubGroup(2)')
  // The second group is the one on show, and from here on it shares its name with the first. An
  // edit that looked its group up by name could now change the wrong one.
  await field('Nama speaker').fill('Sub Array 1')
  await press('+ Tambah baris (grup sama)')
  await field('Z jarak').fill('5')
  await press('↺ Reset delay')
  await field('Goal').selectOption('endfire')
  await press('▶ Jalankan')
  expect(await inspector.innerText()).toContain('Hasil run terakhir (End-fire):')
  const spacing = field('Jarak depan-belakang (m)')
  for (const metres of ['2.4', '1.2']) {
    await spacing.fill(metres)
    await spacing.press('Enter')
    expect(await inspector.innerText()).toContain('Klik Jalankan lagi.')
  }
  await press('▶ Jalankan')
  expect(await inspector.innerText()).not.toContain('Klik Jalankan lagi.')
  const isTurned = inspector.getByLabel('Belakang', { exact: true }).last()
  await isTurned.check()
  await expect.poll(() => inspector.innerText()).toContain('jalankan lagi.')
  // Turned back, the cabinets stand as they did when the run was made, and its result counts
  // again: one edit marks it as stale but does not throw it away.
  await isTurned.uncheck()
  await expect.poll(() => inspector.innerText()).toContain('Hasil run terakhir (End-fire):')
  await field('Delay grup (ms)').fill('4')
  await press('Atur delay')
  expect(await inspector.innerText()).toContain('Offset grup diatur ke 4.0ms')
  // The 4 ms of the group come on top of the end-fire delay of the front row, 1.2 m / 0.343 =
  // 3.499 ms.
  expect(await inspector.locator('.a3d-cabinet input[type=number]').first().inputValue()).toBe('7.499')
  const [first, second] = await ask<SubGroup[]>('Array3D.getRawProject().spk.slice(-2)')
  expect(first).toMatchObject({
    elementZ: [expect.closeTo(-0.15), expect.closeTo(-0.15)],
    elementDelayMs: [0, 0],
    subgrid: { rows: 1 },
  })
  expect(second).toMatchObject({
    elementZ: [5, 5, expect.closeTo(3.8), expect.closeTo(3.8)],
    groupDelayOffsetMs: 4,
  })

  await press('⧉ Duplikat sebagai grup baru')
  expect(await field('Nama speaker').inputValue()).toBe('Sub Array 2')
  expect(await inspector.innerText()).toContain('Jarak Z ke grup sub terdekat: 1.20 m (di depan grup ini).')
  await press('Hapus grup')
  expect(await ask('Array3D.getRawProject().spk.length')).toBe(6)
})

test('after a reset, the notice tells what is still inverted and how to turn it back', async () => {
  await ask("Array3D.addSubGroup(2); Array3D.addSubCardioidRow('Sub Array 1', 1)")
  await field('Goal').selectOption('cardioid')
  await press('▶ Jalankan')
  // Cardioid has inverted the second row. The reset takes the delays away but leaves the polarity,
  // which is what the notice counts: 2 of 4 cabinets.
  await press('↺ Reset delay')
  expect(await group()).toMatchObject({
    elementDelayMs: [0, 0, 0, 0],
    elementPol: [false, false, true, true],
  })
  expect(await window.locator('#toast').textContent()).toBe(
    'Polaritas 2 kabinet masih terbalik: "Maxout" mengembalikannya.',
  )
  await field('Goal').selectOption('maxout')
  await press('▶ Jalankan')
  expect((await group()).elementPol).toEqual([false, false, false, false])
})

test('cabinets are chosen by dragging over their rows and set together', async () => {
  await ask("Array3D.addSubGroup(4); Array3D.addSubCardioidRow('Sub Array 1')")
  await press(/Per-kabinet/)
  const cabinets = inspector.locator('.a3d-cabinet')
  // The middle of a cabinet's button on the page. It is measured where the button is now, so the
  // rows have to be scrolled into view before the mouse goes there.
  const middle = async (index: number) => {
    const box = (await cabinets.nth(index).getByRole('button').boundingBox())!
    return [box.x + box.width / 2, box.y + box.height / 2] as const
  }
  await cabinets.nth(4).scrollIntoViewIfNeeded()
  await window.mouse.move(...(await middle(1)))
  await window.mouse.down()
  // In steps, so that the rows between the two ends are passed over as well. From index 1 to 4,
  // both included, makes four cabinets.
  await window.mouse.move(...(await middle(4)), { steps: 5 })
  await window.mouse.up()
  expect(await inspector.innerText()).toContain('4 kabinet terpilih')

  await cabinets.nth(2).getByRole('spinbutton').fill('2.5')
  await cabinets.nth(2).getByLabel('Belakang').check()
  await cabinets.nth(7).getByLabel('Bal.').check()
  expect(await group()).toMatchObject({
    elementDelayMs: [0, 2.5, 2.5, 2.5, 2.5, 0, 0, 0],
    elementFacingBack: [false, true, true, true, true, false, false, false],
    elementPol: [false, false, false, false, false, false, false, true],
  })
  expect(await cabinets.nth(4).getByRole('spinbutton').inputValue()).toBe('2.5')
  await press('Multi-pilih (sentuh)')
  await cabinets.nth(0).getByRole('button').click()
  expect(await inspector.innerText()).toContain('5 kabinet terpilih')
  await press('✓ Multi-pilih (sentuh)')

  // Cabinets that are gone can't be edited along with one that is left.
  await field('Jumlah baris').fill('1')
  await field('Jumlah baris').press('Enter')
  // Of the chosen 0 to 4, number 4 went with the second row, and the choice is dropped with it.
  // The 4 ms reach cabinet 1 alone; 2 and 3 keep their 2.5.
  await cabinets.nth(1).getByRole('spinbutton').fill('4')
  await cabinets.nth(1).getByRole('spinbutton').press('Enter')
  expect((await group()).elementDelayMs).toEqual([0, 4, 2.5, 2.5])
})
