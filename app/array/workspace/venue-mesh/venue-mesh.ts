import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Group,
  type Matrix4,
  Mesh,
  MeshBasicMaterial,
  Vector3,
} from 'three'
import type { SerializedBVH } from 'three-mesh-bvh'
import { clearGroupResources, keep } from '../../../display/disposal'
import { P } from '../project-store'
import { redraw } from '../redraw'
import { scene } from '../scene/frame'
import { fittedScale, middleOf, type Placement, poseOf } from './placement'
import type { ReadModel } from './reading/model-reader.worker'

const venueMeshG = new Group()
scene.add(venueMeshG)

const LOOK = keep(
  new MeshBasicMaterial({
    color: '#8aa0c0',
    transparent: true,
    opacity: 0.35,
    side: DoubleSide,
    forceSinglePass: true,
    depthWrite: false,
  }),
)

/** The model of the real venue. It belongs to this window, not to the project. */
export interface VenueMesh extends Placement {
  fileName: string
  object3d: Mesh
  /** Where it stands, from the model's own units to the room. Every move brings another matrix. */
  pose: Matrix4
  /** Finds the triangles that a ray meets. */
  tree: SerializedBVH
}

export let venueMeshState: VenueMesh | null = null

/** Takes the place of the present model. */
export function showVenueMesh(fileName: string, { position, tree }: ReadModel): void {
  const shape = new BufferGeometry()
  shape.setAttribute('position', new BufferAttribute(position, 3))
  shape.setIndex(new BufferAttribute(tree.index!, 1))
  shape.computeBoundingBox()
  const scale = fittedScale(shape.boundingBox!.getSize(new Vector3()), P.room)
  const middleZ = middleOf(P.room)
  const placement: Placement = { scale, offsetX: 0, offsetY: 0, offsetZ: 0, middleZ, rotationY: 0 }
  const object3d = new Mesh(shape, LOOK)
  object3d.matrixAutoUpdate = false

  clearGroupResources(venueMeshG)
  venueMeshG.add(object3d)
  venueMeshState = { ...placement, fileName, object3d, tree, pose: place(object3d, placement) }
}

/** Puts the model where its numbers say. A later change of the room doesn't move it. */
export function applyVenueMeshTransform(): void {
  if (!venueMeshState) return
  venueMeshState.pose = place(venueMeshState.object3d, venueMeshState)
  redraw.scheduleMeshHeatmap()
}

function place(object3d: Mesh, placement: Placement): Matrix4 {
  const pose = poseOf(placement)
  object3d.matrix.copy(pose)
  object3d.matrixWorldNeedsUpdate = true
  redraw.requestRender()
  return pose
}

export function removeVenueMesh(): void {
  clearGroupResources(venueMeshG)
  venueMeshState = null
  redraw.requestRender()
}

export const isVenueMeshVisible = () => venueMeshG.visible

/** Hides the model without losing it. Its heatmap stays. */
export function setVenueMeshVisible(visible: boolean): void {
  venueMeshG.visible = visible
  redraw.requestRender()
}
