/*
 * Turns the target handles into a box and shows the outcome. Each run reads the driver fields and
 * handles, lets `solveBox` search, and stores the result, the verdict and the achieved curve
 * before the panel and the charts are refreshed, since the panel reads the first two and the
 * response chart the third. Other code reaches the same state and functions through the published
 * page members.
 */
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { DEFAULT_DRIVER } from '../default-driver'
import { updateBeamResult } from './beam-editor'
import { computeF3Ported, computeF3Sealed, portedResponseCurve, sealedResponseCurve } from './box-response'
import { computePortLen, findVbPorted, findVbSealed } from './box-search'
import { suggestPortDiam } from './port-size'
import { drawReverseCurve } from './response-drawing'
import { editor } from './response-editor'
import { showMiss, showResult } from './result-panel'
import { NOT_SOLVED, type ReverseResult, solveBox, type Verdict } from './solved-box'
import { handleOf, showResonance, showTuning } from './target-handles'

/** An empty field takes the default driver's value. The search has no use for the coil's inductance. */
const { Le: _, ...DRIVER } = DEFAULT_DRIVER
type ReverseDriverParams = typeof DRIVER

function getDriverParams(): ReverseDriverParams {
  // Only an empty field falls back: a typed 0 stays 0, and text that is no number goes to the
  // solver as NaN.
  const read = Object.entries(DRIVER).map(([id, fallback]) => [id, g(id) === '' ? fallback : Number(g(id))])
  return Object.fromEntries(read)
}

/** The box solved last. */
export let revResult: ReverseResult = NOT_SOLVED
let verdict: Verdict = { missedAt: null, leaner: null }

/** Finds the box for the target handles and shows it. It runs at every step of a drag. */
export function runInverseSolver(): void {
  const boxType = g('revBoxType') === 'sealed' ? 'sealed' : 'ported'
  if (boxType === 'ported') showTuning()
  const target = {
    boxType,
    f3: handleOf('f3').fx,
    fb: handleOf('fb').fx,
    level: handleOf('spl').db,
  } as const
  const solved = solveBox(target, getDriverParams())
  revResult = solved.result
  verdict = solved
  // Has to be set before `drawReverseCurve`, which takes the curve from the editor and not from an
  // argument.
  editor.achieved = solved.achieved
  // Senseless driver data give none.
  if (boxType === 'sealed' && solved.tuning > 0) showResonance(solved.tuning)
  updateResultPanel()
  drawReverseCurve()
  updateBeamResult()
}

function updateResultPanel(): void {
  showResult(revResult)
  showMiss(verdict, revResult)
}

const published = publish({
  getDriverParams,
  computeF3Sealed,
  computeF3Ported,
  sealedResponseCurve,
  portedResponseCurve,
  findVbSealed,
  findVbPorted,
  suggestPortDiam,
  computePortLen,
  runInverseSolver,
  updateResultPanel,
  // A getter, since each solve replaces `revResult`; a plain property would hold the value from
  // load time, `NOT_SOLVED`.
  get revResult() {
    return revResult
  },
  get achievedFreqs() {
    return editor.achieved.freqs
  },
  get achievedSPL() {
    return editor.achieved.spls
  },
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
