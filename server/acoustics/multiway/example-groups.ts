import { type GroupPayload, MultiwayRequest } from '../../../contract/multiway-request'
import { checked } from '../../refusal'
import { exampleDesign } from '../example-design'
import type { Design } from './checked-groups'

export type GroupChanges = Partial<Omit<GroupPayload, 'driver' | 'box' | 'port'>> & {
  [Member in 'driver' | 'box' | 'port']?: Partial<GroupPayload[Member]>
}

/** The driver of a new window in a closed box of 60 L, with changes, for tests and benchmarks. */
export function exampleGroup({ driver, box, port, ...changes }: GroupChanges = {}): GroupPayload {
  return {
    label: 'LF',
    quantity: 1,
    driver: { ...exampleDesign().driver, ...driver },
    box: { type: 'sealed', volume: 60, tuningFreq: null, ...box },
    port: { diameter: 7, count: 1, ...port },
    ...changes,
  }
}

/** Groups labelled A, B, C … unless they bring a label. */
export function exampleSystem(groups: GroupChanges[], options: MultiwayRequest['options'] = {}): Design {
  const labelled = groups.map((changes, i) =>
    exampleGroup({ label: String.fromCharCode(65 + i), ...changes }),
  )
  return checked(MultiwayRequest, { groups: labelled, options })
}

export const COMPRESSION_DRIVER = {
  Fs: 800,
  Qes: 0.85,
  Qms: 5,
  Vas: 0.03,
  Re: 5.5,
  Le: 0.11,
  Xmax: 0.0005,
  Pe: 120,
  SPL_1W: 108.5,
  Sd: 0.001,
}

export const HORN = {
  mouthWidth: 300,
  mouthHeight: 150,
  profile: 'cd',
  coverageH: 90,
  coverageV: 40,
} as const
