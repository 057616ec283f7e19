// The left panel: everything the project holds.
import { render } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import type { ArrayMic, ArrayWall, AudienceArea } from '../../model/array-project'
import { P } from '../project-store'
import { provide, redraw } from '../redraw'
import { select } from '../select'
import { selection } from '../selection'
import { gangPanel } from './gang'
import { listItem } from './list-item'
import './lists.css'
import { speakerTree } from './speaker-tree'

const VENUE_COLOR = '#9AA3B2'

/**
 * The room and the audience floor exist once, so their rows carry a null id. The areas come after
 * them, keyed by their own ids.
 */
function venue() {
  const { room, aud, areas } = P
  const size = `${room.w}×${room.l}×${room.h} m`
  const floorSize = `${aud.w}×${Math.round(aud.z1 - aud.z0)} m`
  return [
    listItem({ kind: 'room', id: null, name: 'Ruangan', sub: size, swatch: VENUE_COLOR }),
    listItem({
      kind: 'aud',
      id: null,
      name: 'Area penonton (lantai)',
      sub: floorSize,
      swatch: VENUE_COLOR,
    }),
    repeat(areas, ({ id }) => id, areaItem),
  ]
}

function areaItem(area: AudienceArea) {
  const { id, name, elev } = area
  // A polygon tells its number of points, a rectangle its width and depth: w 8 from z0 2 to z1 15
  // gives "8×13 m".
  const extent =
    area.shape === 'poly'
      ? `polygon (${area.points.length} titik)`
      : `${area.w}×${Math.round(area.z1 - area.z0)} m`
  return listItem({ kind: 'area', id, name, sub: `${extent}, +${elev || 0}m`, swatch: '#FFAB40' })
}

const microphones = () => repeat(P.mic, ({ id }) => id, microphoneItem)

function microphoneItem({ id, name }: ArrayMic) {
  const sub = selection.selMic === id ? 'ditampilkan' : ''
  // Sets selMic and clears autoFixMsg first, so that select() already finds both up to date.
  const choose = () => {
    selection.selMic = id
    selection.autoFixMsg = null
    select('mic', id)
  }
  return listItem({ kind: 'mic', id, name, sub, swatch: '#FFFFFF', choose })
}

const walls = () => repeat(P.walls, ({ id }) => id, wallItem)

const wallItem = ({ id, name, w, h, d }: ArrayWall) =>
  listItem({ kind: 'wall', id, name, sub: `${w}×${h}×${d} m`, swatch: '#b08968' })

/**
 * Element ids against the functions that build their content. The functions are called anew at
 * each redraw, so they read the project as it stands then.
 */
const SECTIONS = {
  'a3d-venueList': venue,
  'a3d-spkList': speakerTree,
  'a3d-gangPanel': gangPanel,
  'a3d-micList': microphones,
  'a3d-wallList': walls,
}

/** Redraws in place: what is being typed, scrolled or dragged stays. */
function renderLists(): void {
  for (const [id, content] of Object.entries(SECTIONS)) {
    const section = document.getElementById(id)
    // A section that the page lacks is skipped, and the others still render.
    if (section) render(content(), section)
  }
  redraw.showSubs()
}

provide({ renderLists })
