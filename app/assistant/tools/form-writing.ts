import type { FormField } from '../../../contract/assistant/form-tools'
import { refreshChamberVolumeState } from '../../chambers/chamber-state'
import { onBoxShapeChange, onBoxTypeChange, onPortShapeChange } from '../../design/box-form'
import { isMultiWayActive } from '../../design/form-values'
import { updateMatInfo } from '../../design/material-card'
import { schedSim } from '../../design/simulation'
import { followBox } from '../../designer/follow-box'
import { markMultiwayResultsStale } from '../../multiway/simulation'
import { canHold, controlWith, writeFields } from '../../project/form-fields'
import { PROJECT_DIM_FIELDS } from '../../project/project-file'

export type FieldValue = string | number | null | undefined

/** What a new value needs beside a simulation, which the tool round schedules. */
const AFTER_WRITING: Partial<Record<string, () => void>> = {
  boxType: onBoxTypeChange,
  boxShape: onBoxShapeChange,
  material: updateMatInfo,
  slotPortW: onPortShapeChange,
}

function check(id: string, value: string | number): void {
  const control = controlWith(id)
  if (!control || canHold(control, String(value))) return
  const wanted =
    control instanceof HTMLSelectElement
      ? `Pilihan: ${[...control.options].map(option => option.value).join(', ')}`
      : 'Harus berupa angka'
  throw new Error(`Nilai ${JSON.stringify(value)} tidak berlaku untuk ${id}. ${wanted}.`)
}

/** What the control would hold once this was written: a slider clamps and rounds it. */
export function heldText(id: FormField, value: string | number): string {
  const trial = controlWith(id)?.cloneNode(true) as HTMLInputElement | undefined
  if (!trial) return String(value)
  trial.value = String(value)
  return trial.value
}

/** Writes all of the values or, when a control can't hold its own, none. Null writes nothing. */
export function writeForm(values: Partial<Record<FormField, FieldValue>>): void {
  const entries = Object.entries(values).flatMap(([id, value]) =>
    value == null ? [] : [[id, value] as const],
  )
  for (const [id, value] of entries) check(id, value)
  writeFields(Object.fromEntries(entries))
  refreshChamberVolumeState()
  for (const [id] of entries) AFTER_WRITING[id]?.()
  followBox()
  // The groups share the shell, and in their mode the tool round schedules nothing.
  if (isMultiWayActive() && entries.some(([id]) => PROJECT_DIM_FIELDS.includes(id))) {
    markMultiwayResultsStale()
    schedSim()
  }
}
