import { AsyncDirective } from 'lit-html/async-directive.js'
import { directive } from 'lit-html/directive.js'

type Draw = (redraw: () => void) => unknown

/**
 * A part of the inspector that redraws by itself, while the fields around it stay as they are. What its template
 * remembers between its redraws begins anew when the whole inspector is drawn.
 */
export const region = directive(
  class extends AsyncDirective {
    #draw: Draw = () => undefined
    #redraw = () => this.setValue(this.#draw(this.#redraw))

    render(draw: Draw) {
      this.#draw = draw
      return draw(this.#redraw)
    }
  },
)
