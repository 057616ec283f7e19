/*
 * Draws the project's walls as see-through boxes with their edges, the selected one in a look of
 * its own, and lists the boxes for picking. The two commands it provides redraw the whole set or
 * what is marked; select() calls the second once the selection has changed.
 */
import { type Group, Matrix4 } from 'three'
import { D2R } from '../../../../core/geometry/angles'
import type { ArrayWall } from '../../model/array-project'
import { P } from '../project-store'
import { provide } from '../redraw'
import { selection } from '../selection'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { bodyLook } from './lit-looks'
import { drawnApart } from './parts'
import { pickable } from './pickable'
import { BOX, edgesOf, repeated, sized } from './shapes'

const WALL = bodyLook({ color: '#b08968', opacity: 0.55 })
const SELECTED = bodyLook({ color: '#b08968', emissive: '#332211', opacity: 0.75 })
const EDGES = lineLook(themeColour('ray'), { opacity: 0.4 })

const selectedWall = () => (selection.sel.kind === 'wall' ? selection.sel.id : null)

function draw(part: Group, { id, x, y, z, w, h, d, ry }: ArrayWall): void {
  // The size is applied first, then the turn, then the position. Scaled after the turn, a wall
  // that stands askew would be sheared.
  const pose = new Matrix4()
    .makeRotationY((ry || 0) * D2R)
    .setPosition(x, y, z)
    .multiply(sized(w, h, d))
  const box = repeated(BOX, selectedWall() === id ? SELECTED : WALL, [pose])
  part.add(box, lines(edgesOf(pose), EDGES))
  pickable.walls.push(Object.assign(box, { userData: { kind: 'wall' as const, id } }))
}

const walls = drawnApart({ items: () => P.walls, draw, picked: ['walls'], marked: () => [selectedWall()] })

provide({ buildWalls: walls.redrawAll, markWalls: walls.redrawMarked })
