/*
 * Times the automatic search for a cardioid subwoofer array and the comparison of all patterns,
 * beside an estimate of the same search done with plain predictions. The group is set up step by
 * step in place and shared by all that follows, so it has to be complete before its units,
 * listening points and elements are derived from it.
 */
import { defaultProject } from '../app/array/model/default-project'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { elementsOf } from '../app/array/model/prediction/elements'
import { predict } from '../app/array/model/prediction/prediction'
import { subComposerCandidates } from '../app/array/model/subwoofers/sub-candidates'
import { subComposerAuto } from '../app/array/model/subwoofers/sub-composer'
import { newSubGroup } from '../app/array/model/subwoofers/sub-group'
import { cardioidFreqs, listeningPoints } from '../app/array/model/subwoofers/sub-listening'
import { regenerateSubgrid } from '../app/array/model/subwoofers/subgrid-layout'
import { subgridUnits } from '../app/array/model/subwoofers/subgrid-unit'
import { measure } from './measure'

// Two rows of twelve before the stage of the example project, the rear one turned to the stage.
const project = defaultProject('bench', MODELS)
const scene = { project, models: MODELS }
const group = newSubGroup(10, 12, project, MODELS)
group.subgrid.rows = 2
// The number of rows has to be set before this, and the list of turned cabinets below needs the
// `elementX` that belongs to the new layout.
regenerateSubgrid(group, MODELS)
group.elementFacingBack = group.elementX!.map((_, i) => i >= 12)
project.spk.push(group)
const subs = subgridUnits(group, MODELS)

const { seats, behind, stage } = listeningPoints(subs, scene)
const points = [...seats, ...behind, ...stage]
const freqs = cardioidFreqs([32, 110], null)
const trial = measure('one candidate of 24 cabinets: plain prediction', () => {
  const elements = elementsOf(group, scene)
  return points.map(point => predict(point, freqs, true, elements))
})

const options = { goal: 'cardioid', anchor: 'top' }
/**
 * Clears the delays and polarities in the shared group, so that each search starts from the same
 * state.
 */
const neutral = () => Object.assign(group, { elementDelayMs: [], elementPol: [] })
neutral()
/**
 * This run is not timed; it only supplies the limit from which the candidates are counted.
 */
const { searchLimitMs } = subComposerAuto(subs, scene, options)
// Those that mirror each other are tried together, with either polarity.
const candidates = (searchLimitMs! / 0.5) * subs.length
// With a limit of 20 ms, steps of 0.5 and 24 cabinets there would be 40 × 24 = 960 candidates. At
// 2 ms for each trial, two passes would take 3.8 s.
console.log(
  `  so two passes over ${candidates} candidates: ${((2 * candidates * trial) / 1000).toFixed(1)} s`,
)
measure('cardioid against a TOP speaker (under 100 ms)', () => {
  neutral()
  return subComposerAuto(subs, scene, options)
})
measure('all five patterns compared', () => subComposerCandidates(subs, scene, { anchor: 'top' }))
