/*
 * Has the design server compute one group's cardioid response at several delays and turns the
 * reply into text. The arguments are checked before anything is sent, and a bad argument or a
 * refused sweep ends in an error instead of text. The result is a heading, one line for each entry
 * in the server's order, and closing advice on how to choose.
 */
import type { DriverGroup } from '../../contract/driver-group'
import type { SweepEntry, SweepReply, SweepRequest } from '../../contract/multiway-request'
import { publish } from '../shell/page'
import { post } from '../shell/server/design-server'
import { checkGroupList } from './groups/resent-groups'
import { requestFor } from './simulation'

const ADVICE =
  'Pilih delay dengan Front tertinggi DAN rejection (Left atau Right, sesuai axis relevan) terbesar TEPAT di titik ' +
  'crossover — bukan cuma rata-rata broadband.'

/** Compares delays in ms for one of the given groups, as lines for the assistant. The design stays as it is. */
export async function sweepCardioidDelay(
  groups: DriverGroup[],
  targetLabel: string,
  delayValues: number[],
): Promise<string> {
  checkGroupList(groups)
  if (!targetLabel) throw new Error('targetLabel wajib diisi')
  if (!Array.isArray(delayValues) || delayValues.length < 2) {
    throw new Error('delayValues harus array berisi minimal 2 nilai')
  }
  const request: SweepRequest = { ...requestFor(groups), targetLabel, delayValues }
  const reply = await post<SweepReply>('/sweep-multiway-delay', request)
  if (!reply.success) throw new Error(reply.error || 'Sweep gagal')
  const { primaryAxis, crossoverFreqHz, results } = reply.data
  const axis = primaryAxis === 'left-right' ? 'Front-to-Left / Front-to-Right' : 'Front-to-Back'
  // A crossover frequency of 0, or none, shows as a dash.
  const heading = `Sweep delayMs untuk grup "${targetLabel}" (axis relevan: ${axis}, crossover ${crossoverFreqHz || '—'}Hz):`
  return [heading, ...results.map(lineOf), ADVICE].join('\n')
}

/**
 * Averages and levels appear as the server sent them; only the crossover frequency is rounded.
 * Without a crossover the line still gives the averages.
 */
function lineOf(entry: SweepEntry): string {
  const at = entry.atCrossover
  const levels = at
    ? `@crossover(${Math.round(at.freq)}Hz): Front=${at.front} Rear=${at.rear} Left=${at.left} Right=${at.right}`
    : '(tidak ada crossover)'
  // A missing list of warnings and an empty one both add nothing.
  return (
    `- delay=${entry.delayMs}ms → avgF2B=${entry.avgFrontToBackRejection_dB}dB ` +
    `avgF2L=${entry.avgFrontToLeftRejection_dB}dB avgF2R=${entry.avgFrontToRightRejection_dB}dB | ${levels}` +
    (entry.alignmentWarnings?.length ? ' [ALIGNMENT WARNING]' : '')
  )
}

const published = publish({ sweepCardioidDelay })
/**
 * The page's type is derived from the published object, so a changed signature carries over by
 * itself.
 */
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
