/*
 * Loads small 3D models into the venue and checks what the page makes of them: which files it
 * takes, how it scales them and how the heatmap over their surface is computed. The models are put
 * together in memory from one list of corners, as GLB, glTF and OBJ, so all three describe the
 * same balcony. Each test opens a window of its own through openVenue, which collects and accepts
 * the dialogs, and closes it at the end.
 */
import { expect, test } from 'vitest'
import { openWindow, venueShows } from '../open-window'

// A balcony of two triangles, 20 × 5 m at a height of 4 m over a corner of the floor.
const CORNERS = [0, 0, 0, -10, 4, 0, 10, 4, 0, 10, 4, 5, -10, 4, 5]
/**
 * The first triangle is a mere point on the floor, without area. It makes the model reach from 0
 * to 4 m in height, while only the balcony offers a surface.
 */
const TRIANGLES = [0, 0, 0, 1, 3, 2, 1, 4, 3]
/**
 * 15 floats take 60 bytes and 9 indices 18; the extra zero fills up to 80, since the parts of a
 * GLB have to end on a multiple of four.
 */
const buffer = Buffer.concat([
  Buffer.from(new Float32Array(CORNERS).buffer),
  Buffer.from(new Uint16Array([...TRIANGLES, 0]).buffer),
])
const embedded = { uri: `data:application/octet-stream;base64,${buffer.toString('base64')}` }

/**
 * A buffer without a uri means the binary part of a GLB; the other variants embed or name their
 * source. The texture points to a file that is not supplied, to show that it is not asked for.
 * What is in "more" replaces whole entries at the top.
 */
const gltf = (source: object, more: object = {}) => ({
  asset: { version: '2.0' },
  scene: 0,
  scenes: [{ nodes: [0] }],
  nodes: [{ mesh: 0 }],
  meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1, material: 0 }] }],
  materials: [{ pbrMetallicRoughness: { baseColorTexture: { index: 0 } } }],
  textures: [{ source: 0 }],
  images: [{ uri: 'bricks.png' }],
  accessors: [
    { bufferView: 0, componentType: 5126, count: 5, type: 'VEC3', min: [-10, 0, 0], max: [10, 4, 5] },
    { bufferView: 1, componentType: 5123, count: 9, type: 'SCALAR' },
  ],
  bufferViews: [
    { buffer: 0, byteOffset: 0, byteLength: 60 },
    { buffer: 0, byteOffset: 60, byteLength: 18 },
  ],
  buffers: [{ byteLength: buffer.length, ...source }],
  ...more,
})

function glb(): Buffer {
  const json = JSON.stringify(gltf({}))
  // Padded with blanks, which JSON ignores, to a multiple of four: 701 characters would become
  // 704. The text is plain ASCII, so characters and bytes are the same number.
  const text = Buffer.from(json.padEnd(4 * Math.ceil(json.length / 4)))
  const words = (...values: number[]) => Buffer.from(new Uint32Array(values).buffer)
  const length = 12 + 8 + text.length + 8 + buffer.length
  return Buffer.concat([
    words(0x46546c67, 2, length, text.length, 0x4e4f534a),
    text,
    words(buffer.length, 0x004e4942),
    buffer,
  ])
}

const corners = CORNERS.join(' ').match(/\S+ \S+ \S+/g)
/**
 * OBJ counts its corners from 1, so 2 to 5 are the four of the balcony, here as a single face.
 */
const obj = `mtllib bricks.mtl\n${corners?.map(corner => `v ${corner}`).join('\n')}\nf 2 3 4 5\n`

/**
 * A Buffer is an object too and has to be told apart first, or it would be written out as JSON.
 */
const file = (name: string, content: string | object) => ({
  name,
  mimeType: '',
  buffer: Buffer.isBuffer(content)
    ? content
    : Buffer.from(typeof content === 'string' ? content : JSON.stringify(content)),
})

interface Report {
  lastRaycastCount: number
  occlusionSig: string
}

async function openVenue(options = {}) {
  const opened = await openWindow(options)
  const { window } = opened
  const dialogs: string[] = []
  window.on('dialog', dialog => {
    dialogs.push(dialog.message())
    dialog.accept()
  })
  await venueShows(window)
  const pick = (name: string, content: string | object) =>
    window.setInputFiles('#a3d-venueMeshFile', file(name, content))
  const type = (id: string, value: string) =>
    window.evaluate(
      ([id, value]) => {
        const field = document.getElementById(id) as HTMLInputElement
        field.value = value
        field.dispatchEvent(new Event('change'))
      },
      [id, value],
    )
  const press = (id: string) => window.evaluate(id => document.getElementById(id)?.click(), id)
  const text = (id: string) => window.textContent(`#${id}`)
  const value = (id: string) => window.inputValue(`#${id}`)
  const nameIs = (name: string) =>
    window.waitForFunction(name => document.getElementById('a3d-venueMeshName')?.textContent === name, name)
  return { ...opened, dialogs, pick, type, press, text, value, nameIs }
}

test('a venue model comes from its own file alone; a file that cannot be shown changes nothing', async () => {
  const { window, pick, type, press, text, value, nameIs, dialogs, close } = await openVenue()
  const requests: string[] = []
  window.context().on('request', request => requests.push(request.url()))
  const models = { 'hall.GLB': glb(), 'hall.gltf': gltf(embedded), 'hall.obj': obj }
  for (const [name, content] of Object.entries(models)) {
    await pick(name, content)
    await nameIs(name)
    // The room is 46 m long, the balcony 20 m wide.
    expect(await value('a3d-venueMeshScaleNum')).toBe('2.3')
  }

  const refused = {
    'hall.fbx': ['', 'Format tidak didukung'],
    'broken.glb': ['glTF and no more', 'Model 3D tidak dapat dimuat: '],
    'outside.gltf': [gltf({ uri: 'hall.bin' }), 'Model ini memakai file lain'],
    'packed.gltf': [
      gltf(embedded, { extensionsRequired: ['KHR_draco_mesh_compression'] }),
      'Kompresi Draco dan Meshopt tidak didukung',
    ],
    'empty.obj': ['no model', 'Tidak ada permukaan'],
  } as const
  for (const [name, [content, reason]] of Object.entries(refused)) {
    const dialog = window.waitForEvent('dialog')
    await pick(name, content)
    expect((await dialog).message()).toContain(reason)
  }
  // One for each refused file, so the three good models raised none. The last of those is still in
  // place.
  expect(dialogs).toHaveLength(5)
  expect(await text('a3d-venueMeshName')).toBe('hall.obj')
  expect(requests.filter(url => /bricks|hall/.test(url))).toEqual([])

  await type('a3d-venueMeshScaleNum', '5000')
  expect([await value('a3d-venueMeshScaleNum'), await value('a3d-venueMeshScale')]).toEqual(['5000', '100'])
  await press('a3d-toggleVenueMeshVisibility')
  expect(await text('a3d-toggleVenueMeshVisibilityLabel')).toBe('Tampilkan Model 3D')
  await press('a3d-removeVenueMesh')
  expect(await window.isHidden('#a3d-venueMeshControls')).toBe(true)
  await close()
})

test('the surface heatmap follows the speakers, settings and placement, and survives a failure', async () => {
  const { window, errors, pick, type, press, text, nameIs, close } = await openVenue()
  await pick('hall.glb', glb())
  await nameIs('hall.glb')
  const report = () => window.evaluate<Report | null>('Array3D.debugMeshHeatmap()')
  /** The report of the first pass that was completed after an edit. */
  const after = async (edit: () => Promise<unknown>) => {
    // Without this the text of the pass before would match at once, and the report would be read
    // too early.
    await window.evaluate(() => {
      document.getElementById('a3d-meshHeatmapStatus')!.textContent = ''
    })
    await edit()
    await window.waitForFunction(() =>
      /ms \(\d+ dB maks\)$/.test(document.getElementById('a3d-meshHeatmapStatus')?.textContent ?? ''),
    )
    return (await report())!
  }
  expect(await report()).toBeNull()
  // Fewer than 200 points are not accepted: 100 becomes 200.
  await type('a3d-meshHeatmapDensity', '100')
  const first = await after(() => press('a3d-meshHeatmapEnable'))
  expect(first).toMatchObject({ enabled: true, density: 200, lastCount: 200, pointCount: 200 })
  expect(await text('a3d-meshHeatmapStatus')).toMatch(/^200 titik dalam \d+ ms/)

  // Each source ends in a semicolon, so there is one piece more than there are sources. A full
  // pass casts one ray for each pair of point and source.
  const sources = first.occlusionSig.split(';').length - 1
  expect(first.lastRaycastCount).toBe(200 * sources)
  const otherBand = await after(() => window.selectOption('#a3d-band', '125'))
  // Another band changes nothing about what stands in the way, so no ray is cast again. Moving a
  // speaker or the model does, and then all of them are.
  expect(otherBand.lastRaycastCount).toBe(0)
  const moved = await after(() => window.evaluate(`Array3D.setSpeaker({ name: 'Sub kiri', x: -5 })`))
  expect(moved.lastRaycastCount).toBe(200 * sources)
  expect((await after(() => type('a3d-venueMeshOffsetZ', '3'))).lastRaycastCount).toBe(200 * sources)

  // A pass that fails
  await window.evaluate(() => {
    // Fails just once: the real sort is put back before the error is thrown, so that the next pass
    // can show the recovery.
    const { sort } = Uint32Array.prototype
    Uint32Array.prototype.sort = () => {
      Uint32Array.prototype.sort = sort
      throw new Error('out of order')
    }
  })
  await window.selectOption('#a3d-band', '1000')
  await window.waitForFunction(
    () => document.getElementById('a3d-meshHeatmapStatus')?.textContent === 'Gagal menghitung: out of order',
  )
  expect(errors.splice(0).join()).toContain('out of order')
  await after(() => window.selectOption('#a3d-band', '250'))

  // A pass that loses its mesh
  await type('a3d-meshHeatmapDensity', '99999')
  await window.waitForFunction(() =>
    document.getElementById('a3d-meshHeatmapStatus')?.textContent?.startsWith('Menghitung… '),
  )
  await press('a3d-removeVenueMesh')
  await expect
    .poll(report)
    .toMatchObject({ computing: false, enabled: false, density: 40_000, pointCount: 0 })
  expect(await text('a3d-meshHeatmapStatus')).toBe('')
  await close()
})

test('the phone build reads no models', async () => {
  const { window, pick, close } = await openVenue({ query: '?quorsel=zade-array' })
  for (const name of ['hall.glb', 'hall.obj']) {
    const dialog = window.waitForEvent('dialog')
    // The content is of no account here, so the OBJ text goes out under both names.
    await pick(name, obj)
    expect((await dialog).message()).toMatch(/Loader (OBJ|GLTF) tidak tersedia di build ini/)
  }
  expect(await window.getAttribute('#a3d-meshHeatmapRow', 'hidden')).not.toBeNull()
  await close()
})

test('a touch device is asked each time', async () => {
  const { window, dialogs, pick, press, value, nameIs, close } = await openVenue({
    hasTouch: true,
    isMobile: true,
  })
  await pick('hall.obj', obj)
  await nameIs('hall.obj')
  expect(await value('a3d-meshHeatmapDensity')).toBe('1500')
  expect(await window.getAttribute('#a3d-meshHeatmapDeviceWarn', 'hidden')).toBeNull()
  // Turned on, off and on again: only turning it on asks, and the earlier consent is not
  // remembered.
  for (const asked of [1, 1, 2]) {
    await press('a3d-meshHeatmapEnable')
    await expect.poll(() => dialogs).toHaveLength(asked)
  }
  expect(dialogs[1]).toMatch(/^Fitur ini berat/)
  await close()
})
