// The dashed line at the pointer, with a box of the values under it. Each graph draws it last.
import { FIGURES_FACE, setFont } from '../../display/text/faces'
import { fontScale } from '../../shell/theme'
import { M } from '../state'
import { type Graph, strokeLine, write } from './graph'
import { chartInk } from './ink'

/** The box's lines for the pointer's x. Without any only the line is drawn. */
type Readout = (x: number) => string[]

const M_HOVER_BOUND = new Set<string>()

/** Follows the mouse over a canvas; in a group only its x, which all canvases of the group share. */
function bindHover({ id, pen: { canvas } }: Graph, groupKey?: string): void {
  if (M_HOVER_BOUND.has(id)) return
  M_HOVER_BOUND.add(id)
  canvas.addEventListener('mousemove', ({ clientX, clientY }) => {
    const { left, top } = canvas.getBoundingClientRect()
    if (groupKey) M.hoverGroup[groupKey] = clientX - left
    else M.hover[id] = { x: clientX - left, y: clientY - top }
  })
  canvas.addEventListener('mouseleave', () => {
    if (groupKey) delete M.hoverGroup[groupKey]
    else delete M.hover[id]
  })
}

function drawReadout(graph: Graph, x: number, top: number, lines: string[]): void {
  const { pen } = graph
  setFont(pen, 10, 400, FIGURES_FACE)
  const textWidth = Math.max(...lines.map(line => pen.measureText(line).width))
  const lineHeight = 12 * fontScale()
  const left = x + 6 + textWidth + 8 > graph.width ? x - textWidth - 10 : x + 6
  pen.beginPath()
  pen.rect(left - 3, top + 2, textWidth + 8, lineHeight * lines.length + 4)
  // Dark in both themes.
  pen.fillStyle = 'rgba(10,14,20,0.9)'
  pen.fill()
  pen.strokeStyle = chartInk(0.2)
  pen.stroke()
  for (const [i, line] of lines.entries()) {
    write(graph, line, left, top + 1 + lineHeight * (i + 1), { colour: '#fff', size: 10 })
  }
}

function drawAt(graph: Graph, x: number | undefined, readout: Readout, top: number, bottom: number): void {
  if (x === undefined || x < 0 || x > graph.width) return
  strokeLine(
    graph,
    2,
    () => x,
    i => (i ? bottom : top),
    { colour: chartInk(0.55), width: 1, isDashed: true },
  )
  const lines = readout(x)
  if (lines.length > 0) drawReadout(graph, x, top, lines)
}

export function drawCrosshair(graph: Graph, readout: Readout, top = 0, bottom = graph.height): void {
  bindHover(graph)
  drawAt(graph, M.hover[graph.id]?.x, readout, top, bottom)
}

/** One line through all graphs of a group, each with its own readout. */
export function drawCrosshairGroup(graph: Graph, groupKey: string, readout: Readout): void {
  bindHover(graph, groupKey)
  drawAt(graph, M.hoverGroup[groupKey], readout, 0, graph.height)
}
