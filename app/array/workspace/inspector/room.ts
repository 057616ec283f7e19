/*
 * Builds the panel for the four measurements of the room, each with its own range from
 * ROOM_RANGES.
 */
import { html } from 'lit-html'
import type { Room } from '../../model/array-project'
import { ROOM_RANGES } from '../../model/venue-limits'
import { num } from './number-field'

/**
 * `room: true` makes the commit step of num draw the room again. The last note asks for the
 * audience area to be adjusted by hand, as nothing here changes it.
 */
export const roomInspector = (room: Room) => html`
  <h3>Ruangan</h3>
  ${num(room, 'w', 'Lebar (m)', 0.5, { ...ROOM_RANGES.w, room: true })}
  ${num(room, 'l', 'Panjang dari bibir panggung (m)', 0.5, { ...ROOM_RANGES.l, room: true })}
  ${num(room, 'h', 'Tinggi (m)', 0.5, { ...ROOM_RANGES.h, room: true })}
  ${num(room, 'stage', 'Kedalaman panggung (m)', 0.5, { ...ROOM_RANGES.stage, room: true })}
  <p class="note">Kotak ruangan ini hanya untuk orientasi visual. Tambahkan objek "Dinding/Objek" untuk penghalang nyata. Pantulan lantai keras tersedia pada "Susunan grid" sebuah grup sub, yang dibuat di Sub Designer; pantulan dinding dan difraksi belum dimodelkan.</p>
  <p class="note">Semua dihitung untuk "Area penonton": setelah mengubah ruangan, sesuaikan juga area itu.</p>
`
