import { Group, Matrix4 } from 'three'
import { D2R } from '../../../../core/geometry/angles'
import { clearGroupResources } from '../../../display/disposal'
import { P } from '../project-store'
import { provide } from '../redraw'
import { selection } from '../selection'
import { rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { bodyLook } from './lit-looks'
import { pickable } from './pickable'
import { BOX, edgesOf, repeated, sized } from './shapes'

const group = new Group()
scene.add(group)

const WALL = bodyLook({ color: '#b08968', opacity: 0.55 })
const SELECTED = bodyLook({ color: '#b08968', emissive: '#332211', opacity: 0.75 })
const EDGES = lineLook(themeColour('ray'), { opacity: 0.4 })

function fill(): void {
  clearGroupResources(group)
  pickable.walls = P.walls.map(wall => {
    const { id, x, y, z, w, h, d, ry } = wall
    const pose = new Matrix4()
      .makeRotationY((ry || 0) * D2R)
      .setPosition(x, y, z)
      .multiply(sized(w, h, d))
    const isSelected = selection.sel.kind === 'wall' && selection.sel.id === id
    const box = repeated(BOX, isSelected ? SELECTED : WALL, [pose])
    group.add(box, lines(edgesOf(pose), EDGES))
    return Object.assign(box, { userData: { kind: 'wall' as const, id } })
  })
}

provide({ buildWalls: () => rebuildBeforeFrame(fill) })
