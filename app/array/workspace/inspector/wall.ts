/*
 * Shows the fields of a wall or object and handles mirroring and deleting it. The fields write
 * straight to the wall, and each change ends in showWalls, which rebuilds the walls, redraws the
 * lists, schedules the map and saves.
 */
import { html } from 'lit-html'
import type { ArrayWall } from '../../model/array-project'
import { WALL_BLOCK_DB } from '../../model/prediction/propagation'
import { demandPlaces } from '../../model/venue-limits'
import { unlessRefused } from '../cabinet-allowance'
import { nextId, P, save } from '../project-store'
import { redraw } from '../redraw'
import { select } from '../select'
import { mirrored } from './mirrored'
import { nameField } from './name-field'
import { num, place, row3 } from './number-field'
import { sec } from './section'

export const wallInspector = (wall: ArrayWall) => html`
  <h3>Dinding / Objek</h3>
  ${nameField(wall, 'Nama objek')}
  ${sec('Posisi pusat', place(wall, showWalls))}
  ${sec('Dimensi', row3(wall, ['w', 'h', 'd'], ['Lebar', 'Tinggi', 'Dalam'], 0.1, showWalls))}
  ${sec('Rotasi', num(wall, 'ry', 'Putar sumbu-Y (°)', 1, { on: showWalls }))}
  <p class="note">Memblokir jalur suara langsung (−${WALL_BLOCK_DB}dB) di belakangnya — bukan sekadar hiasan visual. Bukan model pantulan/difraksi penuh.</p>
  <div class="fields-2">
    <button type="button" @click=${() => unlessRefused(() => duplicateWall(wall))}>Duplikat cermin</button>
    <button type="button" class="btn-danger" @click=${() => deleteWall(wall)}>Hapus objek</button>
  </div>
`

/** The list shows their size. */
function showWalls(): void {
  redraw.buildWalls()
  redraw.renderLists()
  redraw.scheduleMap()
  save()
}

function duplicateWall(wall: ArrayWall): void {
  // Comes before anything is changed, so a refusal for lack of room leaves the project as it was.
  demandPlaces(P, 'walls')
  // The new id follows the spread; the other way round, the copy would keep the id of the
  // original.
  const copy = { ...mirrored(wall, 'x', 'ry'), id: nextId() }
  P.walls.push(copy)
  select('wall', copy.id)
  showWalls()
}

function deleteWall(wall: ArrayWall): void {
  P.walls = P.walls.filter(other => other !== wall)
  // Moves the selection off the wall that was just removed, before the redraws.
  select('aud', null)
  showWalls()
}
