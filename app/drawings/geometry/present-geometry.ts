import type { BoxDims } from '../../../contract/box-dims'
import type { DriverGroup } from '../../../contract/driver-group'
import type { DriverPlacement, GeometryModel, Metadata } from '../../../contract/geometry-model'
import type { Port } from '../../../contract/simulation'
import { toDegrees } from '../../../core/geometry/angles'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { type Place, placeOf } from '../../../core/geometry/interior/element-place'
import { MM_PER_INCH } from '../../../core/geometry/openings'
import { buildPanels } from '../../../core/geometry/shell/panels'
import type { ShellSize } from '../../../core/geometry/shell/walls'
import { builtPort, hasPort } from '../../design/built-port'
import { isMultiWayActive, numberIn } from '../../design/form-values'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { groupDrivers, placementsIn } from './driver-placements'
import { type Design, geometryModelOf } from './geometry-model'

/** Where the designer's default set has the driver. */
const USUAL_PLACE = { nx: 0.5, ny: 0.65, nz: 0 }

const elementsOf = (kind: string) => page.DS?.elements?.filter(({ type }) => type === kind) ?? []

/** Where each driver's centre is: every unit of `groups`, or the single one at its element. `r`: its cone's radius, cm. */
export function placementsFor(
  box: ShellSize,
  mwOn: boolean | undefined,
  groups: readonly DriverGroup[],
  r: number,
): DriverPlacement[] {
  const single = () => ({ ...placeOf(elementsOf('driver')[0] ?? USUAL_PLACE), r })
  return placementsIn(box, mwOn ? groupDrivers(groups, box) : [single()])
}

/**
 * The same for callers on the page. All lengths are cm; `hw` and `hd` are half the outer width and depth, `H` is the
 * whole height, and `defaultR` a tenth of the single cone's radius. The back's half sizes are given for a wedge or a
 * taper, the tip's width and the nose's length for a nose.
 */
export function computeDriverPlacements(
  mwOn: boolean | undefined,
  groups: readonly DriverGroup[],
  hw: number,
  hd: number,
  T: number,
  defaultR: number,
  H: number,
  backHalfH = H / 2,
  backHalfW = hw,
  nose = { width: 0, length: 0 },
): DriverPlacement[] {
  const degrees = (halfLoss: number) => toDegrees(Math.atan(halfLoss / hd))
  const box = {
    W: 20 * hw,
    H: 10 * H,
    D: 20 * hd,
    T: 10 * T,
    backH: 20 * backHalfH,
    backW: 20 * backHalfW,
    tiltDeg: degrees(H / 2 - backHalfH),
    taperDeg: degrees(hw - backHalfW),
    noseWidthMm: 10 * nose.width,
    noseLengthMm: 10 * nose.length,
  }
  return placementsFor(box, mwOn, groups, 10 * defaultR)
}

/** Each field replaces what the page would say. Null counts as given, except for `box`, `driver` and `port`. */
type GeometryState = Partial<Pick<Design, 'chamberModel'>> & {
  box?: BoxDims | null
  driver?: { Sd?: number } | null
  port?: Partial<Port> | null
  portElement?: Partial<Place> | null
  portLengthMm?: number | null
  boxType?: string | null
  mwOn?: boolean | null
  groups?: DriverGroup[] | null
  meta?: Partial<Metadata> | null
  basketOD_mm?: number | null
}

const given = <Value>(value: Value | undefined, live: Value) => (value === undefined ? live : value)

/** The design as it is now, in millimetres. */
export function buildGeometryModel(state: GeometryState = {}): GeometryModel {
  const box = state.box || page.boxDims?.()
  if (!box) {
    throw new Error(
      'buildGeometryModel: no cabinet dimensions available (pass state.box, or call in a page where boxDims() exists)',
    )
  }
  const boxType = given(state.boxType, presentBoxType()) || 'sealed'
  const mwOn = given(state.mwOn, isMultiWayActive()) ?? false
  const groups = given(state.groups, page.driverGroups) ?? []
  const coneArea = inCm2((state.driver || page.getDriver?.())?.Sd)
  const port = page.getBuiltPort?.() ?? builtPort({})
  return geometryModelOf({
    box,
    boxType,
    mwOn,
    groups,
    placements: placementsFor(box, mwOn, groups, coneRadiusMm(coneArea) / 10),
    coneArea,
    basketMm: given(state.basketOD_mm, numberIn(g, 'basketIn') * MM_PER_INCH) ?? 0,
    port: {
      ...(state.port ? builtPort(state.port) : port),
      length: port.length ?? (state.portLengthMm ?? 0) / 10,
    },
    portElements: given(state.portElement && [state.portElement], elementsOf('port')) ?? [],
    chamberModel: given(state.chamberModel, page.CHAMBER_MODEL) ?? null,
    metadata: { ...metadataOf(boxType), ...state.meta },
  })
}

/** A duct and chamber path counts before the chosen type, unless it leaves that type's port. */
function presentBoxType(): string {
  const [segments, frontSegments] = [page.networkSegments, page.networkFrontSegments]
  const hasPath = segments?.length || frontSegments?.length
  return hasPath && !hasPort(g('boxType'), { segments, frontSegments }) ? 'network' : g('boxType')
}

/** A cone's area below 1 can only be meant in m². */
const inCm2 = (Sd = 0) => (Sd >= 1 ? Sd : Sd > 0 ? Sd * 10_000 : 530)

const metadataOf = (boxType: string): Metadata => ({
  name: g('projName') || 'QUORSEL Design',
  date: new Date().toISOString().slice(0, 10),
  material: g('material') || 'mdf',
  boxType,
  massLoadingKgM2: numberIn(g, 'massLoadingKgM2'),
})

const published = publish({ computeDriverPlacements, buildGeometryModel, buildPanels })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
