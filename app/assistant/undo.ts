import { changesVenue, isNonMutatingAiTool } from '../../contract/assistant/tools'
import { jsonCopy } from '../../core/json-copy'
import { applyLoadedProject } from '../project/open-project'
import type { ProjectFile } from '../project/project-file'
import { serializeProjectState } from '../project/save-state'
import { isEnglish, tr } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { publish } from '../shell/page'
import { g, show, toast } from '../shell/page-helpers'

const AI_UNDO_STACK_MAX = 20

/** The project before each changing tool call, newest last. */
let snapshots: ProjectFile[] = []
/** Those before a change of the venue, which no project holds. */
const beforeVenueChanges = new WeakSet<ProjectFile>()

const refreshAiUndoButton = () => show('aiUndoBtn', snapshots.length > 0)

/** All that the tools can change of the cabinet. */
export function projectSnapshot(): ProjectFile {
  const project = serializeProjectState()
  // The tools write it as well, and no project file keeps it.
  project.fields.driverPreset = g('driverPreset')
  return jsonCopy(project)
}

/** For a call of this tool. A snapshot that fails doesn't stop it. */
export function pushAiUndoSnapshot(tool = ''): void {
  try {
    const snapshot = projectSnapshot()
    if (changesVenue(tool)) beforeVenueChanges.add(snapshot)
    snapshots.push(snapshot)
    if (snapshots.length > AI_UNDO_STACK_MAX) snapshots.shift()
  } catch (error) {
    console.warn('AI undo snapshot failed:', error)
  }
  refreshAiUndoButton()
}

const venueStays = () =>
  isEnglish()
    ? 'The last AI change was in the Array venue, which stays as it is: take it back with the Undo button in the Array view. The cabinet design was not changed.'
    : 'Perubahan AI terakhir ada di venue Array, dan venue tetap seperti sekarang: batalkan dengan tombol Undo di view Array. Desain kabinet tidak diubah.'

/** Opens the newest snapshot as a project, its conversation included. */
export async function restoreAiUndoSnapshot(): Promise<string> {
  // Taken off at once, so that a double click goes back two steps.
  const snapshot = snapshots.pop()
  if (!snapshot) throw new Error(tr('ai_no_changes_to_undo'))
  if (beforeVenueChanges.has(snapshot)) {
    refreshAiUndoButton()
    // Opening it would take back nothing but what the user has done since.
    throw new Error(venueStays())
  }
  const place = snapshots.length
  const accepted = await applyLoadedProject(
    new Blob([JSON.stringify(snapshot)], { type: 'application/json' }),
  )
  if (!accepted) snapshots.splice(place, 0, snapshot)
  refreshAiUndoButton()
  if (!accepted) throw new Error('Undo gagal: snapshot tidak bisa dimuat. Desain tidak berubah.')
  return tr('ai_reverted')
}

async function manualUndoAiChange(): Promise<void> {
  try {
    toast(`✓ ${await restoreAiUndoSnapshot()}`)
  } catch (error) {
    toast(`⚠ ${messageOf(error)}`)
  }
}

const published = publish({
  get __aiUndoStack() {
    return snapshots
  },
  set __aiUndoStack(stack) {
    snapshots = stack
  },
  AI_UNDO_STACK_MAX,
  isNonMutatingAiTool,
  pushAiUndoSnapshot,
  restoreAiUndoSnapshot,
  refreshAiUndoButton,
  manualUndoAiChange,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}
