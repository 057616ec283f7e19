import { type DesignElement, ET } from '../../contract/design-element'
import { coneRadiusMm, FLANGE_PER_CONE } from '../../core/geometry/cone'
import { holeRadiusOf, isAcousticDivider } from '../../core/geometry/interior/panel-record'
import { boxDims } from '../design/box-dims'
import { isMultiWayActive, numberIn } from '../design/form-values'
import { isEnglish, tr } from '../shell/i18n/tr'
import { isHalfTyped } from '../shell/input/field-entry'
import { field, listen } from '../shell/input/fields'
import { page, publish } from '../shell/page'
import { g, toast } from '../shell/page-helpers'
import { DS } from './design-state'
import { applyEdit } from './edits/edit'
import { type GroupPlace, holesFit, mountingRadiusMm, refittedTo } from './edits/shelf-holes'
import { nameOf } from './list/element-commands'
import { commitChange } from './sheets/repaint'

/** The driver groups as their holes know them. One that was removed stays until another takes its name. */
let known: GroupPlace[] = []

/** Diameter of the single driver's cone, mm. */
let single: number | undefined

/** An opened project keeps its holes as they are. */
const forgetDrivers = () => {
  known = []
  single = undefined
}

/** After a change of the driver groups: a hole that was fitted to one of them follows its name and its driver. */
export function followDrivers(): void {
  if (!isMultiWayActive()) followSingleDriver()
  const former = known
  const present = (page.groupLayoutPositions?.() ?? []).map(entry => noted(entry, former))
  known = [...present, ...former.filter(({ grp }) => !present.some(group => group.grp.id === grp.id))]
  const shelves = DS.elements.filter(
    ({ type, holeGroupLabel }) => type === ET.V_SHELF && typeof holeGroupLabel === 'string',
  )
  const told = shelves.flatMap(shelf => follow(shelf, former, present) ?? [])
  if (!told.length) return
  toast(told.join(' '))
  commitChange()
}

/** The record itself changes with its group. While a cone's area is typed anew, the last one counts. */
function noted(group: GroupPlace, former: GroupPlace[]): GroupPlace {
  const { id, label, driver } = group.grp
  const last = former.find(({ grp }) => grp.id === id)
  return {
    ...group,
    grp: { id, label, driver: mountingRadiusMm(group) > 0 ? { ...driver } : last?.grp.driver },
  }
}

/** Tells what became of the shelf's holes when their driver is another one now. */
function follow(shelf: DesignElement, former: GroupPlace[], present: GroupPlace[]): string | undefined {
  const isNamed = ({ grp }: GroupPlace) => grp.label === shelf.holeGroupLabel
  const was = former.find(isNamed)
  const now = was && (present.find(({ grp }) => grp.id === was.grp.id) ?? present.find(isNamed))
  if (!now) return undefined
  shelf.holeGroupLabel = now.grp.label
  if (mountingRadiusMm(was) === mountingRadiusMm(now)) return undefined
  const bd = boxDims()
  const isRefitted = applyEdit(shelf, refittedTo(shelf, was, now, bd))
  const [hole, needed] = [holeRadiusOf(shelf, bd.iW), mountingRadiusMm(now)].map(
    r => `Ø${Math.round(2 * r)}mm`,
  )
  const [name, label] = [nameOf(shelf), now.grp.label]
  if (!isRefitted)
    return isEnglish()
      ? `⚠ The hole of ${name} stays at ${hole}, but the new driver of "${label}" needs ${needed}`
      : `⚠ Lubang ${name} tetap ${hole}, padahal driver baru "${label}" butuh ${needed}`
  // It may have been moved since, or its driver was.
  const isInPlace = holesFit(shelf, now, bd)
  const warning = isInPlace ? '' : tr('des_panel_position_warning').replace('{group}', () => label)
  const text = isEnglish()
    ? `The hole of ${name} was fitted to the new driver of "${label}": ${hole}`
    : `Lubang ${name} disesuaikan dengan driver baru "${label}": ${hole}`
  return `${isInPlace ? '✓' : '⚠'} ${text}${warning}`
}

/** A bandpass box has its driver in the divider, whose hole was typed: it stays, and whoever has typed it is told. */
function followSingleDriver(): void {
  const cone = 2 * coneRadiusMm(numberIn(g, 'Sd'))
  if (!cone || isHalfTyped(field('Sd'))) return
  const former = single
  single = cone
  const told = DS.elements.filter(isAcousticDivider).flatMap(divider => {
    const hole = Math.round(2 * holeRadiusOf(divider, boxDims().iW))
    if (!holds(hole, former) || holds(hole, cone)) return []
    return isEnglish()
      ? `⚠ The hole of ${nameOf(divider)} stays at Ø${hole}mm, but the new driver's cone is Ø${Math.round(cone)}mm`
      : `⚠ Lubang ${nameOf(divider)} tetap Ø${hole}mm, padahal konus driver baru Ø${Math.round(cone)}mm`
  })
  if (told.length) toast(told.join(' '))
}

/** The cone passes through the hole, and its basket rests on the rim. */
const holds = (hole: number, cone = 0) => hole >= Math.floor(cone) && hole < FLANGE_PER_CONE * cone

listen('Sd', 'change', followDrivers)

const published = publish({ followDrivers, forgetDrivers })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
