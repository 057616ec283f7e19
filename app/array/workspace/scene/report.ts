/*
 * Lists type, geometry and kind of the speakers' meshes for the scene report.
 */
import type { Mesh, Object3D } from 'three'
import { type MeshReport, sceneReport } from '../scene-report'
import { pickables } from './pickable'
import { group } from './speakers'

const reportOf = (object: Object3D): MeshReport => ({
  type: object.type,
  geometry: (object as Partial<Mesh>).geometry?.type,
  userDataKind: object.userData.kind,
})

// What is drawn, then what a click can meet.
sceneReport.speakerMeshes = () => {
  // Comes first: it runs the waiting rebuilds, so the group read next is current too.
  const { cabinets, hitBoxes } = pickables()
  return [...group.children.flatMap(speaker => speaker.children), ...cabinets, ...hitBoxes].map(reportOf)
}
