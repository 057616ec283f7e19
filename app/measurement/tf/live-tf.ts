import { phaseOfDelay, wrapBelow180 } from '../../../core/signal/phase'
import { t } from '../../shell/page-helpers'
import { audioClockMs } from '../audio/engine'
import { currentMic } from '../form'
import type { MicSlot } from '../mic-slot'

/** The microphone that the TF tab shows. */
export const tfMic = () => currentMic('meas-tf-micSel')

/** Otherwise its reading, if it has one, is frozen. */
export const isMicTfLive = ({ tfLastUpdateMs }: MicSlot) =>
  tfLastUpdateMs !== undefined && audioClockMs() - tfLastUpdateMs < 500

/** A measured phase with a delay taken out. */
export const tfCorrectedPhaseDeg = (phaseDeg: number, hertz: number, delayMs: number) =>
  wrapBelow180(phaseDeg - phaseOfDelay(hertz, delayMs))

export const showTfStatus = (text: string) => t('meas-tf-status', text)
