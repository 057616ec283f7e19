// The single driver and its cabinet as the form and the designer have them at this moment: what the solver is asked.

import type { DriverParams, Port, Shell, SimulateRequest } from '../../contract/simulation'
import { takesShare } from '../../core/takes-share'
import { page, publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { hasPort } from './built-port'
import { type Form, isMultiWayActive } from './form-values'
import { ensureDefaultSegments, networkFrontSegments, networkSegments } from './network/segment-chain'
import { boxRecord, driverParams, type Interior, portRecord, shellRecord } from './simulation-request'

export const getDriver = (): DriverParams => driverParams(g)
export const getPort = (): Port => portRecord(g)
export const getOpts = (): Shell => shellRecord(g)

export const interior = () => ({
  braceVolume: page.BRACE_VOL_OFFSET_L,
  chambers: page.CHAMBER_MODEL,
  elements: page.DS?.elements,
})

export function getBox(): SimulateRequest['box'] {
  if (g('boxType') === 'network') ensureDefaultSegments()
  return presentBox()
}

/** For whoever only looks: a redraw must not bring back the path whose last segment was just removed. */
export const presentBox = (): SimulateRequest['box'] => boxOf(g, interior())

/** The box of a form, with the present duct and chamber path. */
export const boxOf = (form: Form, inside: Interior): SimulateRequest['box'] =>
  boxRecord(form, inside, { rear: networkSegments, front: networkFrontSegments })

const PLAIN_BOXES: SimulateRequest['box']['type'][] = ['sealed', 'ported', 'bandpass']

/**
 * Whether braces and structural shelves are simulated as open. They fold a line or a duct network, and part cones. Of
 * driver groups, the form's box type tells nothing.
 */
export function panelsAreOpen(): boolean {
  if (isMultiWayActive()) {
    const cones = page.driverGroups?.filter(takesShare) ?? []
    return cones.length === 1 && !cones[0].internal?.segments?.length
  }
  const { type, internal } = presentBox()
  return !internal && PLAIN_BOXES.includes(type)
}

export const requestFor = (box: SimulateRequest['box']): SimulateRequest => ({
  driver: getDriver(),
  box,
  port: getPort(),
  options: getOpts(),
})

/** Whether the form's cabinet has a port of its own. Driver groups bring theirs. */
export const isPortBuilt = (form: Form = g) =>
  !isMultiWayActive() &&
  hasPort(form('boxType') || 'ported', { segments: networkSegments, frontSegments: networkFrontSegments })

const published = publish({ getDriver, getBox, getPort, getOpts })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
