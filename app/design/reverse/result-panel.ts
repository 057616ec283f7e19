import { bothLanguages } from '../../shell/i18n/both-languages'
import { show, t } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import type { ReverseResult, Verdict } from './solved-box'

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

/** Says that the target is missed, or that another tuning reaches it with far less air. */
export function showMiss({ missedAt, leaner }: Verdict, { F3 }: ReverseResult): void {
  const text = leaner ? leanerText(leaner) : missedAt === null ? null : missedText(missedAt, F3)
  show('revNotReached', text !== null)
  renderInto('revNotReached', text && bothLanguages(text))
}

const missedText = (missedAt: number, f3: ReverseResult['F3']) => ({
  id: `⚠ Target tidak tercapai: box ini stabil dalam 3 dB mulai ${missedAt.toFixed(0)} Hz, bukan ${f3} Hz.`,
  en: `⚠ Target not reached: this box stays within 3 dB above ${missedAt.toFixed(0)} Hz, not ${f3} Hz.`,
})

function leanerText({ tuning, litres }: NonNullable<Verdict['leaner']>) {
  const air = `${litres.toFixed(litres < 10 ? 1 : 0)} L`
  return {
    id: `⚠ Dengan Fb di ${tuning} Hz, ${air} sudah cukup untuk F3 ini: geser Fb ke sana.`,
    en: `⚠ With Fb at ${tuning} Hz, ${air} are enough for this F3: drag Fb there.`,
  }
}
