import { html, render } from 'lit-html'
import { bothLanguages } from '../shell/i18n/both-languages'
import './webgl.css'

const MISSING = bothLanguages({
  id: 'Browser ini tidak menyediakan grafik 3D (WebGL). Tanpa itu, di venue hanya daftar, pengaturan, dan respons yang berfungsi.',
  en: 'This browser offers no 3-D graphics (WebGL). Without it, only lists, settings and response work in the venue.',
})

/** Null on a machine without 3-D graphics. A line that says so then takes the canvas's place, and its id. */
export function webglOn(
  canvas: HTMLCanvasElement,
  attributes: WebGLContextAttributes,
): WebGL2RenderingContext | null {
  const context = canvas.getContext('webgl2', attributes)
  if (!context) {
    const place = document.createElement('div')
    place.className = 'no-webgl'
    place.id = canvas.id
    place.hidden = canvas.hidden
    render(html`<p class="banner warn">${MISSING}</p>`, place)
    canvas.replaceWith(place)
  }
  return context
}
