/*
 * Draws the microphones as balls on thin stands, and lists the balls for rays to select. An edit
 * only asks for `fill`, which runs once before the next frame or ray and replaces the whole group
 * and list together.
 */
import { Color, Group, Vector3 } from 'three'
import { clearGroupResources } from '../../../display/disposal'
import { P } from '../project-store'
import { provide } from '../redraw'
import { selection } from '../selection'
import { ORDER } from './drawing-order'
import { rebuildBeforeFrame, scene } from './frame'
import { themeColour } from './inks'
import { lineLook, lines } from './lines'
import { bodyLook } from './lit-looks'
import { pickable } from './pickable'
import { BALL, repeated, sized } from './shapes'

const group = new Group()
scene.add(group)

const MICROPHONE = bodyLook({ color: '#9aa3b2' })
const PLOTTED = bodyLook({ emissive: '#333' })
// Assigned, because the constructor would copy the colour and a change of theme would then miss
// it.
PLOTTED.color = themeColour('ray')
const STAND = lineLook(new Color('#9aa3b2'))

function fill(): void {
  clearGroupResources(group)
  pickable.microphones = P.mic.map(({ id, x, y, z }) => {
    const isPlotted = selection.selMic === id
    const radius = isPlotted ? 0.45 : 0.32
    // The ball has a radius of 1, so the scale is the radius in metres.
    const pose = sized(radius, radius, radius, x, y, z)
    // Listening points lie in the maps, most often a little under them.
    const ball = repeated(BALL, isPlotted ? PLOTTED : MICROPHONE, [pose], ORDER.overMaps)
    group.add(ball)
    return Object.assign(ball, { userData: { kind: 'mic' as const, id } })
  })
  // All stands share one object, each a pair of points from the floor up.
  const stands = P.mic.flatMap(({ x, y, z }) => [new Vector3(x, 0, z), new Vector3(x, y, z)])
  if (stands.length > 0) group.add(lines(stands, STAND, ORDER.overMaps))
}

provide({ buildMics: () => rebuildBeforeFrame(fill) })
