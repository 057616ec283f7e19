/*
 * Answers the model's questions about the design, mostly as JSON, without starting a simulation
 * itself. The level calculations work from the last stored result and pass on a note on its
 * staleness. Reading the design state has a side effect that set_driver_groups relies on: it marks
 * the driver groups as read.
 */
import type { READING_TOOLS } from '../../../contract/assistant/reading-tools'
import { PRESETS } from '../../design/driver-presets'
import { isMultiWayActive, numberIn } from '../../design/form-values'
import { simData } from '../../design/simulation'
import { driverGroups } from '../../multiway/groups/driver-groups'
import { stored } from '../../multiway/results/stored-result'
import { g } from '../../shell/page-helpers'
import { staleMultiWay, staleSingleDriver, withCaveat } from '../state/caveats'
import { designReport } from '../state/design-report'
import { designState } from '../state/design-state'
import { designerLayout } from '../state/designer-layout'
import { maximumPerBand, roomLevel, singleDriverMaximum } from '../state/levels'
import { noteReadGroups } from '../state/read-groups'
import { simulationCurve } from '../state/simulation-curve'
import type { Handlers } from './handler'

export const readingHandlers: Handlers<keyof typeof READING_TOOLS> = {
  list_driver_presets: () => JSON.stringify(PRESETS),
  get_design_state() {
    // Runs in the same synchronous call as the reading, so no edit by the user can fall between
    // the two.
    noteReadGroups()
    return JSON.stringify(designState())
  },
  get_designer_layout: () => JSON.stringify(designerLayout()),
  get_simulation_curve: () => JSON.stringify(simulationCurve()),
  export_design_report: () => JSON.stringify(designReport()),

  calculate_max_spl({ targetSPLdB }) {
    // Multi-way mode without a single group falls through to the single-driver figures below.
    if (isMultiWayActive() && driverGroups.length) {
      return stored.result
        ? withCaveat(maximumPerBand(stored.result.bands, driverGroups, targetSPLdB), staleMultiWay())
        : 'Belum ada hasil simulasi Multi-Way — jalankan set_driver_groups dulu.'
    }
    // Answers with a text that names the tools to run first, where calculate_room_spl throws.
    if (!simData) return 'Belum ada hasil simulasi — jalankan set_box/set_driver_param dulu.'
    // Both are read from the form as it stands now, while maxSPL comes from the last simulation.
    const [SPL1W, Pe] = [numberIn(g, 'SPL1W'), numberIn(g, 'Pe')]
    return withCaveat(
      singleDriverMaximum(simData.metrics.maxSPL, SPL1W, Pe, targetSPLdB),
      staleSingleDriver(),
    )
  },

  calculate_room_spl(args) {
    if (!simData) throw new Error('Belum ada hasil simulasi — jalankan simulasi dulu.')
    // If there is no staleness note, that is undefined, JSON.stringify leaves the key out.
    return JSON.stringify({ roomSPL: roomLevel(simData.metrics, args), stale: staleSingleDriver() })
  },
}
