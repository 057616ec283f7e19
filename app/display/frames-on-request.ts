import { oncePerFrame } from '../shell/timing/once-per-frame'

/**
 * Returns the function that asks for one frame of a 3-D view, however often it is called before that frame. There is
 * no loop: an idle view, or a hidden one, draws nothing.
 */
export function framesOnRequest(
  canvas: HTMLCanvasElement,
  isShown: () => boolean,
  draw: () => void,
): () => void {
  // Whether it is shown is asked in the frame, not before: a view that is back by then was never away for a
  // ResizeObserver, and would keep its old picture.
  const drawInNextFrame = oncePerFrame(() => {
    if (isShown()) draw()
  })
  function request(): void {
    if (!document.hidden) drawInNextFrame()
  }
  document.addEventListener('visibilitychange', request)
  canvas.addEventListener('webglcontextrestored', request)
  return request
}
