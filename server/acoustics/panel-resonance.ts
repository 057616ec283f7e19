import type { PanelResonance, Shell } from '../../contract/simulation'
import { type Face, faces } from './shell'

/** Density kg/m³ and Young's modulus Pa. */
export const SHELL_MATERIALS: Record<Shell['material'], { name: string; density: number; modulus: number }> =
  {
    mdf: { name: 'MDF', density: 750, modulus: 3.5e9 },
    birch: { name: 'Birch Plywood', density: 620, modulus: 6.5e9 },
    hdf: { name: 'HDF', density: 900, modulus: 4.5e9 },
    particle: { name: 'Particle Board', density: 680, modulus: 2.5e9 },
    solid: { name: 'Solid Wood', density: 600, modulus: 8e9 },
  }

/** What the damping adds to a panel, kg/m²: fibre filling lies loose, foam is glued on, a bitumen pad is 2 mm thick. */
const LINING: Record<Shell['damping'], number> = { none: 0, foam: 0.6, polyester: 0, wool: 0, bitumen: 4 }

/** Into how many fields a brace divides the longer and the shorter side of a panel. */
const FIELDS: Record<Shell['bracing'], { long: number; short: number }> = {
  none: { long: 1, short: 1 },
  single: { long: 2, short: 1 },
  double: { long: 3, short: 1 },
  x: { long: 2, short: 2 },
  perimeter: { long: 1, short: 1 },
}

const POISSON = 0.3

/** Lowest resonance of each face, Hz. */
export function panelResonances(shell: Shell): PanelResonance[] {
  const { density, modulus } = SHELL_MATERIALS[shell.material]
  const thickness = shell.wallThick / 1000
  // D = E h³ / 12(1 − ν²), N·m
  const rigidity = (modulus * thickness ** 3) / (12 * (1 - POISSON ** 2))
  const mass = density * thickness + shell.massLoadingKgM2 + LINING[shell.damping]
  const speed = Math.sqrt(rigidity / mass)
  return faces(shell).map(face => ({ name: face.name, freq: Math.round(speed * shapeFactor(face, shell)) }))
}

/** f / √(D/m), 1/m² */
function shapeFactor({ width, height, isUpright }: Face, { bracing }: Shell): number {
  // H-braces are frames that lie across the cabinet; floor and top don't feel them.
  const isHeld = isUpright || bracing === 'x'
  const fields = isHeld ? FIELDS[bracing] : FIELDS.none
  const long = Math.max(width, height) / fields.long
  const short = Math.min(width, height) / fields.short
  if (bracing === 'perimeter') {
    // A frame along all edges clamps them: f = 22.37/2π · √(1/a⁴ + 0.605/a²b² + 1/b⁴) (Leissa 1969).
    return (22.37 / (2 * Math.PI)) * Math.sqrt(1 / long ** 4 + 0.605 / (long * short) ** 2 + 1 / short ** 4)
  }
  // Glued joints give way, so that a panel rings like one that is only supported: f = π/2 · (1/a² + 1/b²).
  return (Math.PI / 2) * (1 / long ** 2 + 1 / short ** 2)
}
