import type { Accessory, CheckedBomRequest } from '../../contract/bom'
import { SHEET, sheetPrice } from '../../contract/shell-materials'
import { rounded } from '../../core/numbers'

/** Rupiah */
const PRICE = {
  terminalCup: 25_000,
  dampingPiece: 45_000,
  glueBottle: 25_000,
  screw: 300,
  /** A tube costs its flange, and its wall by the cm². */
  portFlange: 10_000,
  portWall: 40,
}
/** mm of joint */
const ONE_BOTTLE_GLUES = 12_000
const SCREW_PITCH = 100

/** What is bought beside the wood. `jointLength` is that of all glued edges, mm. */
export function accessoriesFor(request: CheckedBomRequest, jointLength: number): Accessory[] {
  const { terminalCount = 0, dampingCount = 0, wallT } = request
  const screwLength = Math.ceil((2 * wallT) / 5) * 5
  return [
    ...ports(request),
    row('Terminal Cup', terminalCount, 'pcs', PRICE.terminalCup),
    row('Damping Material', dampingCount, 'pcs', PRICE.dampingPiece),
    row('Wood Glue', Math.ceil(jointLength / ONE_BOTTLE_GLUES), '250 ml bottle', PRICE.glueBottle),
    row('Wood Screws', Math.ceil(jointLength / SCREW_PITCH), `4 × ${screwLength} mm`, PRICE.screw),
  ].filter(({ qty }) => qty > 0)
}

/** Prices are whole hundreds, so that every sum of them is exact. */
const row = (name: string, qty: number, unit: string, each: number): Accessory => ({
  name,
  qty,
  unit,
  price: qty * Math.ceil(each / 100) * 100,
})

function ports({ boxType, portDiam, portLen, portCount, slotW, material }: CheckedBomRequest): Accessory[] {
  if ((boxType !== 'ported' && boxType !== 'bandpass') || !portDiam) return []
  const [bore, length] = [portDiam, portLen].map(cm => rounded(cm * 10, 1))
  const long = length ? `, ${length} mm long` : ', length not simulated'
  if (!slotW) {
    const each = PRICE.portFlange + PRICE.portWall * Math.PI * portDiam * portLen
    return [row('Port Tube', portCount, `Ø${bore} mm${long}`, each)]
  }
  // A slot is built from the cabinet's own board, and costs its share of a sheet.
  const share = (2 * (slotW + bore) * length) / (SHEET.length * SHEET.width)
  return [
    row('Slot Port', portCount, `${rounded(slotW, 1)} × ${bore} mm${long}`, share * sheetPrice(material)),
  ]
}
