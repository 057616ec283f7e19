import type { PanelResonance, Shell } from '../../../contract/simulation'
import { sum, sumOf } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import type { CabinetDesign } from '../cabinet'
import { demandShell } from '../plausible'
import { panelResonances } from '../results/panel-resonance'
import type { Design } from './checked-groups'

/** What the boxes are taken to be built of when a request brings no shell. */
export const USUAL_BUILD: CabinetDesign['options'] = { damping: 'foam', wallThick: 18 }

/** mm: no sub-box is lower inside. */
const LOWEST_SLICE = 100

/** The one shell around all groups; none in a request without sizes. */
export function sharedShell(options: Design['options']): Shell | undefined {
  if ((options.W ?? options.H ?? options.D ?? null) === null) return undefined
  const shell: Shell = {
    material: options.material ?? 'mdf',
    damping: options.damping ?? USUAL_BUILD.damping,
    bracing: options.bracing ?? 'none',
    wallThick: options.wallThick ?? 0,
    W: options.W ?? 0,
    H: options.H ?? 0,
    D: options.D ?? 0,
    massLoadingKgM2: options.massLoadingKgM2 ?? 0,
    tiltDeg: 0,
    taperDeg: 0,
    noseWidthMm: 0,
    noseLengthMm: 0,
  }
  demandShell(shell)
  return shell
}

/**
 * The sub-boxes lie one above the other, each as wide and deep as the shell and as high as its share of the litres.
 * Those typed for a tweeter take nothing from the cones.
 */
export function sliceResonances(
  shell: Shell,
  groups: Design['groups'],
  volumes: readonly number[],
): PanelResonance[][] {
  const walls = 2 * shell.wallThick
  const total = sum(volumes)
  const ofCones = sumOf(volumes, (volume, i) => (takesShare(groups[i]) ? volume : 0))
  return volumes.map((volume, i) => {
    const share = volume / (takesShare(groups[i]) ? ofCones : total)
    const height = Math.max(LOWEST_SLICE, (shell.H - walls) * share)
    return panelResonances({ ...shell, H: height + walls })
  })
}
