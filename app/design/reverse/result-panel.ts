import { bothLanguages } from '../../shell/i18n/both-languages'
import { show, t } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import type { ReverseResult } from './solved-box'

/** A figure with its unit. Driver data that make no sense give none worth showing. */
const withUnit = (figure: string | 0, unit: string) => (Math.abs(Number(figure)) < 1e7 ? figure + unit : '—')

const portSize = (centimetres: string | 0) =>
  Number(centimetres) > 0 ? withUnit(centimetres, ' cm') : 'N/A (Sealed)'

/** Longer than a cube of so many litres is wide, cm: the box's shape isn't known yet. */
const isTooLong = (length: string | 0, litres: string | 0) => Number(length) > 10 * Math.cbrt(Number(litres))

/** A closed box rings above a Q of 0.85 and is dull below 0.5. */
const warningColour = (Qtc: number) => (Qtc > 0.85 ? '#ff6b6b' : Qtc < 0.5 ? '#ffd600' : '#00e676')

export function showResult({ Vb, Fb, F3, Qtc, alignment, boxType, portDiam, portLen }: ReverseResult): void {
  t('rev_boxType', boxType.charAt(0).toUpperCase() + boxType.slice(1))
  t('rev_F3', withUnit(F3, ' Hz'))
  t('rev_Vb', withUnit(Vb, ' L'))
  t('rev_Fb', withUnit(Fb, ' Hz'))
  t('rev_Qtc', withUnit(Qtc, ''))
  t('rev_align', alignment)
  t('rev_portD', portSize(portDiam))
  t('rev_portL', portSize(portLen))
  show('revPortTooLong', isTooLong(portLen, Vb))
  const value = document.getElementById('rev_Qtc')
  if (value) value.style.color = warningColour(Number(Qtc))
}

/** `missedAt` is the frequency (Hz) that the box reaches in place of its target; null hides the warning. */
export function showMiss(missedAt: number | null, { F3 }: ReverseResult): void {
  show('revNotReached', missedAt !== null)
  const reached = missedAt?.toFixed(0)
  const text = {
    id: `⚠ Target tidak tercapai: box ini stabil dalam 3 dB mulai ${reached} Hz, bukan ${F3} Hz.`,
    en: `⚠ Target not reached: this box stays within 3 dB above ${reached} Hz, not ${F3} Hz.`,
  }
  renderInto('revNotReached', missedAt === null ? '' : bothLanguages(text))
}
