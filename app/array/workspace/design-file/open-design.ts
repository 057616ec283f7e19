/*
 * Opens a picked .qsd file in place of the current design. The text is parsed, validated, turned
 * into models and completed into a project, all on objects of its own, before the user is asked.
 * Only a yes lets the result reach the store, the map bar and the camera. Errors thrown on the way
 * end in the alert at the bottom.
 */
import { isRecord } from '../../../../core/is-record'
import { jsonOf } from '../../../shell/storage/file-json'
import { onFilePicked } from '../../../shell/storage/picked-file'
import type { ArrayProject } from '../../model/array-project'
import { commonModels, keepModels } from '../project-models'
import { commit, newProjectId, replaceProject } from '../project-store'
import { redraw } from '../redraw'
import { validateQsd } from './check'
import { completedDesign } from './completed-design'
import { UNNAMED } from './export-design'
import { LARGEST } from './file-text'
import type { CheckedDesign, Fields } from './file-values'
import { showMapDisplay, viewIn } from './map-display'
import { modelsFrom } from './model-definitions'

const LONGEST_NAME = 120

/**
 * Opens a design in place of the present one, after the user has agreed. Until then nothing changes; a file that can't
 * be opened throws a text for the user.
 */
async function importQsdFile(file: File | null | undefined): Promise<void> {
  if (!file) return
  // Checked before reading, so that an oversized file is never loaded as text.
  if (file.size > LARGEST) throw new Error('Ukuran file terlalu besar (maksimum 25 MB).')
  const design: unknown = jsonOf(await file.text())
  const common = commonModels()
  // Narrows `design` from unknown: the lines below may rely on its project, but not on the
  // optional parts.
  validateQsd(design, common)
  const models = modelsFrom(design.modelDefinitions ?? {}, common)
  // The file's models come last in the map, so for a key that both have, the file's definition
  // wins.
  const project = completedDesign(design.project, new Map([...common, ...models]))
  identify(project, design, file.name)
  if (!confirm(`Muat “${file.name}” dan ganti desain Array 3D yang sedang aktif?`)) return

  keepModels(project, models)
  replaceProject(project, recordIn(design.virtualDspBySpeakerId))
  const display = recordIn(design.display)
  showMapDisplay(display)
  commit(true)
  redraw.setView(viewIn(display))
}

/**
 * A missing or malformed part counts as empty: without a display the map bar's controls keep their
 * values and the view is 3d.
 */
const recordIn = (value: unknown): Fields => (isRecord(value) ? value : {})

function identify(project: ArrayProject, design: CheckedDesign, fileName: string): void {
  // Without a name inside, "Aula.qsd" opens as "Aula".
  const name = design.projectName || fileName.replace(/\.qsd$/i, '') || UNNAMED
  project.projectName = String(name).slice(0, LONGEST_NAME)
  // An id in the project itself goes before the one beside it; a new one is made only when both
  // are empty.
  project.projectId = String(project.projectId || design.projectId || newProjectId())
}

const picker = document.getElementById('a3d-qsdFile')
document.getElementById('a3d-importQsd')?.addEventListener('click', () => picker?.click())
onFilePicked('a3d-qsdFile', file =>
  importQsdFile(file).catch(error => alert(`File .qsd tidak dapat dimuat: ${error.message}`)),
)
