import { aRecord, choice, needed, numberIfAny, numberOrText, orAbsent } from './argument-kinds'

/** One piece of a duct and chamber path. */
export const Segment = aRecord({
  type: needed(orAbsent(choice(['duct', 'chamber'], 'A tunnel or a volume.')), 'chamber'),
  length: numberIfAny('Duct: length along the path, mm.'),
  areaStart: numberIfAny('Duct: cross-section at its start, cm².'),
  areaEnd: numberIfAny('Duct: cross-section at its end, cm².'),
  turnAngle: numberIfAny('Duct: fold of the path here, degrees. For drawings and mitres only.'),
  fill: choice(['none', 'light', 'medium', 'heavy'], 'Duct: stuffing.'),
  azimuthDeg: numberOrText('Duct: drawn direction, degrees; 0 runs straight back, positive to the right.'),
  elevationDeg: numberOrText('Duct: drawn slope, degrees, positive upwards.'),
  volume: numberIfAny('Chamber: volume, L.'),
  widthMm: numberOrText('Chamber: drawn width, mm. Without sizes it is drawn from its volume.'),
  heightMm: numberOrText('Chamber: drawn height, mm.'),
  depthMm: numberOrText('Chamber: drawn depth, mm.'),
})
