import { inLanguage } from '../shell/i18n/tr'
import { toast } from '../shell/page-helpers'
import { isReloadAgreed } from '../shell/reload'
import { cabinetIn, serializeProjectState } from './save-state'

/** The cabinet as it was last saved, opened or started with; none before the designer has furnished the first. */
let kept: string | undefined

export const presentCabinet = () => cabinetIn(serializeProjectState())

/** From now on only what differs from this cabinet is unsaved. */
export function noteKept(cabinet = presentCabinet()): void {
  kept = cabinet
}

const hasUnsavedWork = () => kept !== undefined && kept !== presentCabinet()

/** Asks before another design takes the place of an unsaved one. */
export const mayReplaceDesign = () =>
  !hasUnsavedWork() ||
  confirm(
    inLanguage({
      id: 'Buka file ini? Perubahan kabinet yang belum disimpan akan hilang.',
      en: 'Open this file? Unsaved changes of the cabinet will be lost.',
    }),
  )

window.addEventListener('beforeunload', event => {
  if (isReloadAgreed() || !hasUnsavedWork()) return
  event.preventDefault()
  // Runs only for whoever stays.
  setTimeout(() =>
    toast(
      inLanguage({
        id: '⚠ Perubahan kabinet belum disimpan: FILE › Save Project menyimpannya.',
        en: '⚠ The cabinet has unsaved changes: FILE › Save Project keeps them.',
      }),
    ),
  )
})
