/*
 * Builds a whole simulation request from fixed values, into which a caller puts only what differs,
 * and single segments for a chain. Nothing is checked or derived here, so a changed figure leaves
 * the related ones as they are.
 */
import type { NetworkSegment } from '../../contract/network-segment'
import type { SimulateRequest } from '../../contract/simulation'

type Changes = { [Member in keyof SimulateRequest]?: Partial<SimulateRequest[Member]> }

/** The design that a new window shows, with changes, for tests and benchmarks. */
export function exampleDesign({ driver, box, port, options }: Changes = {}): SimulateRequest {
  // Changes are spread last within their group, so { driver: { Le: 0 } } replaces Le and keeps the
  // other driver figures.
  return {
    driver: {
      Fs: 40,
      Qts: 0.38,
      Qes: 0.42,
      Qms: 5.2,
      Vas: 90,
      Re: 5.7,
      Le: 1.2,
      Bl: 14.5,
      Mms: 0.085,
      Xmax: 0.0085,
      Pe: 300,
      SPL_1W: 97.5,
      Sd: 0.053,
      Cms: 0.00018,
      ...driver,
    },
    box: { type: 'ported', volume: 60, tuningFreq: 42, alignment: 'butterworth', ...box },
    port: { diameter: 7, count: 1, ...port },
    options: {
      material: 'mdf',
      damping: 'foam',
      bracing: 'single',
      wallThick: 18,
      W: 350,
      H: 600,
      D: 400,
      massLoadingKgM2: 0,
      tiltDeg: 0,
      taperDeg: 0,
      noseWidthMm: 0,
      noseLengthMm: 0,
      ...options,
    },
  }
}

export function chamber(volume: number): NetworkSegment {
  return { type: 'chamber', volume }
}

/**
 * Length in mm and areas in cm², as sectionsOf reads them; without areaEnd the duct is straight.
 */
export function duct(
  length: number,
  areaStart: number,
  areaEnd = areaStart,
  fill: 'none' | 'light' | 'medium' | 'heavy' = 'none',
): NetworkSegment {
  return { type: 'duct', length, areaStart, areaEnd, turnAngle: 0, fill }
}
