import type { NetworkPanel } from '../../contract/cad'
import { toRadians } from '../../core/geometry/angles'
import { toTenth } from '../../core/numbers'
import type { DuctWall, DuctWalls } from './duct-walls'
import type { FlatPanel } from './panel-sheet'

/** A wall with its name; `qty` is 2 where both walls of a duct are alike. */
interface DuctPanel {
  name: string
  qty: number
  wall: DuctWall
}

function ductPanels(ducts: DuctWalls[]): DuctPanel[] {
  return ducts.flatMap(({ number, a, b }) =>
    a.start.mitre || a.end.mitre
      ? [
          { name: `Duct ${number} A`, qty: 1, wall: a },
          { name: `Duct ${number} B`, qty: 1, wall: b },
        ]
      : [{ name: `Duct ${number}`, qty: 2, wall: a }],
  )
}

export const ductCutList = (ducts: DuctWalls[], innerWidth: number): NetworkPanel[] =>
  ductPanels(ducts).map(({ name, qty, wall }) => ({
    name,
    qty,
    lengthMm: toTenth(wall.length),
    heightStartMm: toTenth(wall.start.height),
    heightEndMm: toTenth(wall.end.height),
    note: [`${toTenth(innerWidth)} mm wide`, ...mitreNotes(wall)].join('; '),
  }))

/** Every panel as often as it is cut. The outline is the face toward the duct, its start at the left. */
export const ductSheet = (ducts: DuctWalls[], innerWidth: number): FlatPanel[] =>
  ductPanels(ducts).flatMap(({ name, qty, wall }) => {
    const notes = mitreNotes(wall)
    const panel = {
      outline: [
        { x: 0, y: 0 },
        { x: wall.length, y: 0 },
        { x: wall.length, y: innerWidth },
        { x: 0, y: innerWidth },
      ],
      holes: [],
      mitred: notes.length > 0,
      labels: [name, ...notes],
    }
    return Array.from({ length: qty }, () => panel)
  })

/** How far the back of a panel of thickness T reaches past its face: T · tan(mitre). */
function mitreNotes({ start, end }: DuctWall): string[] {
  const note = (place: string, mitre: number) => {
    const reach = Math.abs(Math.tan(toRadians(mitre))).toFixed(2)
    return `${place} mitred ${Math.abs(mitre)}°, back ${reach} × thickness ${mitre > 0 ? 'longer' : 'shorter'}`
  }
  return [
    ...(start.mitre ? [note('start', start.mitre)] : []),
    ...(end.mitre ? [note('end', end.mitre)] : []),
  ]
}
