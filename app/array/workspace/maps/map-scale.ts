import { publish } from '../../../shell/page'
import { g } from '../../../shell/page-helpers'
import { redraw } from '../redraw'

/** dB */
export const DEFAULT_TOP = 135

/** The pinned top in dB, or null while the loudest seat sets it. */
export let fixedScaleTop: number | null = DEFAULT_TOP
/** Whether the floor grid and the contours show. */
export let showGridIsobar = true

export function setScaleMode(mode: string, value?: number): void {
  fixedScaleTop = mode !== 'fixed' ? null : Number.isFinite(value) ? (value as number) : DEFAULT_TOP
  redraw.scheduleMap()
}

/** Takes over what the scale's two controls say. */
export function setArrayScaleMode(): void {
  const mode = g('a3d-scaleMode')
  if (!mode) return
  const field = document.getElementById('a3d-scaleFixedWrap')
  if (field) field.hidden = mode !== 'fixed'
  const value = g('a3d-scaleFixedVal')
  setScaleMode(mode, value === '' ? undefined : Number(value))
}

/** Takes over the Grid checkbox. */
function toggleArrayGridIsobar(): void {
  const box = document.getElementById('a3d-showGridIsobar') as HTMLInputElement | null
  showGridIsobar = Boolean(box?.checked)
  redraw.showFloorGrid(showGridIsobar)
  redraw.scheduleMap()
}

const published = publish({ setArrayScaleMode, toggleArrayGridIsobar })
declare module '../../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
