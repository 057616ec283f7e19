export interface MeshReport {
  /** Class names of the 3-D library. */
  type: string
  geometry?: string
  /** What a click on the object selects. */
  userDataKind?: string
}

/** What the 3-D scene tells of itself to tests and the console. It fills this in when it has arrived. */
export const sceneReport = {
  speakerMeshes: (): MeshReport[] => [],
  /** null while the venue mesh has no heatmap. */
  meshHeatmap: (): object | null => null,
}
