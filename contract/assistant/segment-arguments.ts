import {
  aRecord,
  choice,
  knownChoice,
  needed,
  numberElseZero,
  numberOrText,
  readWith,
} from './argument-kinds'

/** One piece of a duct and chamber path. */
export const Segment = aRecord({
  type: needed(
    readWith(
      sent => (sent === 'duct' ? sent : 'chamber'),
      choice(['duct', 'chamber'], 'A tunnel or a volume.'),
    ),
    'chamber',
  ),
  length: numberElseZero('Duct: length along the path, mm.'),
  areaStart: numberElseZero('Duct: cross-section at its start, cm².'),
  areaEnd: numberElseZero('Duct: cross-section at its end, cm².'),
  turnAngle: numberElseZero(
    'Duct: fold where it joins a duct right before it, degrees. For drawings and mitres only.',
  ),
  fill: knownChoice(['none', 'light', 'medium', 'heavy'], 'Duct: stuffing.'),
  azimuthDeg: numberOrText('Duct: drawn direction, degrees; 0 runs straight back, positive to the right.'),
  elevationDeg: numberOrText('Duct: drawn slope, degrees, positive upwards.'),
  volume: numberElseZero('Chamber: volume, L.'),
  widthMm: numberOrText('Chamber: drawn width, mm. Without sizes it is drawn from its volume.'),
  heightMm: numberOrText('Chamber: drawn height, mm.'),
  depthMm: numberOrText('Chamber: drawn depth, mm.'),
})
