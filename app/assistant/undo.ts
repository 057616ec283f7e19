import { changesVenue, isNonMutatingAiTool } from '../../contract/assistant/tools'
import { jsonCopy } from '../../core/json-copy'
import { modeMemory } from '../multiway/mode'
import { applyLoadedProject } from '../project/open-project'
import type { ProjectFile } from '../project/project-file'
import { cabinetIn, serializeProjectState } from '../project/save-state'
import { presentCabinet } from '../project/unsaved-work'
import { isEnglish, tr } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { publish } from '../shell/page'
import { show, toast } from '../shell/page-helpers'

const AI_UNDO_STACK_MAX = 20

/** The project before each changing tool call, newest last. */
let snapshots: ProjectFile[] = []
/** The tool that ran after a snapshot, and the cabinet as it left it. */
const outcomes = new WeakMap<ProjectFile, { tool: string; cabinet: string }>()

const refreshAiUndoButton = () => show('aiUndoBtn', snapshots.length > 0)

/** All that the tools can change of the cabinet. */
const projectSnapshot = (): ProjectFile => jsonCopy(serializeProjectState())

export const isCabinetAsIn = (snapshot: ProjectFile) => cabinetIn(snapshot) === presentCabinet()

/** Before a tool runs. A snapshot that fails doesn't stop it. */
export function pushAiUndoSnapshot(): ProjectFile | undefined {
  try {
    snapshots.push(projectSnapshot())
    if (snapshots.length > AI_UNDO_STACK_MAX) snapshots.shift()
    return snapshots.at(-1)
  } catch (error) {
    console.warn('AI undo snapshot failed:', error)
    return undefined
  } finally {
    refreshAiUndoButton()
  }
}

/** After the tool. */
export function endAiUndoStep(snapshot: ProjectFile, tool: string): void {
  outcomes.set(snapshot, { tool, cabinet: presentCabinet() })
}

/** A tool that left the cabinet as it was: opening its snapshot would take back only what the user has done since. */
function idleTool(snapshot: ProjectFile): string | undefined {
  const outcome = outcomes.get(snapshot)
  return outcome?.cabinet === cabinetIn(snapshot) ? outcome.tool : undefined
}

/** Undo brings the whole project back, so it would take later work along. */
function mayUndo(snapshot: ProjectFile): boolean {
  const outcome = outcomes.get(snapshot)
  if (!outcome || outcome.cabinet === presentCabinet()) return true
  return confirm(
    isEnglish()
      ? "The design has been changed since the AI's step. Undo takes those changes back as well. Continue?"
      : 'Desain sudah diubah lagi setelah langkah AI itu. Undo juga membatalkan perubahan tersebut. Lanjutkan?',
  )
}

const nothingChanged = () =>
  isEnglish()
    ? "The AI's last step changed nothing. The design stays as it is."
    : 'Langkah AI terakhir tidak mengubah apa pun. Desain tetap seperti sekarang.'

/** That Undo has no step for the map's settings: it would take back an older change. */
const venueStays = () =>
  isEnglish()
    ? 'The last AI change was in the Array venue, which stays as it is. Undo in the Array view takes back any change except the map settings.'
    : 'Perubahan AI terakhir ada di venue Array, dan venue tetap seperti sekarang. Undo di view Array membatalkan perubahan apa pun, kecuali setelan peta.'

/** Opens the newest snapshot as a project, its conversation included. */
export async function restoreAiUndoSnapshot(): Promise<string> {
  const snapshot = snapshots.at(-1)
  if (!snapshot) throw new Error(tr('ai_no_changes_to_undo'))
  const idle = idleTool(snapshot)
  if (!idle && !mayUndo(snapshot)) {
    throw new Error(isEnglish() ? 'Nothing was undone.' : 'Undo dibatalkan. Desain tidak berubah.')
  }
  // Taken off at once, so that a double click goes back two steps.
  snapshots.pop()
  if (idle) {
    refreshAiUndoButton()
    throw new Error(changesVenue(idle) ? venueStays() : nothingChanged())
  }
  const place = snapshots.length
  // It is no other project: what was only tuned on a device stays so.
  const { firstDrivers } = modeMemory
  const accepted = await applyLoadedProject(
    new Blob([JSON.stringify(snapshot)], { type: 'application/json' }),
    undefined,
    () => Object.assign(modeMemory, { firstDrivers }),
  )
  if (!accepted) snapshots.splice(place, 0, snapshot)
  refreshAiUndoButton()
  if (!accepted) {
    throw new Error(
      isEnglish()
        ? "Undo failed: the snapshot can't be loaded. The design stays as it is."
        : 'Undo gagal: snapshot tidak bisa dimuat. Desain tidak berubah.',
    )
  }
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
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
