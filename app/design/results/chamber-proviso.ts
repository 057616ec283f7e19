/*
 * Warns where the simulation, which has fired on simplified chambers and ports, departs from what
 * the designer shows. The box type comes from the last result, while ports and dividers are read
 * as they are now. One note compares the number of ports, the other the chambers, and
 * `chamberProviso` joins them.
 */
import { isEnglish } from '../../shell/i18n/tr'
import { hasPort } from '../built-port'
import { isMultiWayActive } from '../form-values'
import { getPort, interior } from '../present-design'
import { simData } from '../simulation'
import { isDivided, isPortBeyondDivider } from '../simulation-request'

/** How the simulated chambers and ports differ from those that the designer shows; empty while they don't. */
export function chamberProviso(): string {
  // False with driver groups and undefined before the first result; both end in an empty text.
  // Trimming removes the space that is left over when just one of the two notes applies.
  const type = !isMultiWayActive() && simData?.metrics.boxType
  return type && hasPort(type) ? `${portProviso()} ${dividerProviso(type)}`.trim() : ''
}

function portProviso(): string {
  const shown = interior().elements?.filter(element => element.type === 'port').length ?? 0
  const { count } = getPort()
  // Only a surplus is reported: 3 ports shown with a count of 1 give a note, 1 shown with a count
  // of 2 doesn't.
  if (shown <= count) return ''
  return isEnglish()
    ? `The designer shows ${shown} ports, but only ${count} count${count === 1 ? 's' : ''} in the simulation.`
    : `Designer menampilkan ${shown} port, tapi simulasi hanya menghitung ${count}.`
}

function dividerProviso(type: string): string {
  if (type === 'ported' && isPortBeyondDivider(interior()))
    return isEnglish()
      ? "A port stands in the other chamber, but a ported box is simulated with its ports in the driver's. Give them the same chamber, or choose Bandpass."
      : 'Ada port di chamber lain, tetapi box ported disimulasikan dengan port di chamber driver. Beri keduanya chamber yang sama, atau pilih Bandpass.'
  if (type === 'bandpass' && !isDivided(interior()))
    return isEnglish()
      ? "A bandpass box is simulated with two chambers, but the designer doesn't show them. Place an acoustic divider, and give driver and port their chambers."
      : 'Box bandpass disimulasikan dengan dua chamber, tetapi designer tidak menampilkannya. Pasang sekat akustik, lalu tentukan chamber untuk driver dan port.'
  return ''
}
