import { storedNumber } from '../../numbers'

/** Where a driver or a driver group faces, in degrees: 0 front, 90 right, −90 left, 180 back. */
export function driverFacingAngleDeg(record: { facing?: unknown } | null | undefined): number {
  const facing = record?.facing
  if (facing === 'left') return -90
  return facing === 'right' ? 90 : storedNumber(facing, 0)
}
