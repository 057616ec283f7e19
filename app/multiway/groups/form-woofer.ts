import { GROUP_DRIVER_FIELDS } from '../../../contract/driver-figures'
import type { DriverGroup, GroupDriver } from '../../../contract/driver-group'
import type { SimulateRequest } from '../../../contract/simulation'
import { rounded } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import { type Form, numberIn } from '../../design/form-values'
import { portRecord } from '../../design/simulation-request'
import { detectDriverPresetMatch } from './driver-record'

type Box = Pick<SimulateRequest['box'], 'type' | 'internal'>

/** The form's woofer as a group has it, with its box where a group can have that. A tweeter is none. */
export function wooferOf(form: Form, box: Box): Partial<DriverGroup> {
  const figures = GROUP_DRIVER_FIELDS.map(field => [field, numberIn(form, field)])
  const driver: GroupDriver = Object.fromEntries(figures)
  if (!takesShare({ driver })) return {}
  return {
    driver,
    driverModelName: detectDriverPresetMatch(driver),
    basketIn: numberIn(form, 'basketIn') || null,
    ...boxOf(form, box),
  }
}

/** A duct and chamber path counts before the box type. */
function boxOf(form: Form, { type, internal }: Box): Partial<DriverGroup> {
  if (internal || (type !== 'sealed' && type !== 'ported')) return {}
  const { diameter, count, shape, widthMm, heightMm, lengthMm } = portRecord(form)
  return {
    boxType: type,
    volume: numberIn(form, 'boxVolume'),
    tuningFreq: numberIn(form, 'tuningFreq'),
    portShape: shape ?? 'round',
    portDiamCm: diameter,
    portCount: count || 1,
    slotPortWMm: widthMm ? rounded(widthMm, 1) : null,
    slotPortHMm: heightMm ?? null,
    portLengthMm: lengthMm ?? null,
  }
}
