import { t } from '../../shell/page-helpers'
import { audioClockMs } from '../audio/engine'
import { currentMic } from '../form'
import type { MicSlot } from '../mic-slot'

/** The microphone that the TF tab shows. */
export const tfMic = () => currentMic('meas-tf-micSel')

/** Otherwise its reading, if it has one, is frozen. */
export const isMicTfLive = ({ tfLastUpdateMs }: MicSlot) =>
  tfLastUpdateMs !== undefined && audioClockMs() - tfLastUpdateMs < 500

export const showTfStatus = (text: string) => t('meas-tf-status', text)
