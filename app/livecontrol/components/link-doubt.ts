// What may be said of the controller. One that was out of reach may have restarted, or be another cabinet's.
import { html, nothing } from 'lit-html'
import { bothLanguages } from '../../shell/i18n/both-languages'
import { isEnglish, type Wording } from '../../shell/i18n/tr'
import { Listeners } from '../listeners'
import type { Status } from './status'

const changes = new Listeners<boolean>()
let isUp = true

/** Tells the views that the link to the controller stands, or is lost. A further attempt that fails is no news. */
export function linkChanged(stands: boolean): void {
  if (stands === isUp) return
  isUp = stands
  changes.tell(stands)
}

export const linkBadge = () =>
  isUp
    ? html`<span class="chip tinted lc-badge ok">● LIVE — FACTORY (CABINET_OWNED)</span>`
    : html`<span class="chip tinted lc-badge warn">○ NO LINK — FACTORY (CABINET_OWNED)</span>`

export const IN_DOUBT: Status = {
  get text() {
    return isEnglish() ? 'not confirmed since the link was lost' : 'belum pasti sejak link terputus'
  },
  tone: 'warn',
}

export const TO_READ_ANEW = { id: 'untuk membacanya lagi', en: 'to read them anew' }

interface DoubtfulView<Parameter> {
  /** The parameters with a value from the controller. */
  shown(): readonly Parameter[]
  /** Takes back what a status says of the parameter. */
  doubt(parameter: Parameter): void
  paint(): void
}

/** The parameters that the controller may hold otherwise than shown: from a lost link on, until each is written anew. */
export function linkDoubts<Parameter>({ shown, doubt, paint }: DoubtfulView<Parameter>) {
  const open = new Set<Parameter>()
  const end = changes.subscribe(stands => {
    for (const parameter of stands ? [] : shown()) {
      open.add(parameter)
      doubt(parameter)
    }
    paint()
  })
  return {
    end,
    settle: (parameter: Parameter) => void open.delete(parameter),
    /** @param remedy what Disconnect and Connect do for this view */
    note: (remedy: Wording) =>
      open.size
        ? html`<p class="banner warn" role="alert">${bothLanguages({
            id: `Link sempat terputus, jadi nilai di kontroler mungkin berbeda dari yang tampil. Setelah tersambung lagi, tekan Disconnect lalu Connect ${remedy.id}.`,
            en: `The link was lost, and the controller may hold other values than these. Once it is back, Disconnect and Connect ${remedy.en}.`,
          })}</p>`
        : nothing,
  }
}
