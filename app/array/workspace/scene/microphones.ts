import { Color, Group, MeshLambertMaterial, Vector3 } from 'three'
import { P } from '../project-store'
import { provide } from '../redraw'
import { selection } from '../selection'
import { clearGroupResources, keep } from './disposal'
import { rebuildBeforeFrame, scene } from './frame'
import { lineLook, lines } from './lines'
import { pickable } from './pickable'
import { BALL, placed, sized } from './shapes'

const group = new Group()
scene.add(group)

const MICROPHONE = keep(new MeshLambertMaterial({ color: '#9aa3b2' }))
const PLOTTED = keep(new MeshLambertMaterial({ color: '#fff', emissive: '#333' }))
const STAND = lineLook(new Color('#9aa3b2'))

function fill(): void {
  clearGroupResources(group)
  pickable.microphones = P.mic.map(({ id, x, y, z }) => {
    const isPlotted = selection.selMic === id
    const radius = isPlotted ? 0.45 : 0.32
    const ball = placed(BALL, isPlotted ? PLOTTED : MICROPHONE, sized(radius, radius, radius, x, y, z))
    group.add(ball)
    return Object.assign(ball, { userData: { kind: 'mic' as const, id } })
  })
  const stands = P.mic.flatMap(({ x, y, z }) => [new Vector3(x, 0, z), new Vector3(x, y, z)])
  if (stands.length > 0) group.add(lines(stands, STAND))
}

provide({ buildMics: () => rebuildBeforeFrame(fill) })
