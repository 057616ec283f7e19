import { Color, Group, MeshLambertMaterial, Vector3 } from 'three'
import { clearGroupResources, keep } from '../../../display/disposal'
import { P } from '../project-store'
import { provide } from '../redraw'
import { selection } from '../selection'
import { ORDER } from './drawing-order'
import { rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { pickable } from './pickable'
import { BALL, placed, sized } from './shapes'

const group = new Group()
scene.add(group)

const MICROPHONE = keep(new MeshLambertMaterial({ color: '#9aa3b2', transparent: true }))
const PLOTTED = keep(new MeshLambertMaterial({ emissive: '#333', transparent: true }))
PLOTTED.color = themeColour('ray')
const STAND = lineLook(new Color('#9aa3b2'))

function fill(): void {
  clearGroupResources(group)
  pickable.microphones = P.mic.map(({ id, x, y, z }) => {
    const isPlotted = selection.selMic === id
    const radius = isPlotted ? 0.45 : 0.32
    const ball = placed(BALL, isPlotted ? PLOTTED : MICROPHONE, sized(radius, radius, radius, x, y, z))
    // Listening points lie in the maps, most often a little under them.
    ball.renderOrder = ORDER.overMaps
    group.add(ball)
    return Object.assign(ball, { userData: { kind: 'mic' as const, id } })
  })
  const stands = P.mic.flatMap(({ x, y, z }) => [new Vector3(x, 0, z), new Vector3(x, y, z)])
  if (stands.length > 0) group.add(lines(stands, STAND, ORDER.overMaps))
}

provide({ buildMics: () => rebuildBeforeFrame(fill) })
