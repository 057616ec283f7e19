/*
 * Draws how the cabinet's top panel meets a side for the chosen joint, and fills in the table that
 * describes it. Each joint pairs its table texts with a drawing made of pieces measured in wall
 * thicknesses, so one set of proportions serves any wall. The cabinet is read anew at each
 * drawing, and the table is written only after the picture has found its canvas.
 */
import { ofMaterial } from '../../../contract/shell-materials'
import { rect } from '../../../core/geometry/rect'
import {
  line,
  type Pen,
  paint,
  paintDisc,
  paintRect,
  type Segment,
  strokeSegments,
  tracePolygon,
} from '../../display/ink'
import { t } from '../../shell/page-helpers'
import { drawnCabinet } from '../drawn-cabinet'
import { write } from '../pen/lettering'
import { type Picture, showPicture } from '../pen/picture'
import { onceSized } from '../sized-picture'

const WOODS = {
  mdf: { fill: '#9e8060', grain: '#8a6e50', border: '#756040' },
  birch: { fill: '#c9a84c', grain: '#b8963f', border: '#a07c30' },
  hdf: { fill: '#6b4c38', grain: '#5a3e2e', border: '#4a3020' },
  particle: { fill: '#b0a090', grain: '#a09080', border: '#887060' },
  solid: { fill: '#c4924a', grain: '#b07c38', border: '#9a6828' },
}

/** With its grain along the longer side. */
export function drawWoodPanel(ctx: Pen, x: number, y: number, w: number, h: number, material: string): void {
  const { fill, grain, border } = ofMaterial(WOODS, material)
  // The fibres divide the shorter side evenly and stop 2 px short of the ends. A square counts as
  // upright.
  const fibres =
    w > h
      ? [1, 2, 3, 4, 5, 6, 7].map((i): Segment => [x + 2, y + (i * h) / 8, x + w - 2, y + (i * h) / 8])
      : [1, 2, 3, 4, 5].map((i): Segment => [x + (i * w) / 6, y + 2, x + (i * w) / 6, y + h - 2])
  paintRect(ctx, rect(x, y, w, h), { fill }, 1)
  // The appended 80 is a hex alpha of about one half, so grain colours must have six digits.
  strokeSegments(ctx, fibres, line(`${grain}80`, 0.6))
  // The border comes last so that it lies over the fill and the fibres.
  paintRect(ctx, rect(x, y, w, h), { line: line(border, 1.2) }, 1)
}

type Piece = [left: number, top: number, width: number, height: number]

/** Draws in wall thicknesses from the middle of the top panel's underside. */
function joinery(ctx: Pen, thickness: number, material: string) {
  const { fill } = ofMaterial(WOODS, material)
  // y grows downward, so the top panel lies between −1 and 0. For 18 mm the thickness is 57.6 px,
  // and that panel reaches from x 31.2 to 204 and from y 42.4 to 100.
  const at = (x: number, y: number) => ({ x: 117.6 + x * thickness, y: 100 + y * thickness })
  const placed = ([left, top, w, h]: Piece) => ({ ...at(left, top), w: w * thickness, h: h * thickness })
  return {
    panel(piece: Piece) {
      const { x, y, w, h } = placed(piece)
      drawWoodPanel(ctx, x, y, w, h, material)
    },
    outline: (piece: Piece) => paintRect(ctx, placed(piece), { line: line(`${fill}88`, 0.5) }),
    finger: (left: number) => paintRect(ctx, placed([left, -1, 0.25, 1.25]), { fill }),
    // The radius is in px and doesn't grow with the wall.
    screw: (x: number) => paintDisc(ctx, at(x, 0.5), 3, { fill: '#607d8b' }),
    pin(left: number) {
      // A pin is a third wide at the top and loses 0.1 on either side toward the bottom, which
      // gives the slanted flanks.
      tracePolygon(ctx, [at(left, -1), at(left + 1 / 3, -1), at(left + 1 / 3 - 0.1, 0), at(left + 0.1, 0)])
      paint(ctx, { fill })
    },
  }
}

interface Joint {
  /** Type, dado depth, glue surface and strength, for walls of `T` mm. */
  rows(T: number): string[]
  draw(cut: ReturnType<typeof joinery>): void
}

const TOP: Piece = [-1.5, -1, 3, 1]

/** The side is let into the top by one part in `parts` of the thickness. */
const housed = (name: string, parts: number, glue: string, strength: string): Joint => ({
  // For 18 mm and 3 parts this reads "6mm (1/3 T)".
  rows: T => [name, `${Math.round(T / parts)}mm (1/${parts} T)`, glue, strength],
  draw({ panel }) {
    panel(TOP)
    // Drawn after the top, the side covers it where it is let in; the order makes the groove.
    panel([-0.5, -1 / parts, 1, 2])
  },
})

/**
 * A name that isn't here yields undefined, which both callers pass over.
 */
const JOINTS = new Map<string, Joint>(
  Object.entries({
    butt: {
      rows: () => ['Butt Joint', 'N/A', '1× contact', '★★☆☆☆'],
      draw({ panel, screw }) {
        panel(TOP)
        panel([-0.5, 0, 1, 1.8])
        for (const x of [-0.3, 0.3]) screw(x)
      },
    },
    dado: housed('Dado Joint', 3, '3× vs butt', '★★★★☆'),
    rabbet: housed('Rabbet Joint', 2, '2× vs butt', '★★★☆☆'),
    finger: {
      rows: () => ['Box/Finger Joint', '4 fingers', '4× vs butt', '★★★★★'],
      draw({ panel, finger }) {
        // Fingers go first: the panels that follow hide their left and lower ends.
        for (const left of [-0.7, -0.2]) finger(left)
        panel([-1.5, -1, 1, 1])
        panel([-0.5, 0, 1, 1.8])
      },
    },
    dovetail: {
      rows: () => ['Dovetail Joint', '~12° angle', 'Self-locking', '★★★★★'],
      draw({ panel, pin, outline }) {
        // Starting at −0.5, −1/6 and 1/6, the pins touch along the top edge and fill the side's
        // width.
        for (const i of [0, 1, 2]) pin(-0.5 + i / 3)
        outline(TOP)
        for (const left of [-1.5, 1]) panel([left, -1, 0.5, 1])
        panel([-0.5, 0, 1, 1.5])
      },
    },
  } satisfies Record<string, Joint>),
)

const PX_PER_MM = 3.2
const PAPER = '#f8f9fa'

/** How the top and a side meet, always at one scale. */
export const CORNER_DETAIL: Picture = onceSized({
  width: 280,
  height: 200,
  draw(ctx) {
    const { joint, T, material } = drawnCabinet()
    // `this` is the picture, so `draw` has to be called as its method.
    paintRect(ctx, rect(0, 0, this.width, this.height), { fill: PAPER })
    JOINTS.get(joint)?.draw(joinery(ctx, PX_PER_MM * T, material))
    const [middle, label] = [this.width / 2, { align: 'center', rim: PAPER } as const]
    // Written after the joint, because a thick wall reaches the captions: at 25 mm the top panel
    // begins at y 20, above this baseline. The rim keeps them legible there.
    write(ctx, `Material: ${material.toUpperCase()}  T=${T}mm`, middle, 22, {
      ...label,
      size: 8,
      color: '#888',
    })
    write(ctx, `${joint.toUpperCase()} JOINT`, middle, 12, { ...label, size: 10, color: '#444', bold: true })
  },
})

/**
 * In the order of the texts that `rows` returns.
 */
const ROW_IDS = ['dJoint', 'dDadoDepth', 'dGlue', 'dStrength']

export function drawCornerDetail(): void {
  if (!showPicture('cornerCanvas', CORNER_DETAIL)) return
  const { joint, T } = drawnCabinet()
  // For an unknown joint the cells keep their former text.
  for (const [i, text] of JOINTS.get(joint)?.rows(T).entries() ?? []) t(ROW_IDS[i], text)
}
