// The Array design's virtual DSP outputs, one at a time. Nothing here reaches the device.
import { numberOr0 } from '../../core/numbers'
import { showStored } from '../shell/input/field-entry'
import { messageOf } from '../shell/message-of'
import { page } from '../shell/page'
import { g, t } from '../shell/page-helpers'

/**
 * The order is a contract: drawing and saving both take these apart by position, two number fields
 * first, then two checkboxes.
 */
const FIELD_IDS = ['lc_syncDelay', 'lc_syncGain', 'lc_syncPolarity', 'lc_syncMute']

const fields = () => FIELD_IDS.map(id => document.getElementById(id) as HTMLInputElement)
const outputList = () => document.getElementById('lc_syncOutputSel') as HTMLSelectElement

/**
 * Redraws the whole card from the store: the list first, since the fields and the summary depend
 * on which output is selected afterwards.
 */
export function renderSystemSync(): void {
  const store = page.QuorselSystemSync
  if (!store) return
  const { design, outputs, revision } = store.getState()
  const list = outputList()
  // Read before the options are replaced, which would lose the selection. If that output is gone,
  // a plain drop-down falls back to its first option, and the code below reads the list again to
  // follow it.
  const chosen = list.value
  list.replaceChildren(
    ...outputs.map(
      ({ outputId, label, cabinetCount }) =>
        new Option(`${label} · ${cabinetCount} box`, outputId, false, outputId === chosen),
    ),
  )

  const output = store.getOutput(list.value)
  // Without an output the fields show 0 and the boxes are cleared.
  const { delayMs, gainDb, polarityInverted, mute, eq } = output?.processing ?? {}
  const [delayField, gainField, polarityBox, muteBox] = fields()
  showStored(delayField, delayMs ?? 0)
  showStored(gainField, gainDb ?? 0)
  polarityBox.checked = Boolean(polarityInverted)
  muteBox.checked = Boolean(mute)

  const withoutOutput = design
    ? 'Desain dimuat, tetapi belum ada grup speaker.'
    : 'Belum ada desain yang dimuat.'
  const summary =
    output &&
    `${output.label}: ${output.model}, ${output.cabinetCount} kabinet · ${eq?.length ?? 0} filter EQ bersama. Pilih output yang sama di Pengaturan Live untuk mengedit filter ini.`
  // From now on the summary is the card's: a language switch must leave it alone.
  document.getElementById('lc_syncEqSummary')?.removeAttribute('data-i18n')
  // `summary` is undefined when no output was found, and the text then depends on whether a design
  // is loaded.
  t('lc_syncEqSummary', summary ?? withoutOutput)
  t(
    'lc_syncStatus',
    design ? `Desain: ${design.projectName || 'Array 3D'} · profil virtual · revisi ${revision}` : '',
  )
}

export function saveSyncFields(): void {
  const outputId = g('lc_syncOutputSel')
  // With no output selected there is nothing to save to, so the card is drawn afresh.
  if (!outputId) {
    renderSystemSync()
    return
  }
  const [delay, gain, polarity, mute] = fields()
  // All four values are sent together, whichever field changed. An empty number field reads as
  // NaN, hence `numberOr0`.
  page.QuorselSystemSync?.updateOutput(outputId, {
    delayMs: numberOr0(delay.valueAsNumber),
    gainDb: numberOr0(gain.valueAsNumber),
    polarityInverted: polarity.checked,
    mute: mute.checked,
  })
}

function importArrayDesign(): void {
  try {
    const project = page.Array3D?.getRawProject()
    // Thrown inside the `try` so that a missing tab or store ends in the status line like any
    // other failure.
    if (!project || !page.QuorselSystemSync) throw new Error('Tab Array Design belum siap.')
    const { outputs } = page.QuorselSystemSync.importArrayDesign(project)
    t(
      'lc_syncStatus',
      `Desain dimuat: ${outputs.length} output virtual. Belum dipetakan atau dikirim ke hardware.`,
    )
  } catch (error) {
    t('lc_syncStatus', `Gagal memuat desain: ${messageOf(error)}`)
  }
}

export function wireProfileCard(): void {
  document.getElementById('lc_importArrayDesign')?.addEventListener('click', importArrayDesign)
  page.QuorselSystemSync?.subscribe(renderSystemSync)
  // The first drawing doesn't wait for a change in the store.
  renderSystemSync()
}
