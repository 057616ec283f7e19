import { type BufferGeometry, LineSegments, type Material, Mesh, Raycaster, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import type { DesignElement } from '../../../../contract/design-element'
import type { DriverGroup } from '../../../../contract/driver-group'
import { newDriverGroup, newHornConfig } from '../../../multiway/groups/driver-groups'
import { exampleCabinet, exampleDesign } from '../example-design'
import { extentOf } from '../extent-of'
import { frameOf } from '../frame'
import { CabinetModel, type ModelDesign } from './model'
import { updateDivider3DPosition } from './parts/chambers'
import { MATERIALS, WALL_PLANES } from './parts/materials'

function built(given: Partial<ModelDesign> = {}): CabinetModel {
  const model = new CabinetModel()
  model.rebuild(exampleDesign(given))
  return model
}

const madeOf = (model: CabinetModel, material: Material) =>
  model.children.filter(part => part instanceof Mesh && part.material === material)

const divider = (fields: Partial<DesignElement> = {}): DesignElement => ({
  ...{ id: 1, type: 'v_shelf', role: 'acoustic_divider', nx: 0.5, ny: 0.5, nz: 0.5 },
  ...fields,
})

const WEDGE = exampleCabinet({ shape: 'trapezoid', tiltDeg: 8 })
const TAPERED = exampleCabinet({ shape: 'tapered', taperDeg: 8 })

describe('the shell', () => {
  it('has its sides between top and bottom, its ends within all four, and stands on the floor', () => {
    const model = built()
    const panels = [...madeOf(model, MATERIALS.baffle), ...madeOf(model, MATERIALS.wall)]
    expect(panels.map(panel => extentOf(panel).join(' '))).toEqual([
      '-15.7,15.7 -28.2,28.2 18.2,20',
      '-15.7,15.7 -28.2,28.2 -20,-18.2',
      '-17.5,17.5 28.2,30 -20,20',
      '-17.5,17.5 -30,-28.2 -20,20',
      '15.7,17.5 -28.2,28.2 -20,20',
      '-17.5,-15.7 -28.2,28.2 -20,20',
    ])
    expect([-30, 30].map(y => model.localToWorld(new Vector3(0, y, 0)).y)).toEqual([0, 40])
  })

  it.each([
    ['wedge', WEDGE, 'y', 27.19],
    ['wedge that grows', exampleCabinet({ shape: 'pentagon', tiltDeg: -8, noseLengthMm: 150 }), 'y', 32.81],
    ['tapered box', TAPERED, 'x', 14.69],
  ] as const)('slopes both walls of a %s to the back edge', (_, cabinet, axis, half) => {
    const [, ...sloped] = madeOf(built({ cabinet }), MATERIALS.wall)
    for (const [i, side] of [1, -1].entries()) {
      const backEdge = new Vector3(0, 0, -0.5).applyMatrix4(sloped[i].matrix)
      expect(backEdge[axis]).toBeCloseTo(side * half, 2)
      expect(backEdge.z).toBeCloseTo(-20)
    }
  })

  it('cuts off the lining where a wedge has no cavity', () => {
    const model = built({ cabinet: WEDGE })
    const isKept = (y: number, z: number) =>
      WALL_PLANES.every(plane => plane.distanceToPoint(model.localToWorld(new Vector3(0, y, z))) > 0)
    expect([isKept(28, 18), isKept(28, -18), isKept(-28, -18), isKept(25, -18)]).toEqual([
      true,
      false,
      false,
      true,
    ])
  })

  it('gives a tapered box no mass layer and no chambers', () => {
    const counts = [exampleCabinet(), WEDGE, TAPERED].map(cabinet => {
      const model = built({ cabinet, hasMassLayer: true, elements: [divider()] })
      return [madeOf(model, MATERIALS.massLayer).length, model.chambers.children.length].join()
    })
    expect(counts).toEqual(['6,3', '6,3', '0,0'])
  })
})

describe('the interior', () => {
  const ports = (model: CabinetModel) => model.children.filter(({ name }) => name === 'port')
  const ofGroup = (fields: Partial<DriverGroup>) =>
    built({
      groups: [{ ...newDriverGroup('Low'), boxType: 'ported', ...fields }],
      placements: [{ x: -4, y: 10, z: 18.2, r: 10, label: 'Low', group: 0 }],
    })
  /** Mouth, and where the tube ends. */
  const runs = (model: CabinetModel) =>
    ports(model).map(port =>
      [0, port.children[0].scale.z]
        .map(z => new Vector3(0, 0, z).applyMatrix4(port.matrix).toArray())
        .map(point => point.map(cm => Number(cm.toFixed(1))).join())
        .join(' to '),
    )
  const unit = { lateralOffset: 0, verticalOffset: 0, acousticOffset: 50 }

  it('has the single port at its fixed place, unless the box is sealed', () => {
    expect(runs(built())).toEqual(['6.1,-10.5,18.1 to 6.1,-10.5,3.1'])
    expect(runs(built({ cabinet: exampleCabinet({ port: undefined }) }))).toEqual([])
  })

  it('draws a slot with its corners, and a round port without', () => {
    const reachesCorner = (isSlot: boolean) => {
      const port = { width: 200, height: 60, isSlot, count: 1, length: 15 }
      const [channel] = ports(built({ cabinet: exampleCabinet({ port }) }))[0].children as Mesh[]
      const { position } = channel.geometry.attributes
      return Array.from({ length: position.count }, (_, i) =>
        new Vector3().fromBufferAttribute(position, i).applyMatrix4(channel.matrix),
      ).some(({ x, y }) => x > 9.9 && y > 2.9)
    }
    expect([true, false].map(reachesCorner)).toEqual([true, false])
  })

  it.each<[string, Partial<DriverGroup>, string[]]>([
    ['lower for a positive offset', { portVerticalOffset: 60 }, ['-4,-10,18.2 to -4,-10,3.2']],
    [
      'on the back when pushed past it',
      { portAcousticOffset: 900, portLengthMm: 100 },
      ['-4,-4,-18.2 to -4,-4,-8.2'],
    ],
    [
      'one for each unit',
      { portCount: 2, portUnits: [{ ...unit, exitWall: 'side' }, unit] },
      ['-16.6,-4,13.2 to -1.6,-4,13.2', '-4,-4,13.2 to -4,-4,-1.8'],
    ],
    ['one when the units are too few', { portCount: 2, portUnits: [unit] }, ['-4,-4,18.2 to -4,-4,3.2']],
    ['none beside a path', { internal: { segments: [{ type: 'chamber', volume: 5 }] } }, []],
  ])("places a group's ports: %s", (_, fields, expected) => {
    expect(runs(ofGroup(fields))).toEqual(expected)
  })

  it('staggers the ducts behind their driver, and shows a horn in place of the cone', () => {
    const duct = {
      type: 'duct',
      length: 300,
      areaStart: 60,
      areaEnd: 60,
      turnAngle: 0,
      fill: 'none',
    } as const
    const model = ofGroup({
      horn: newHornConfig(),
      internal: { segments: [duct, { type: 'chamber', volume: 5 }] },
    })
    expect(madeOf(model, MATERIALS.duct).map(box => extentOf(box).join(' '))).toEqual([
      '-5.99,0.99 6.51,13.49 -14.6,15.4',
      '-8.06,-2.94 7.44,12.56 7.27,12.4',
    ])
    expect(madeOf(model, MATERIALS.cone)).toEqual([])
    expect(extentOf(madeOf(model, MATERIALS.flare)[0]).join(' ')).toBe('-19,11 2.5,17.5 5.38,20')
  })
})

describe('the chambers', () => {
  const along = (model: CabinetModel, axis: number) =>
    model.chambers.children.map(mesh => `${mesh.userData.chamberId ?? 'panel'} ${extentOf(mesh)[axis]}`)

  it.each([exampleCabinet(), WEDGE])('lie left and right of a divider, or before and behind it', cabinet => {
    expect(along(built({ cabinet, elements: [divider({ nx: 0.25 })] }), 0)).toEqual([
      'panel -8.75,-6.95',
      'chamber-a -15.7,-8.75',
      'chamber-b -6.95,15.7',
    ])
    const turned = { angleDeg: 90, spanNzStart: -0.25, spanNzEnd: 0.75 }
    for (const across of [{ axis: 'transverse', nz: 0.25 } as const, turned])
      expect(along(built({ cabinet, elements: [divider(across)] }), 2)).toEqual([
        'panel 8.2,10',
        'chamber-a 10,18.2',
        'chamber-b -18.2,8.2',
      ])
  })

  it.each([[[divider({ spanNzEnd: 0.979 })]], [[divider(), divider()]]])(
    'are one without one whole wall',
    elements => {
      expect(along(built({ elements }), 0)).toEqual(['chamber-a -15.7,15.7'])
    },
  )

  it('keep air on both sides of a dragged divider', () => {
    const [lateral, transverse, turned, free] = [
      divider(),
      divider({ axis: 'transverse' }),
      divider({ angleDeg: 90 }),
      divider({ planPoints: { p1: { nx: 0.5, nz: 0 }, p2: { nx: 0.5, nz: 1 } } }),
    ]
    for (const one of [lateral, transverse, turned, free])
      updateDivider3DPosition(frameOf(WEDGE), one, new Vector3(-99, 0, 99))
    expect(lateral).toMatchObject({ nx: expect.closeTo(18 / 314), nz: 0.5 })
    expect(transverse).toMatchObject({ nx: 0.5, nz: expect.closeTo(18 / 364) })
    expect(turned).toMatchObject({
      nx: 0.5,
      nz: expect.closeTo(18 / 364),
      spanNzEnd: expect.closeTo(0.5 + 18 / 364),
    })
    expect(free.planPoints?.p1).toEqual({ nx: expect.closeTo(18 / 314), nz: 0 })
  })

  it('are met by a ray before any frame, and in wireframe only the divider shows', () => {
    const { children } = built({ elements: [divider()], isWireframe: true }).chambers
    const ray = new Raycaster(new Vector3(99, 39, 0), new Vector3(-1, 0, 0))
    const met = new Set(ray.intersectObjects(children, false).map(({ object }) => object))
    expect(met.size).toBe(3)
    expect(children.map(mesh => mesh.children.length)).toEqual([1, 0, 0])
  })
})

it('releases every shape of a model that the next one does not use', () => {
  const design = exampleDesign({ cabinet: WEDGE, elements: [divider()], isWireframe: true })
  const model = built(design)
  const shapes = () => {
    const found = new Set<BufferGeometry>()
    model.traverse(part => (part instanceof Mesh || part instanceof LineSegments) && found.add(part.geometry))
    return found
  }
  const held = shapes()
  for (const shape of held) shape.addEventListener('dispose', () => held.delete(shape))
  model.rebuild(design)
  const used = shapes()
  expect([...held].filter(shape => !used.has(shape))).toEqual([])
})
