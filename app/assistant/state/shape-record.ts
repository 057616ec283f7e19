import type { BoxDims } from '../../../contract/box-dims'
import { rounded } from '../../../core/numbers'

/** By how many per cent `value` differs from `reference`. */
export const percentOff = (value: number, reference: number) =>
  (Math.abs(value - reference) / reference) * 100

/** The shell's shape, and how its `litres` stand to those of a plain box of the same outer size. */
export function shapeRecord(type: string, bd: BoxDims, litres: number) {
  const plain = Math.max(0, (bd.iW * bd.iH * bd.iD) / 1e6)
  const off = plain > 0 ? percentOff(litres, plain) : 0
  return {
    type,
    tiltDeg: bd.tiltDeg,
    taperDeg: bd.taperDeg,
    nose: type === 'pentagon' ? { noseLengthMm: bd.noseLengthMm, noseWidthMm: bd.noseWidthMm } : null,
    internalVolumeL_shapeAware: rounded(litres, 1),
    internalVolumeL_rectangularAssumption: rounded(plain, 1),
    volumeShapeWarning:
      off > 2
        ? `Volume internal sebenarnya (mempertimbangkan bentuk "${type}") adalah ${litres.toFixed(1)}L — ${off.toFixed(1)}% ${litres < plain ? 'lebih kecil' : 'lebih besar'} dari yang kotak persegi panjang biasa akan punya (${plain.toFixed(1)}L) pada dimensi luar yang sama. shellNetInternalLiters()/pengecekan volume grup sudah memakai angka shape-aware ini.`
        : undefined,
  }
}

export type ShapeRecord = ReturnType<typeof shapeRecord>
