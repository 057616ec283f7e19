import type { BoxDims } from '../../contract/box-dims'
import type { DesignElement } from '../../contract/design-element'
import { storedSize } from '../../core/numbers'
import { boxDims } from '../design/box-dims'
import { simData } from '../design/simulation'
import { page } from '../shell/page'
import { g } from '../shell/page-helpers'

/** What the pictures show of the single-driver form. */
export interface DrawnCabinet extends BoxDims {
  material: string
  boxType: string
  bracing: string
  joint: string
  isLined: boolean
  /** cm² */
  Sd: number
  /** cm */
  portDiam: number
  /** cm, as the last result recommends it. */
  portLength: number
}

/** The cabinet at this moment. No picture keeps it. */
export const drawnCabinet = (): DrawnCabinet => ({
  ...boxDims(),
  material: g('material') || 'mdf',
  boxType: g('boxType') || 'ported',
  bracing: g('bracingType') || 'single',
  joint: g('cornerJoint') || 'dado',
  isLined: g('damping') !== 'none',
  Sd: storedSize(g('Sd'), 530),
  portDiam: storedSize(g('portDiam'), 7),
  portLength: storedSize(simData?.metrics?.portRecommendation?.length, 15),
})

/** None while the designer isn't loaded. */
export const drawnElements = (): DesignElement[] => page.DS?.elements ?? []

/** For each driver group, the port that the last multi-way result recommends. */
export const recommendedPorts = () =>
  page.multiwayData?.bands?.map(band => band.unfilteredMetrics?.portRecommendation) ?? []
