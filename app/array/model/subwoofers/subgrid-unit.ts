import type { SubGroup } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { subModelOf } from './sub-model'

/**
 * One cabinet of a sub group as a subwoofer of its own: `x`, `z`, `delay` and `pol` read and write its entries in
 * the group's lists. It holds nothing itself, so make it anew for every operation.
 */
export class SubgridUnit {
  readonly fromGroup = true
  /** "Sub Array 1 #3" is the third cabinet of "Sub Array 1". */
  readonly name: string
  readonly model: string
  readonly group: SubGroup
  /** Counted from 0, row by row from the front. */
  readonly index: number
  readonly #depth: number

  constructor(group: SubGroup, index: number, depth: number) {
    this.name = `${group.name} #${index + 1}`
    this.model = group.model
    this.group = group
    this.index = index
    this.#depth = depth
  }

  get x(): number {
    return this.group.elementX?.[this.index] ?? this.group.x
  }
  set x(x: number) {
    this.group.elementX ??= []
    this.group.elementX[this.index] = x
  }

  get y(): number {
    return this.group.elementY?.[this.index] ?? this.group.y
  }

  get z(): number {
    return this.group.elementZ?.[this.index] ?? this.group.z
  }
  set z(z: number) {
    this.group.elementZ ??= []
    this.group.elementZ[this.index] = z
  }

  /** Depth of the front face, from where the cabinet radiates. */
  get acousticZ(): number {
    return this.z + (this.facingBack ? -1 : 1) * (this.#depth / 2)
  }

  get delay(): number {
    return this.group.elementDelayMs?.[this.index] ?? 0
  }
  set delay(ms: number) {
    this.group.elementDelayMs ??= []
    this.group.elementDelayMs[this.index] = ms
  }

  get pol(): boolean {
    return Boolean(this.group.elementPol?.[this.index])
  }
  set pol(inverted: boolean) {
    this.group.elementPol ??= []
    this.group.elementPol[this.index] = Boolean(inverted)
  }

  get facingBack(): boolean {
    return Boolean(this.group.elementFacingBack?.[this.index])
  }

  get layout(): 'gradient' | 'stack' {
    return this.group.subgrid.layout ?? 'gradient'
  }
}

/** The cabinets of a group in their order. */
export function subgridUnits(group: SubGroup, models: Catalogue): SubgridUnit[] {
  const depth = subModelOf(group, models)?.d || 0
  return (group.elementX ?? []).map((_, index) => new SubgridUnit(group, index, depth))
}
