import type { Camera, Scene, WebGLRenderer } from 'three'
import { wait } from '../shell/timing/wait'

/** Resolves when the graphics card has done all that it was given. Asking it anything earlier would block the page. */
async function allDrawn(renderer: WebGLRenderer): Promise<void> {
  const context = renderer.getContext() as WebGL2RenderingContext
  const fence = context.fenceSync(context.SYNC_GPU_COMMANDS_COMPLETE, 0)
  const isPending = () => fence && context.clientWaitSync(fence, 0, 0) === context.TIMEOUT_EXPIRED
  context.flush()
  while (isPending()) await wait(10)
}

/** A driver finishes a shader when it first draws. On a canvas that isn't seen, the page goes on meanwhile. */
export async function drawUnseen(renderer: WebGLRenderer, scene: Scene, camera: Camera): Promise<void> {
  if (renderer.extensions.has('KHR_parallel_shader_compile')) await renderer.compileAsync(scene, camera)
  renderer.render(scene, camera)
  await allDrawn(renderer)
}
