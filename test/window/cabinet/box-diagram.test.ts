/*
 * Checks the cabinet diagram without comparing pixels: the form is filled in, the canvas calls are
 * recorded during one redraw, and the sizes and labels among them are compared with the values
 * entered.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

/** What the diagram draws and writes for these values of the form. */
const drawn = (values: Record<string, string>) =>
  window.evaluate(form => {
    for (const [id, value] of Object.entries(form)) {
      ;(document.getElementById(id) as HTMLInputElement).value = value
    }
    // Replaced on the prototype, so the recording needs no access to the diagram's own context.
    // The originals are still called, and they are put back after the redraw.
    const pen = CanvasRenderingContext2D.prototype
    const { ellipse, fillText } = pen
    const ellipses: number[][] = []
    const texts: string[] = []
    pen.ellipse = function (...shape) {
      ellipses.push(shape.slice(0, 4) as number[])
      ellipse.apply(this, shape)
    }
    pen.fillText = function (text, x, y) {
      texts.push(text)
      fillText.call(this, text, x, y)
    }
    ;(globalThis as unknown as { redrawBoxDiagram(): void }).redrawBoxDiagram()
    Object.assign(pen, { ellipse, fillText })
    // Unequal radii tell the port from round shapes; without such an ellipse the result is
    // undefined.
    return { texts, port: ellipses.find(([, , width, height]) => width !== height) }
  }, values)

test('the hidden diagram shows the cabinet to scale, with a port only where there is one', async () => {
  // 600 mm on 280 px: a port of 10 cm has a radius of 50 mm · 0.467 px/mm.
  const ported = await drawn({ boxType: 'ported', portDiam: '10' })
  expect(ported.port?.[2]).toBeCloseTo((50 * 280) / 600)
  expect(ported.texts).toEqual(expect.arrayContaining(['PORT Ø10cm', 'W: 350mm', 'H: 600mm', 'D: 400mm']))

  // An emptied width is still drawn as 350 mm.
  const sealed = await drawn({ boxType: 'sealed', boxW: '' })
  expect(sealed.port).toBeUndefined()
  expect(sealed.texts).toContain('W: 350mm')
  expect(sealed.texts.join()).not.toContain('PORT')
})
