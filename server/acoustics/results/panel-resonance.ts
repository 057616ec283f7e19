import { MAT_INFO } from '../../../contract/shell-materials'
import type { PanelResonance, Shell } from '../../../contract/simulation'
import { type Face, faces } from '../shell'

/** What the damping adds to a panel, kg/m²: fibre filling lies loose, foam is glued on, a bitumen pad is 2 mm thick. */
const LINING: Record<Shell['damping'], number> = { none: 0, foam: 0.6, polyester: 0, wool: 0, bitumen: 4 }

/** Into how many fields braces divide the width and the height of an upright panel. An H-brace lies flat. */
const FIELDS: Record<Shell['bracing'], { width: number; height: number }> = {
  none: { width: 1, height: 1 },
  single: { width: 1, height: 2 },
  double: { width: 1, height: 3 },
  x: { width: 2, height: 2 },
  perimeter: { width: 1, height: 1 },
}

const POISSON = 0.3

/** Lowest resonance of each face, Hz. */
export function panelResonances(shell: Shell): PanelResonance[] {
  const { density, E } = MAT_INFO[shell.material]
  const thickness = shell.wallThick / 1000
  // D = E h³ / 12(1 − ν²), N·m
  const rigidity = (E * 1e9 * thickness ** 3) / (12 * (1 - POISSON ** 2))
  const mass = density * thickness + shell.massLoadingKgM2 + LINING[shell.damping]
  const speed = Math.sqrt(rigidity / mass)
  return faces(shell).map(face => ({ name: face.name, freq: Math.round(speed * shapeFactor(face, shell)) }))
}

/** f / √(D/m), 1/m² */
function shapeFactor(face: Face, { bracing }: Shell): number {
  // Floor and top don't feel a brace that lies across the cabinet.
  const fields = face.isUpright || bracing === 'x' ? FIELDS[bracing] : FIELDS.none
  const a = face.width / fields.width
  const b = face.height / fields.height
  if (bracing === 'perimeter') {
    // A frame along all edges clamps them: f = 22.37/2π · √(1/a⁴ + 0.605/a²b² + 1/b⁴) (Leissa 1969).
    return (22.37 / (2 * Math.PI)) * Math.sqrt(1 / a ** 4 + 0.605 / (a * b) ** 2 + 1 / b ** 4)
  }
  // Glued joints give way, so that a panel rings like one that is only supported: f = π/2 · (1/a² + 1/b²).
  return (Math.PI / 2) * (1 / a ** 2 + 1 / b ** 2)
}
