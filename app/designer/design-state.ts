import type { ChamberId, ChamberTypes } from '../../contract/chamber-model'
import { type DesignElement, ET } from '../../contract/design-element'
import { isAcousticDivider } from '../../core/geometry/interior/panel-record'
import { boxDims } from '../design/box-dims'
import { isPortBuilt } from '../design/present-design'
import { publish } from '../shell/page'
import { type ElementOptions, newElement } from './new-element'

/** The cabinet's interior and how it is shown. Others replace `elements` whole: never keep the list. */
export const DS = {
  /** In the order of their making, which is that of the drawing and of the list. */
  elements: [] as DesignElement[],
  selected: null as number | null,
  /** While the cabinet has any of them, only these are drawn and can be hit. */
  isolateIds: new Set<number>(),
  /** Step of a drag, of the grid and of the keys; 0 while snapping is off. */
  snapMm: 10,
  showGrid: true,
  showDims: true,
  showProjection: true,
  wireframe2D: true,
  showElementIds: true,
  showHeatmap: false,
  /** The chamber whose litres a press on empty space revealed. */
  selectedChamberId: null as ChamberId | null,
}

/** The kind of each chamber by its id. Who owns a chamber, and which panel divides, stands on the elements. */
export let chambersConfig: ChamberTypes = { 'chamber-a': 'sealed' }

let nextId = 1

/** A record with the next id; a panel is as thick as the walls. Adding it to the design is the caller's matter. */
export function createElement(
  type: string,
  nx = 0.5,
  ny = 0.5,
  nz = 0.5,
  opts: ElementOptions = {},
): DesignElement {
  const id = nextId++
  // Unseen, it would be placed once more, and both would be cut.
  if (isolatedElements().length) DS.isolateIds.add(id)
  else DS.isolateIds.clear()
  return newElement({ id, type, nx, ny, nz }, { thickMm: boxDims().T, ...opts })
}

export function clearElements(): void {
  DS.elements = []
  DS.selected = null
  DS.isolateIds.clear()
  nextId = 1
}

export const elementById = (id: unknown) => DS.elements.find(element => element.id === id)

/** What the cabinet is built with. A port that it has no use for only keeps its place. */
export const builtElements = () =>
  isPortBuilt() ? DS.elements : DS.elements.filter(({ type }) => type !== ET.PORT)

export const selectedElement = () => builtElements().find(({ id }) => id === DS.selected)

/** Those that are shown alone; none while all are shown. */
export const isolatedElements = () =>
  DS.isolateIds.size ? builtElements().filter(({ id }) => DS.isolateIds.has(id)) : []

/** What is drawn and can be hit. */
export function visibleElements(): DesignElement[] {
  const isolated = isolatedElements()
  return isolated.length ? isolated : builtElements()
}

/** The one that splits the cabinet into chambers. */
export const acousticDivider = () => DS.elements.find(isAcousticDivider)

export function addSelected(element: DesignElement): void {
  DS.elements.push(element)
  DS.selected = element.id
}

const published = publish({
  DS,
  ET,
  createElement,
  get _elIdCounter() {
    return nextId
  },
  set _elIdCounter(id) {
    nextId = id
  },
  get chambersConfig() {
    return chambersConfig
  },
  set chambersConfig(kinds) {
    chambersConfig = kinds ?? { 'chamber-a': 'sealed' }
  },
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
