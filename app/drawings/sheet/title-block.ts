/*
 * Draws the sheet's title block: a white frame with rules, a grid of captioned values, and a logo
 * at the right end. The values come from three places: the figures passed in, the page's fields,
 * and the results of `drawnCabinet`. `cells` turns them into rows of text, whose positions in the
 * arrays pick their place in `COLUMNS` and `ROWS`. The logo is painted last because it covers part
 * of what was drawn before.
 */
import type { Rect } from '../../../core/geometry/outline'
import { rect, within } from '../../../core/geometry/rect'
import { type Pen, paintRect, type Segment, strokeSegments } from '../../display/ink'
import { g } from '../../shell/page-helpers'
import { drawnCabinet } from '../drawn-cabinet'
import { write } from '../pen/lettering'
import { INK, visibleEdge, WHITE } from './drafting'
import { dwgNoFor } from './drawing-number'

/** Shares of the block's width and height. */
const COLUMNS = [0, 0.4, 0.55, 0.7, 0.85, 1]
/**
 * Row r runs from entry r to entry r + 1, so this needs one entry more than `cells` returns rows;
 * the same holds for the columns.
 */
const ROWS = [0, 0.35, 0.7, 1]
/** px at the block's right end. The last column's values keep the rest of it. */
const LOGO_WIDTH = 78

type Cell = [caption: string, value: string]
type Figures = [W: number, H: number, D: number, T: number, scale: number, boxType: string, material: string]

const projectName = () => g('projName') || 'Speaker Cabinet'

/**
 * A volume of 0 shows a dash just as a missing one does. TYPE says SUBWOOFER when "sub" occurs
 * anywhere in the project name, in upper or lower case.
 */
function cells(...[W, H, D, T, scale, boxType, material]: Figures): (Cell | null)[][] {
  const { metrics, volume } = drawnCabinet()
  return [
    [
      ['PROJECT', projectName()],
      ['TYPE', `${boxType.toUpperCase()} ${/sub/i.test(projectName()) ? 'SUBWOOFER' : 'SPEAKER'}`],
      ['SCALE', `1:${scale}`],
      ['DATE', new Date().toLocaleDateString('id-ID')],
      ['DWG NO', dwgNoFor(g('projName'))],
    ],
    [
      ['DRAWN BY', g('designerName') || 'Quorsel Studio'],
      ['DIMENSIONS', `W${W}×H${H}×D${D} mm`],
      ['WALL', `${T}mm ${material.toUpperCase()}`],
      ['BOX VOL', volume ? `${volume}L net` : '—'],
      ['F3 (–3dB)', metrics ? `${metrics.f3} Hz` : '—'],
    ],
    [
      ['NOTES', 'All dim in mm unless stated. Scale as shown. Dado joints recommended.'],
      null,
      null,
      ['MAX SPL', metrics ? `${metrics.maxSPL.toFixed(1)} dBSPL` : '—'],
      ['BRACING', g('bracingType').toUpperCase()],
    ],
  ]
}

export function drawTitleBlock(
  ctx: Pen,
  x: number,
  y: number,
  w: number,
  h: number,
  ...figures: Figures
): void {
  const block = rect(x, y, w, h)
  const logo = rect(x + w - LOGO_WIDTH, y, LOGO_WIDTH, h)
  paintRect(ctx, block, { fill: WHITE, line: visibleEdge(1.5) })
  // The first and last shares are left out, as the frame already draws those edges.
  const rules = [
    ...COLUMNS.slice(1, -1).map((share): Segment => [x + share * w, y, x + share * w, y + h]),
    ...ROWS.slice(1, -1).map((share): Segment => [x, y + share * h, x + w, y + share * h]),
  ]
  strokeSegments(ctx, rules, visibleEdge(0.7))
  for (const [r, row] of cells(...figures).entries()) {
    for (const [c, cell] of row.entries()) {
      const [from, to] = [within(block, COLUMNS[c], ROWS[r]), within(block, COLUMNS[c + 1], ROWS[r + 1])]
      // The last column stops at the logo: in a block 1032 px wide it spans 154.8 px, of which
      // 76.8 remain for text.
      const area = rect(from.x, from.y, Math.min(to.x, logo.x) - from.x, to.y - from.y)
      if (cell) drawCell(ctx, area, cell, r === 0 && c === 0)
    }
  }
  // This must follow the rules, which run the full width and would otherwise cross the logo.
  drawLogo(ctx, logo)
}

function drawCell(ctx: Pen, { x, y, w, h }: Rect, [caption, value]: Cell, bold: boolean): void {
  write(ctx, caption, x + 4, y + 10, { size: 8, color: '#888' })
  // The baseline lies at 72 % of the height but at least 22 px down, clear of the caption: a 27 px
  // row would give 19.4, so 22 applies.
  write(ctx, value, x + 4, y + Math.max(22, 0.72 * h), { size: 11, color: INK, bold, room: w - 8 })
}

function drawLogo(ctx: Pen, area: Rect): void {
  paintRect(ctx, area, { fill: '#1e2535' })
  const text = (words: string, down: number, size: number, color: string, bold = false) => {
    const { x, y } = within(area, 0.5, down)
    write(ctx, words, x, y, { size, color, bold, align: 'center', room: area.w - 10 })
  }
  text('QUORSEL', 0.42, 13, '#00d4ff', true)
  text('STUDIO', 0.62, 7, '#8a94aa')
  text('Audio Design Suite', 0.8, 7, '#8a94aa')
}
