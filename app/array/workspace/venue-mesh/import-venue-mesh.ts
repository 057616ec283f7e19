import { isPhoneBuild } from '../../../shell/boot/phone-build'
import { inLanguage, tr } from '../../../shell/i18n/tr'
import { noteFailedLoad } from '../../../shell/server/design-server'
import { whyCodeIsMissing } from '../../../shell/server/fetched-code'
import type { ReadModel, Reply } from './reading/model-reader.worker'
import type { ModelFile } from './reading/read-surface'
import { showVenueMesh } from './venue-mesh'

const LARGEST = 80 * 1024 * 1024

/** What a format's reader is called when it is missing. */
const UNAVAILABLE = new Map([
  ['obj', 'mesh_obj_loader_unavailable'],
  ['glb', 'mesh_gltf_loader_unavailable'],
  ['gltf', 'mesh_gltf_loader_unavailable'],
])

/** Shows the model in a file as the venue. A file that can't be shown throws a text for the user and changes nothing. */
export async function importVenueMesh(file: File | null | undefined): Promise<void> {
  if (!file) return
  const format = file.name.split('.').at(-1)!.toLowerCase()
  const unavailable = UNAVAILABLE.get(format)
  if (!unavailable) throw new Error(tr('mesh_format_unsupported'))
  if (isPhoneBuild) throw new Error(tr(unavailable))
  if (file.size > LARGEST) throw new Error(tr('mesh_file_too_large'))
  showVenueMesh(file.name, await readModel({ file, isObj: format === 'obj' }))
}

function readModel(file: ModelFile): Promise<ReadModel> {
  const reader = new Worker(new URL('./reading/model-reader.worker.ts', import.meta.url), { type: 'module' })
  return new Promise<ReadModel>((resolve, reject) => {
    reader.onmessage = ({ data }: MessageEvent<Reply>) => {
      if ('model' in data) resolve(data.model)
      else reject(new Error(inLanguage(data.failure)))
    }
    reader.onerror = () => noteFailedLoad().then(() => reject(new Error(whyCodeIsMissing())))
    reader.postMessage(file)
  }).finally(() => reader.terminate())
}
