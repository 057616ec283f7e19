import { inLanguage, tr } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { dl, g, toast } from '../shell/page-helpers'
import { besideVenue } from './beside-venue'
import { canPickOpenFile, canPickSaveFile, pickOpenFile, pickSaveFile, writeFile } from './file-pickers'
import { applyLoadedProject, type ReadableFile } from './open-project'
import { cabinetIn, serializeProjectState } from './save-state'
import { mayReplaceDesign, noteKept } from './unsaved-work'

interface KnownFile {
  handle: FileSystemFileHandle
  /** What this window last read from it or wrote to it. */
  text?: string
}

/** The file that Save writes to; null while the project has none. */
let projectFile: KnownFile | null = null

/** Another window, yesterday's perhaps, may have saved something newer there. */
const mayOverwrite = ({ handle, text }: KnownFile, present: string) =>
  text === undefined ||
  text === present ||
  confirm(
    inLanguage({
      id: `"${handle.name}" sudah diubah di luar jendela ini. Timpa dengan desain di jendela ini? Untuk menyimpan keduanya: Batal, lalu FILE › Save As.`,
      en: `"${handle.name}" has been changed outside this window. Replace it with this window's design? To keep both: Cancel, then FILE › Save As.`,
    }),
  )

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

async function pickFile(): Promise<KnownFile | undefined> {
  const handle = await pickSaveFile(suggestedName())
  return handle && { handle }
}

async function saveProject(): Promise<void> {
  const { text, cabinet } = projectToSave()
  let notice = tr('save_downloaded_no_fs')
  if (canPickSaveFile()) {
    try {
      const file = projectFile ?? (await pickFile())
      if (!file) return
      projectFile = file
      if (!(await writeFile(file.handle, text, present => mayOverwrite(file, present)))) return
      file.text = text
      announceSaved(cabinet, `✓ Project disimpan: ${file.handle.name}`)
      return
    } catch (error) {
      projectFile = null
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
      const handle = await pickSaveFile(suggestedName())
      if (!handle) return
      await writeFile(handle, text)
      projectFile = { handle, text }
      announceSaved(cabinet, `✓ Project disimpan sebagai: ${handle.name}`)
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
  projectFile = null
  await openFile(file, null)
}

/**
 * The new design's file is adopted before the design changes: a Save while its simulation runs must not write over the
 * former project's file. A refused file changes neither that nor the assistant's turn and undo list.
 */
async function openFile(file: ReadableFile, handle: FileSystemFileHandle | null): Promise<void> {
  const adopt = (text: string) => {
    projectFile = handle && { handle, text }
    page.endAiTurns?.()
    page.__aiUndoStack?.splice(0)
    page.refreshAiUndoButton?.()
  }
  await applyLoadedProject(file, adopt, noteKept)
}

const published = publish({
  get projectFileHandle() {
    return projectFile?.handle ?? null
  },
  saveProject,
  saveProjectAs,
  triggerLoadProject,
  loadProjectFile,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
