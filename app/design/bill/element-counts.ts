import { type DesignElement, ET } from '../../../contract/design-element'

/** What a cabinet holds, as the bills of materials list it. */
export interface ElementCounts {
  braceCount: number
  dividerPresent: boolean
  terminalCount: number
  dampingCount: number
  reflectors: DesignElement[]
  /** How many of each kind, in the order in which the kinds first appear. */
  hardwareByKind: Record<string, number>
}

export function countElements(elements: DesignElement[]): ElementCounts {
  const of = (type: string) => elements.filter(element => element.type === type)
  const hardware = new Map<string, number>()
  for (const { kind } of of('hardware')) {
    const name = kind || 'handle'
    hardware.set(name, (hardware.get(name) ?? 0) + 1)
  }
  return {
    braceCount: of('h_brace').length,
    dividerPresent: of('v_shelf').some(({ role }) => role === 'acoustic_divider'),
    terminalCount: of('terminal').length,
    dampingCount: of('damping').length,
    reflectors: of('reflector'),
    hardwareByKind: Object.fromEntries(hardware),
  }
}

/** While there is no designer. */
export const USUAL_ELEMENTS: ElementCounts = {
  braceCount: 2,
  dividerPresent: false,
  terminalCount: 0,
  dampingCount: 0,
  reflectors: [],
  hardwareByKind: {},
}

export const usualBraces = (thickMm: number): DesignElement[] =>
  Array.from({ length: USUAL_ELEMENTS.braceCount }, (_, id) => {
    return { id, type: ET.H_BRACE, nx: 0.5, ny: 0.5, nz: 0.5, thickMm }
  })
