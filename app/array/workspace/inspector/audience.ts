/*
 * Builds the inspector's forms for the main audience floor and for additional areas, which are
 * rectangles or polygons. Both kinds of plane share the same floor fields, bound directly to the
 * record that is shown. Only the main floor passes a handler of its own, because microphones are
 * adjusted along with it.
 */
import { html } from 'lit-html'
import type { AudienceArea, AudiencePlane, PolygonArea, RectangleArea } from '../../model/array-project'
import { followEars } from '../../model/microphone-height'
import { FLOOR_RANGES } from '../../model/venue-limits'
import { beforeEdit, changed, P } from '../project-store'
import { select } from '../select'
import { nameField } from './name-field'
import { num } from './number-field'
import { sec } from './section'

/** One title for both, so they open and close together. */
const SIZE_SECTION = 'Dimensi & lantai'

/** What the main floor and a rectangular tier have in common. */
const floorFields = (floor: AudiencePlane | RectangleArea, thickness: unknown, on?: () => void) => html`
  ${num(floor, 'w', 'Lebar (m)', 0.5, { ...FLOOR_RANGES.w, room: true, on })}
  ${num(floor, 'z0', 'Jarak baris depan (m)', 0.5, { ...FLOOR_RANGES.z0, room: true, on })}
  ${num(floor, 'z1', 'Jarak baris belakang (m)', 0.5, { ...FLOOR_RANGES.z1, room: true, on })}
  ${thickness}
  ${num(floor, 'ear', 'Tinggi telinga di depan (m)', 0.1, { ...FLOOR_RANGES.ear, room: true, on })}
  ${num(floor, 'rake', 'Kemiringan lantai (°)', 0.5, { ...FLOOR_RANGES.rake, room: true, on })}
`

export function audienceInspector(aud: AudiencePlane) {
  const change = () => {
    // By now `aud` holds the typed value, so the state to compare with has to come from the
    // store's record of before the edit.
    const former = beforeEdit()
    for (const mic of P.mic) {
      // Each microphone is paired by id with its former self and the former floor. One that has no
      // former self brings the former floor alone.
      followEars(mic, aud, { ...former.mic.find(({ id }) => id === mic.id), aud: former.aud })
    }
    // Comes after the loop, so that the change is reported with the microphones already adjusted.
    changed(true)
  }
  return html`
    <h3>Area penonton</h3>
    ${sec(
      SIZE_SECTION,
      floorFields(
        aud,
        num(aud, 'floorThickness', 'Tebal lantai visual (m)', 0.05, {
          ...FLOOR_RANGES.floorThickness,
          room: true,
        }),
        change,
      ),
    )}
  `
}

/**
 * A polygon has no width or rows to type, hence the choice of fields by shape.
 */
export const areaInspector = (area: AudienceArea) => html`
  <h3>Area penonton tambahan</h3>
  ${nameField(area, 'Nama area')}
  ${sec(
    SIZE_SECTION,
    html`${area.shape === 'poly' ? polygonFields(area) : rectangleFields(area)}
      <p class="note">Area ini tidak menghalangi suara ke kursi di bawahnya. Untuk itu tambahkan "Dinding/Objek" seukurannya.</p>
      <button type="button" class="btn-danger" @click=${() => deleteArea(area)}>Hapus area</button>`,
  )}
`

/**
 * Kept apart from the ear height: raising a balcony from 3 to 4 m moves its whole plane and leaves
 * `ear` as it was.
 */
const elevation = (area: AudienceArea) =>
  num(area, 'elev', 'Ketinggian area dari lantai utama (m)', 0.1, { ...FLOOR_RANGES.elev, room: true })

/**
 * Passes no handler to the floor fields, so editing a tier doesn't run the microphone adjustment
 * above.
 */
const rectangleFields = (area: RectangleArea) => html`
  ${floorFields(
    area,
    num(area, 'thickness', 'Tebal balkon visual (m)', 0.05, { ...FLOOR_RANGES.thickness, room: true }),
  )}
  ${elevation(area)}
  <p class="note">Tier penonton tambahan (balkoni/mezzanine) — dengan heatmap SPL sendiri, terpisah dari lantai utama. "Ketinggian" menggeser seluruh bidang ini naik/turun relatif ke datum lantai utama (bukan menambah ke tinggi telinga).</p>
`

const polygonFields = (area: PolygonArea) => html`
  <p class="note">Bentuk custom (polygon), ${area.points.length} titik — digambar lewat "+ Area custom (gambar)". Untuk ubah bentuknya, hapus dan gambar ulang.</p>
  ${num(area, 'ear', 'Tinggi telinga (m)', 0.1, { ...FLOOR_RANGES.ear, room: true })} ${elevation(area)}
`

function deleteArea(area: AudienceArea): void {
  // Compares the records themselves, so another area of the same name stays.
  P.areas = P.areas.filter(other => other !== area)
  // The selection leaves the deleted area before the change is reported; an id that is no longer
  // found would leave the inspector empty.
  select('aud', null)
  changed(true)
}
