import type { BoxDims } from '../../contract/box-dims'
import type { DesignElement } from '../../contract/design-element'
import type { SimMetrics } from '../../contract/simulation'
import { rounded, storedSize } from '../../core/numbers'
import { boxDims } from '../design/box-dims'
import type { BuiltPort } from '../design/built-port'
import { isMultiWayActive } from '../design/form-values'
import { isPortBuilt, presentBox } from '../design/present-design'
import { getBuiltPort, ownResult } from '../design/simulation'
import { page } from '../shell/page'
import { g } from '../shell/page-helpers'

/** The box type of a cabinet whose driver groups each have a box, a port and a driver of their own. */
export const MULTI_WAY = 'multi-way'

/** What the drawings and lists show of the form's cabinet, and of its own result alone. */
export interface DrawnCabinet extends BoxDims {
  material: string
  boxType: string
  bracing: string
  joint: string
  isLined: boolean
  /** cm² */
  Sd: number
  port?: BuiltPort
  /** L, as it is simulated. */
  volume?: number
  /** Absent while a simulation is due, and after a failure. */
  metrics?: SimMetrics
}

/** L, as it will be simulated: a bandpass box counts with both its chambers. */
function askedVolume(): number {
  const { type, volume, volumeBeyondDivider = 0 } = presentBox()
  return type === 'bandpass' ? volume + volumeBeyondDivider : volume
}

/** The cabinet at this moment. No picture keeps it. */
export function drawnCabinet(): DrawnCabinet {
  const boxType = isMultiWayActive() ? MULTI_WAY : g('boxType') || 'ported'
  const result = ownResult()
  return {
    ...boxDims(),
    material: g('material') || 'mdf',
    boxType,
    bracing: g('bracingType') || 'single',
    joint: g('cornerJoint') || 'dado',
    isLined: g('damping') !== 'none',
    Sd: storedSize(g('Sd'), 530),
    port: isPortBuilt() ? getBuiltPort(result) : undefined,
    volume: boxType === MULTI_WAY ? undefined : rounded(result?.metrics.boxVolume ?? askedVolume(), 1),
    metrics: result?.metrics,
  }
}

/** None while the designer isn't loaded. */
export const drawnElements = (): DesignElement[] => page.DS?.elements ?? []
