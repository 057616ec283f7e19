import { refreshShownView } from '../shell/frame/views'
import { inLanguage, tr } from '../shell/i18n/tr'
import { messageOf } from '../shell/message-of'
import { page, publish } from '../shell/page'
import { toast } from '../shell/page-helpers'
import { besideVenue } from './beside-venue'
import { awaitConversation, showConversation } from './conversation'
import { checkFields } from './form-fields'
import { type ProjectFile, readProject } from './project-file'
import { restoreState } from './restore-state'

/** A picked file, or a blob made of an undo snapshot. */
export type ReadableFile = Pick<Blob, 'text'> & { name?: string }

let opened = 0

/**
 * Makes a project file the open design. True once the file is accepted, whatever happens afterwards; a refused file
 * changes nothing. Every failure is shown, none is thrown.
 *
 * @param onAccepted runs with the file's text before the design changes
 * @param onRestored runs once it is the file's, before any simulation
 */
export async function applyLoadedProject(
  file: ReadableFile,
  onAccepted?: (text: string) => void,
  onRestored?: () => void,
): Promise<boolean> {
  let accepted = false
  try {
    const text = await file.text()
    const project = readProject(text)
    checkFields(project.fields)
    accepted = true
    onAccepted?.(text)
    await open(project, file.name, onRestored)
  } catch (error) {
    toast(`✗ Gagal load project: ${messageOf(error)}`)
  }
  return accepted
}

/**
 * False when the groups can't be simulated. The status then says why; the project is open all the same, and only a
 * connected device isn't tuned to it.
 */
async function simulateGroups(isNewest: () => boolean): Promise<boolean> {
  try {
    // Null: the simulation that the restored fields have scheduled overtook this one.
    while (isNewest() && (await page.simulateMultiway?.()) === null);
    return true
  } catch {
    return false
  }
}

const IN_VENUE_TOO = {
  id: 'kabinet di venue ikut berganti ("Undo" di view Array)',
  en: 'the cabinets in the venue changed too ("Undo" in the Array view)',
}
const IN_THE_DESIGNER = { id: 'Kabinetnya ada di Designer.', en: 'The cabinet is in the Designer.' }
/** No view but Live Control shows that a controller is connected. */
const CONTROLLER_FOLLOWS = {
  id: '⚠ Kontroler yang tersambung mengikuti crossover dan delay-nya.',
  en: '⚠ The connected controller follows its crossovers and delays.',
}

async function open(project: ProjectFile, fileName = '', onRestored?: () => void): Promise<void> {
  const turn = ++opened
  const isNewest = () => turn === opened
  awaitConversation(project.chatHistory ?? [])
  // An undo snapshot has no name, and is no other project.
  const hasTakenVenue = fileName ? page.Array3D?.keepCabinet() : undefined
  let isFollowed: boolean | undefined
  try {
    restoreState(project)
    onRestored?.()
    await page.runSimulation?.()
    const isPlayable = !project.multiWay?.enabled || (await simulateGroups(isNewest))
    if (isPlayable && isNewest()) isFollowed = page.sendGroupCrossovers?.()
  } finally {
    // Also after a failure: the former project's conversation, drawing sheet or solved box must not pass for this one's.
    if (isNewest()) {
      showConversation()
      refreshShownView()
    }
  }
  if (!isNewest()) return
  const notice = tr('project_loaded_toast') + (fileName || project.meta?.name)
  const place = hasTakenVenue?.()
    ? `${notice} — ${inLanguage(IN_VENUE_TOO)}`
    : besideVenue(notice, IN_THE_DESIGNER)
  toast(isFollowed ? `${place} ${inLanguage(CONTROLLER_FOLLOWS)}` : place)
}

const published = publish({ applyLoadedProject })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
