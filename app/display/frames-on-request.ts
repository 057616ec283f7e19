/**
 * Returns the function that asks for one frame of a 3-D view, however often it is called before that frame. There is
 * no loop: an idle view, or a hidden one, costs nothing.
 */
export function framesOnRequest(
  canvas: HTMLCanvasElement,
  isShown: () => boolean,
  draw: () => void,
): () => void {
  let pending = 0
  function request(): void {
    if (pending || document.hidden || !isShown()) return
    pending = requestAnimationFrame(() => {
      pending = 0
      draw()
    })
  }
  document.addEventListener('visibilitychange', request)
  canvas.addEventListener('webglcontextrestored', request)
  return request
}
