import { tr } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { dl, g, toast } from '../shell/page-helpers'
import { besideVenue } from './beside-venue'
import { canPickOpenFile, canPickSaveFile, pickOpenFile, pickSaveFile, writeFile } from './file-pickers'
import { applyLoadedProject, type ReadableFile } from './open-project'
import { cabinetIn, serializeProjectState } from './save-state'
import { mayReplaceDesign, noteKept } from './unsaved-work'

/** The file that Save writes to without asking; null while the project has none. */
let projectFileHandle: FileSystemFileHandle | null = null

/** The file's text, and the cabinet that will be saved with it: writing takes a while, and edits go on. */
function projectToSave() {
  const project = serializeProjectState()
  return { text: JSON.stringify(project, null, 2), cabinet: cabinetIn(project) }
}

const suggestedName = () =>
  `quorsel_project_${(g('driverPreset') || 'design').replace(/[^A-Za-z0-9_-]/g, '_')}.json`

const download = (text: string) => dl(new Blob([text], { type: 'application/json' }), suggestedName())

/** Whoever saves while looking at the venue has to learn that it isn't in this file. */
const VENUE_IS_APART = {
  id: 'Venue tidak ada di file ini: venue disimpan lewat file desain array (FILE › Simpan Desain Array, .qsd).',
  en: 'The venue is not in this file: it is saved with the array design file (FILE › Export Array Design, .qsd).',
}
function announceSaved(cabinet: string, notice: string): void {
  noteKept(cabinet)
  toast(besideVenue(notice, VENUE_IS_APART))
}

async function saveProject(): Promise<void> {
  const { text, cabinet } = projectToSave()
  let notice = tr('save_downloaded_no_fs')
  if (canPickSaveFile()) {
    try {
      const file = projectFileHandle ?? (await pickSaveFile(suggestedName()))
      if (!file) return
      projectFileHandle = file
      await writeFile(file, text)
      announceSaved(cabinet, `✓ Project disimpan: ${file.name}`)
      return
    } catch (error) {
      projectFileHandle = null
      notice = tr('save_fallback_download') + messageOf(error)
    }
  }
  download(text)
  announceSaved(cabinet, notice)
}

async function saveProjectAs(): Promise<void> {
  const { text, cabinet } = projectToSave()
  let notice = tr('save_as_downloaded_no_picker')
  if (canPickSaveFile()) {
    try {
      const file = await pickSaveFile(suggestedName())
      if (!file) return
      await writeFile(file, text)
      projectFileHandle = file
      announceSaved(cabinet, `✓ Project disimpan sebagai: ${file.name}`)
      return
    } catch (error) {
      notice = `⚠ Gagal Save As, mengunduh sebagai file baru: ${messageOf(error)}`
    }
  }
  download(text)
  announceSaved(cabinet, notice)
}

async function triggerLoadProject(): Promise<void> {
  if (canPickOpenFile()) {
    try {
      const handle = await pickOpenFile()
      if (handle && mayReplaceDesign()) await openFile(await handle.getFile(), handle)
      return
    } catch {
      // The file input below still works where the picker doesn't.
    }
  }
  document.getElementById('loadProjectInput')?.click()
}

/** Opens the file that the hidden input reports. It can't be written to, so the next Save asks for a place. */
async function loadProjectFile(input: HTMLInputElement): Promise<void> {
  const file = input.files?.[0]
  if (!file) return
  // The same file can be chosen again.
  input.value = ''
  if (!mayReplaceDesign()) return
  projectFileHandle = null
  await openFile(file, null)
}

/**
 * The new design's file is adopted before the design changes: a Save while its simulation runs must not write over the
 * former project's file. A refused file changes neither that nor the assistant's turn and undo list.
 */
async function openFile(file: ReadableFile, handle: FileSystemFileHandle | null): Promise<void> {
  const adopt = () => {
    projectFileHandle = handle
    page.endAiTurns?.()
    page.__aiUndoStack?.splice(0)
    page.refreshAiUndoButton?.()
  }
  await applyLoadedProject(file, adopt, noteKept)
}

const published = publish({
  get projectFileHandle() {
    return projectFileHandle
  },
  saveProject,
  saveProjectAs,
  triggerLoadProject,
  loadProjectFile,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}
