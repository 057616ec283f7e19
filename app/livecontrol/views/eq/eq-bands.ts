import { isRecord } from '../../../../core/is-record'
import { isEnglish } from '../../../shell/i18n/tr'
import type { ParameterProvider, WriteResult } from '../../providers/parameter-provider'
import { wireNumber } from '../../transport/sendable'
import { type EqBandValue, type FilterType, isPassFilter } from '../../transport/transport'

export const FILTER_TYPES: readonly FilterType[] = ['Low Shelf', 'Peak', 'High Shelf', 'HPF', 'LPF']
export const NO_PASS_FILTER =
  'The device has no high-pass or low-pass EQ band: set it in the crossover below.'

export const NUMBER_LABELS = { freq_hz: 'Frequency (Hz)', gain_db: 'Gain (dB)', q: 'Q' } as const
export type NumberField = keyof typeof NUMBER_LABELS

/** Why this can't be written into the field, if it can't. */
export function faultOfNumber(field: NumberField, value: unknown): string | undefined {
  const number = typeof value === 'number' ? wireNumber(value) : null
  if (number === null)
    return `${NUMBER_LABELS[field]} ${isEnglish() ? 'needs a number' : 'harus berisi angka'}`
  if (field === 'freq_hz' && number <= 0)
    return `${NUMBER_LABELS[field]} ${isEnglish() ? 'needs a number above 0' : 'harus lebih dari 0'}`
}

/**
 * The bands of one editor, in their order, as its provider holds them.
 *
 * @param showState hears what becomes of the latest write
 * @param settle hears of each band whose value has come from the provider anew
 */
export function eqBands(
  provider: ParameterProvider,
  ids: readonly string[],
  showState: (state: WriteResult['status']) => void,
  settle: (id: string) => void,
) {
  const isLive = provider.mode === 'LIVE'
  const underWay = new Map<string, Promise<unknown>>()
  let latest = 0

  /** undefined for a band that has not been loaded. */
  function values(): (EqBandValue | undefined)[] {
    const { parameters } = provider.getDeviceState()
    return ids
      .map(id => parameters?.[id])
      .map(value => (value && typeof value === 'object' ? value : undefined))
  }

  const get = (id: string) => values()[ids.indexOf(id)]
  const offers = (type: unknown) =>
    FILTER_TYPES.some(known => known === type) && !(isLive && isPassFilter(type))

  /**
   * Lays `patch` over the band and writes it. It waits for the band's earlier write: laid over the value from before
   * that one, it would take that change back.
   */
  async function write(id: string, patch: Partial<EqBandValue>): Promise<WriteResult['status']> {
    const mine = ++latest
    const send = () => provider.setParameterValue(id, { ...get(id)!, ...patch })
    if (isLive) showState('SENDING')
    const sending = underWay.get(id)?.then(send, send) ?? send()
    underWay.set(id, sending)
    let status: WriteResult['status'] = 'FAILED'
    try {
      status = (await sending).status
      return status
    } finally {
      if (underWay.get(id) === sending) underWay.delete(id)
      if (provider.getParameterValue(id)) settle(id)
      if (mine === latest) showState(status)
    }
  }

  /** Until then the values are those from before the writes. */
  const allWritten = () => Promise.allSettled(underWay.values())

  /** Why a band from a file or the clipboard can't be written, if it can't. */
  function faultOf(band: unknown): string | undefined {
    if (!isRecord(band) || !offers(band.type))
      return `Type ${isEnglish() ? 'needs one of' : 'harus salah satu dari'} ${FILTER_TYPES.filter(offers).join(', ')}`
    if (typeof band.enabled !== 'boolean')
      return isEnglish() ? 'Enabled needs true or false' : 'Enabled harus true atau false'
    return (['freq_hz', 'gain_db', 'q'] as const)
      .map(field => faultOfNumber(field, band[field]))
      .find(Boolean)
  }

  return {
    ids,
    values,
    get,
    offers,
    write,
    allWritten,
    faultOf,
    deviceId: () => provider.getDeviceState().device_id,
    /** After an edit that wasn't sent: a write from before it no longer speaks for the state. */
    supersedeState: () => void ++latest,
  }
}

export type EqBands = ReturnType<typeof eqBands>
