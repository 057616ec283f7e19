/*
 * Checks in a real browser window that the texts drawn on the designer's canvases stay clear of
 * each other and of the walls' overlay. To see the texts, it puts a recorder in place of a canvas
 * context's `fillText`, runs one drawing expression and turns each text's measured ink into a box.
 * The recorder paints nothing, and deleting it uncovers the context's built-in method again. The
 * boxes are compared with the app's own `meet`, and each test resets the design first.
 */
import { afterAll, expect, test } from 'vitest'
import { meet } from '../../../app/display/text/label-layer'
import type { Rect } from '../../../core/geometry/outline'
import { openWindow } from '../open-window'
import { showDesigner } from './designer-sheets'

const { window, close } = await openWindow()
afterAll(close)
await window.waitForFunction(() => Reflect.get(globalThis, 'DS')?.elements.length === 3)
const { reset } = await showDesigner(window)

interface Written extends Rect {
  text: string
}

/** The ink of every text that `draw` writes on the canvas. */
const textsOn = (canvasId: string, draw: string) =>
  window.evaluate<Written[]>(`{
    const [pen, written] = [${canvasId}.getContext('2d'), []]
    pen.fillText = (text, x, y) => {
      const [ink, frame] = [pen.measureText(text), pen.getTransform()]
      const a = frame.transformPoint({ x: x - ink.actualBoundingBoxLeft, y: y - ink.actualBoundingBoxAscent })
      const b = frame.transformPoint({ x: x + ink.actualBoundingBoxRight, y: y + ink.actualBoundingBoxDescent })
      written.push({ text, x: Math.min(a.x, b.x), y: Math.min(a.y, b.y), w: Math.abs(a.x - b.x), h: Math.abs(a.y - b.y) })
    }
    ${draw}
    delete pen.fillText
    written
  }`)

/**
 * Each expression must finish drawing before it returns, as the recorder is removed straight after
 * it. The two section views share one canvas, so they choose their view first.
 */
const PICTURES = [
  ['designPlanCanvas', "drawView('plan')"],
  ['designFrontCanvas', "drawView('front')"],
  ['designSideCanvas', "drawView('side')"],
  ['internalCanvas', "internalView.value = 'section_h'; drawInternal()"],
  ['internalCanvas', "internalView.value = 'section_v'; drawInternal()"],
  ['drawingCanvas', 'redrawTechDrawing()'],
]

test.each([
  [1100, 550, 750],
  [200, 1100, 250],
  [350, 600, 400],
])('no text lies over another in the pictures of a box of %i × %i × %i mm', async (W, H, D) => {
  await window.evaluate(`boxW.value = ${W}; boxH.value = ${H}; boxD.value = ${D}`)
  // Seen from the side, the shelf's anchor is the brace's.
  await reset({ role: 'acoustic_divider' })
  for (const [canvasId, draw] of PICTURES) {
    const texts = await textsOn(canvasId, draw)
    // `k > i` compares each pair once and no text with itself: three texts give 0-1, 0-2 and 1-2.
    const clashes = texts.flatMap((a, i) =>
      texts.flatMap((b, k) => (k > i && meet(a, b) ? `${a.text} / ${b.text}` : [])),
    )
    // Without this, a picture that drew no text at all would pass the check for clashes.
    expect(texts.length).toBeGreaterThan(8)
    expect(clashes, draw).toEqual([])
  }
})

test('the walls’ overlay is cut away over a badge, and stands beside it', async () => {
  await reset()
  const badge = (await textsOn('designSideCanvas', "drawView('side')")).find(({ text }) => text === '#1')!
  // What is cut away takes no pointer either.
  const isOverlaid = (y: number) =>
    window.evaluate(`{
      designSideCanvas.scrollIntoView()
      designSideSvg.style.pointerEvents = 'auto'
      const { left, top } = designSideCanvas.getBoundingClientRect()
      designSideSvg.contains(document.elementFromPoint(left + ${badge.x + badge.w / 2}, top + ${y}))
    }`)
  // The first point lies 5 px below the top of the badge's ink, where the overlay has its hole;
  // the second lies 25 px above it, where the overlay must still be hit.
  expect([await isOverlaid(badge.y + 5), await isOverlaid(badge.y - 25)]).toEqual([false, true])
})
