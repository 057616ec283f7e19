/*
 * Lets the assistant add, delete and edit the elements of the box interior. Each handler finds its
 * element in the shared design state, refuses what the system manages itself, makes the change and
 * then has the views, the element list and, where needed, the simulation follow. Mistakes in the
 * arguments are thrown, whereas an unknown id or a protected element is answered with an ordinary
 * sentence. An edit can also be tried out on a copy, which returns the layout warnings and leaves
 * the design alone.
 */
import { ADDABLE_KINDS, EDITABLE_FIELDS, type ELEMENT_TOOLS } from '../../../contract/assistant/element-tools'
import type { ArgumentsOf } from '../../../contract/assistant/tools'
import { type DesignElement, ET } from '../../../contract/design-element'
import { placeOf } from '../../../core/geometry/interior/element-place'
import { isAcousticDivider } from '../../../core/geometry/interior/panel-record'
import { given } from '../../../core/given'
import { refreshChamberVolumeState } from '../../chambers/chamber-state'
import { isMultiWayActive } from '../../design/form-values'
import { isPortBuilt } from '../../design/present-design'
import { addSelected, createElement, DS, elementById } from '../../designer/design-state'
import { schedSimWithElements, schedUpdate3D, syncToSimulation } from '../../designer/hand-off'
import { deleteElementById } from '../../designer/list/element-commands'
import { updateElementPanel } from '../../designer/list/element-list'
import type { ElementOptions } from '../../designer/new-element'
import { redrawAllViews } from '../../designer/sheets/repaint'
import { tr } from '../../shell/i18n/tr'
import { chamberError } from '../state/caveats'
import { layoutWarnings } from '../state/designer-layout'
import type { Handlers } from './handler'
import { newPlace } from './new-place'

/** The system keeps these itself. */
const isProtected = ({ type, groupMarker }: DesignElement) => type === ET.DRIVER || groupMarker

const nameOf = ({ type, label }: DesignElement) => (label ? `${type} "${label}"` : type)

/**
 * Gives the position as shares of the box with two decimals, such as `@ (0.50, 0.25, 0.10)`.
 */
function at(element: DesignElement): string {
  const shares = Object.values(placeOf(element)).map(share => share.toFixed(2))
  return `@ (${shares.join(', ')})`
}

export const elementHandlers: Handlers<keyof typeof ELEMENT_TOOLS> = {
  add_designer_element(args) {
    // Searching the list, rather than merely testing for membership, gives `kind` the narrow type
    // that the calls below need.
    const kind = ADDABLE_KINDS.find(addable => addable === args.elementType)
    if (!kind) throw new Error(`elementType tidak dikenal: ${args.elementType}`)
    if (kind === ET.PORT && !isPortBuilt()) throw new Error(tr('des_no_port'))
    // Runs before the new element joins `DS.elements`, so the place is chosen against the existing
    // ones only.
    const { nx, ny, nz } = newPlace(kind, given({ nx: args.nx, ny: args.ny, nz: args.nz }), DS.elements)
    const element = createElement(
      kind,
      nx,
      ny,
      nz,
      kind === ET.V_SHELF ? shelfOptions(args) : given({ kind: args.kind }),
    )
    addSelected(element)
    refreshChamberVolumeState()
    redrawAllViews()
    updateElementPanel()
    // Only a divider alters the air volumes that are simulated, so other additions do not trigger
    // this.
    if (isAcousticDivider(element)) syncToSimulation()
    // Worked out after the chamber state has been refreshed, so that the effect described takes in
    // the new divider.
    const note = isAcousticDivider(element) ? ` sebagai ACOUSTIC DIVIDER (${dividerEffect()})` : ''
    return `Elemen ditambahkan: ${kind} ${at(element)}${note} — id:${element.id}`
  },

  delete_designer_element({ id }) {
    const element = elementById(id)
    if (!element) return `Elemen id:${id} tidak ditemukan (mungkin sudah terhapus).`
    if (isProtected(element)) {
      return `Elemen id:${id} (${element.type}) tidak bisa dihapus lewat tool ini — driver utama/group marker dikelola otomatis oleh sistem, bukan elemen lepas.`
    }
    deleteElementById(element.id)
    // The element object is still held here after its removal from the design, so its name and
    // place can be told.
    return `Elemen dihapus: ${nameOf(element)} ${at(element)} (id:${id})`
  },

  delete_designer_elements({ ids }) {
    if (!ids.length) throw new Error('ids harus array berisi minimal 1 id elemen.')
    const [deleted, skipped]: string[][] = [[], []]
    // Each id is looked up afresh. An id given twice is deleted the first time and listed as not
    // found the second, so two equal ids end as 1/2. Skipped ids do not stop the rest.
    for (const id of ids) {
      const element = elementById(id)
      if (!element) skipped.push(`id:${id} (tidak ditemukan)`)
      else if (isProtected(element)) {
        skipped.push(
          `id:${id} (${element.type}, driver utama/group marker tidak bisa dihapus lewat tool ini)`,
        )
      } else {
        deleted.push(`${nameOf(element)} (id:${id})`)
        deleteElementById(element.id)
      }
    }
    const rest = skipped.length ? `. Dilewati: ${skipped.join(', ')}` : ''
    return `Dihapus ${deleted.length}/${ids.length}: ${deleted.join(', ') || '(tidak ada)'}${rest}`
  },

  update_designer_element(args) {
    const { id } = args
    const element = elementById(id)
    if (!element) return `Elemen id:${id} tidak ditemukan.`
    if (isProtected(element)) {
      return `Elemen id:${id} (${element.type}) tidak bisa diedit lewat tool ini — driver utama/group marker dikelola otomatis oleh sistem. Gunakan set_driver_groups (lateralOffset/verticalOffset/acousticOffset, atau port*/duct*/horn*Offset) untuk memindahkannya.`
    }
    // Stands before the dry run as well, so a preview is refused for the same reasons as the real
    // edit.
    checkEdit(element, args)
    // Testing for null keeps 0 as a real value, for instance `nx: 0`. Whatever is not an editable
    // field is left out and never reaches the element.
    const fields = Object.keys(EDITABLE_FIELDS).filter(field => args[field] != null)
    if (!fields.length) {
      return `Elemen id:${id} (${element.type}) tidak ada field yang diubah — sertakan minimal satu field (nx/ny/nz/span.../angleDeg).`
    }
    const edit = Object.fromEntries(fields.map(field => [field, args[field]]))
    if (args.dryRun) return JSON.stringify(preview(element, edit))
    // Changes the object in place, so the design and any other holder of this element see the
    // edit. The redraws must come after it.
    Object.assign(element, edit)
    redrawAllViews()
    updateElementPanel()
    schedUpdate3D()
    schedSimWithElements()
    // The name is read after the edit, so a renamed element appears under its new label.
    return `Elemen diupdate: ${nameOf(element)} (id:${id}) — field diubah: ${fields.join(', ')}.`
  },
}

/** A divider splits the simulated air only where the chamber model accepts it, and driver groups don't use that model. */
function dividerEffect(): string {
  // Asked first, because in multi-way mode the answer of the chamber model would say nothing about
  // the groups' volumes.
  if (isMultiWayActive()) {
    return 'di mode Multi-Way volume grup TIDAK ikut berubah — terapkan volume chamber dengan apply_chamber_geometry_volume'
  }
  const refusal = chamberError()
  return refusal
    ? `⚠ ${refusal} Lihat panel Chamber di sidebar`
    : 'box sekarang benar-benar terbagi jadi Chamber A/B independen, lihat panel Chamber di sidebar'
}

/** Each axis takes the spans that it has, and only a lateral shelf turns. */
function shelfOptions(args: ArgumentsOf<'add_designer_element'>): ElementOptions {
  const { spanNxStart, spanNxEnd, spanNyStart, spanNyEnd, spanNzStart, spanNzEnd, angleDeg } = given(args)
  // Any role other than `acoustic_divider` becomes structural without complaint, unlike in
  // `checkEdit`. For a transverse shelf the depth span and the angle are dropped even if they were
  // sent.
  return {
    role: args.role === 'acoustic_divider' ? 'acoustic_divider' : 'structural',
    spanNyStart,
    spanNyEnd,
    ...(args.axis === 'transverse'
      ? { axis: 'transverse', spanNxStart, spanNxEnd }
      : { spanNzStart, spanNzEnd, angleDeg }),
  }
}

/**
 * Throws on the first rule that is broken and changes nothing itself, so a refused edit leaves the
 * element as it was.
 */
function checkEdit(element: DesignElement, edit: ArgumentsOf<'update_designer_element'>): void {
  const { id, type } = element
  const { role, angleDeg, label } = given(edit)
  if (role !== undefined && type !== ET.V_SHELF) {
    throw new Error(`role hanya berlaku untuk v_shelf — elemen id:${id} adalah ${type}.`)
  }
  if (role !== undefined && role !== 'structural' && role !== 'acoustic_divider') {
    throw new Error(`role harus 'structural' atau 'acoustic_divider', dapat: ${JSON.stringify(role)}.`)
  }
  // An unset angle counts as 0. Sending 0 for such an element, or repeating the present angle,
  // therefore needs no confirmation, while going from 0 to 15 does.
  const angle = element.angleDeg ?? 0
  if (angleDeg !== undefined && angleDeg !== angle && !edit.confirmAngleChange) {
    throw new Error(
      `angleDeg elemen id:${id} saat ini ${angle}° — mengubahnya ke ${angleDeg}° butuh confirmAngleChange:true. Field ini biasanya SENGAJA dimiringkan untuk mengikuti bentuk shell (wedge/pentagon/taper) — kalau tujuannya cuma menghilangkan spanRangeWarning, coba perpendek spanNzStart/spanNzEnd dulu TANPA mengubah angleDeg. Hanya set confirmAngleChange:true kalau user memang minta orientasi elemen ini diubah.`,
    )
  }
  // A label that is not sent passes; one made up of spaces only is refused.
  if (label?.trim() === '') throw new Error(`label elemen id:${id} tidak boleh kosong.`)
}

/** The checks see a copy of the element, so nothing has to be put back. */
function preview(element: DesignElement, edit: object) {
  // The element is recognised by identity, and the others are shared with the live design, so the
  // layout checks must not write to what they are given.
  const edited = DS.elements.map(other => (other === element ? { ...element, ...edit } : other))
  const warnings = Object.values(layoutWarnings(edited)).flat()
  return {
    dryRun: true,
    wouldChange: Object.keys(edit),
    previewWarnings: warnings,
    summary: warnings.length
      ? `PREVIEW (belum di-commit): ${warnings.length} warning akan muncul kalau perubahan ini diterapkan.`
      : 'PREVIEW (belum di-commit): tidak ada warning terdeteksi untuk perubahan ini.',
  }
}
