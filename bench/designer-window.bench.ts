/*
 * Times `redrawAllViews()` in the real page with thirty elements on the plan, at one and at two
 * device pixels per CSS pixel. Each ratio gets a window of its own, but its three measurements
 * share one page, so what one of them changes is still there for the next.
 */
import { openMeasuredWindow } from './in-window'

const THIRTY_ELEMENTS = `
  switchView('designer')
  const kinds = ['v_shelf', 'h_brace', 'port', 'terminal', 'damping', 'reflector', 'hardware']
  for (let i = 0; DS.elements.length < 30; i++)
    DS.elements.push(createElement(kinds[i % 7], 0.1 + ((i * 0.37) % 0.8), 0.1 + ((i * 0.23) % 0.8), 0.1 + ((i * 0.53) % 0.8)))
  DS.selected = 4`

for (const ratio of [1, 2]) {
  const { window, measureInWindow, stop } = await openMeasuredWindow(ratio)
  await window.evaluate(THIRTY_ELEMENTS)
  await window.waitForSelector('#designPlanCanvas:not([width="380"])')
  // The 3-D cabinet beside the sheets compiles its shaders first, and would take the processor.
  await window.waitForTimeout(4000)
  // `before` runs inside the timed span of each round, so its cost counts too.
  const repaint = (when: string, before: string) =>
    measureInWindow(
      `repaint, 30 elements, ratio ${ratio}, ${when} (under 8 ms)`,
      `${before}; redrawAllViews()`,
    )
  await repaint('still', '')
  // `i` runs from 0 to 40, so the element travels from 0.2 to 0.6 and no round redraws an
  // unchanged plan.
  await repaint('dragging', 'DS.elements[3].nx = 0.2 + i / 100')
  await repaint('filled', 'DS.wireframe2D = false')
  await stop()
}
