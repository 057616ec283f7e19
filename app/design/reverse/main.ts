/*
 * Runs the Reverse view. Showing it fits both canvases, binds mouse and touch, takes the target
 * from the open project and solves. The target is taken only once per project: `revBaselineLoaded`
 * keeps the user's handles through later visits until `resetReverseBaseline` clears it. Window
 * resizes and mode changes share one timer, which refits the canvases and redraws them.
 */
import './reverse.css'
import { publish } from '../../shell/page'
import { g, toast } from '../../shell/page-helpers'
import { onContentReady } from '../../shell/start-up'
import { simData } from '../simulation'
import './apply-solution'
import { fitCanvasToDisplay } from '../../display/surface'
import {
  beamMouseDown,
  beamMouseMove,
  beamMouseUp,
  beamTouchMove,
  beamTouchStart,
  drawBeamEditor,
  setBeamSurface,
} from './beam-editor'
import { syncReverseMultiWayView } from './borrowed-chart'
import { renderCrossoverPanel, renderDriverAlignmentPanel } from './cabinet-panels'
import { runInverseSolver } from './inverse-solver'
import { drawReverseCurve, drawTargetCurve } from './response-drawing'
import { editor } from './response-editor'
import {
  revMouseDown,
  revMouseMove,
  revMouseUp,
  revTouchEnd,
  revTouchMove,
  revTouchStart,
} from './response-pointer'
import { HANDLES, handleOf, showTuning, startFrom, TARGET_PRESETS } from './target-handles'

const canvas = (id: string) => document.getElementById(id) as HTMLCanvasElement | null

/** Runs whenever the view is shown. Binding a listener again adds none. */
function initReverseDesigner(): void {
  const response = canvas('revCanvas')
  const beam = canvas('beamCanvas')
  if (!response || !beam) return
  // First, since it may bring the response canvas back, which has no size while it is hidden.
  syncReverseMultiWayView()
  // Has to come before the solve further down: `drawReverseCurve` draws nothing while
  // `editor.surface` is null.
  fitReverseCanvases()
  window.addEventListener('resize', scheduleReverseResize)

  response.addEventListener('mousedown', revMouseDown)
  response.addEventListener('mousemove', revMouseMove)
  response.addEventListener('mouseup', revMouseUp)
  // Leaving the canvas counts as letting go, because a button released outside sends no mouseup
  // here.
  response.addEventListener('mouseleave', revMouseUp)
  response.addEventListener('touchstart', revTouchStart, { passive: true })
  // Not passive, so that the handler can call `preventDefault` to keep the page from scrolling; a
  // passive listener can't. On the beam canvas the touchstart listener has this right instead.
  response.addEventListener('touchmove', revTouchMove, { passive: false })
  response.addEventListener('touchend', revTouchEnd)
  response.addEventListener('touchcancel', revTouchEnd)
  beam.addEventListener('mousedown', beamMouseDown)
  beam.addEventListener('mousemove', beamMouseMove)
  beam.addEventListener('mouseup', beamMouseUp)
  beam.addEventListener('mouseleave', beamMouseUp)
  beam.addEventListener('touchstart', beamTouchStart, { passive: false })
  beam.addEventListener('touchmove', beamTouchMove, { passive: true })
  beam.addEventListener('touchend', beamMouseUp)
  beam.addEventListener('touchcancel', beamMouseUp)

  // Before the solver, which reads the handles and the box type that are set here.
  seedHandlesFromCurrentProject()
  runInverseSolver()
  renderDriverAlignmentPanel()
  renderCrossoverPanel()
}

function fitReverseCanvases(): void {
  const response = canvas('revCanvas')
  const beam = canvas('beamCanvas')
  // The new surface carries the width and height by which Hz and dB become pixels, so what was
  // drawn before no longer fits and a redraw has to follow.
  if (response) editor.surface = fitCanvasToDisplay(response)
  if (beam) setBeamSurface(fitCanvasToDisplay(beam))
}

let resizeTimer: ReturnType<typeof setTimeout> | undefined

function scheduleReverseResize(): void {
  // Each resize event starts the wait anew, so the canvases are refitted once, 120 ms after the
  // last event.
  clearTimeout(resizeTimer)
  resizeTimer = setTimeout(() => {
    fitReverseCanvases()
    drawReverseCurve()
    drawBeamEditor()
  }, 120)
}

/** A project or the assistant has brought another mode or other groups, perhaps while this view is shown. */
function refreshReverseForMode(): void {
  // A hidden view needs nothing now, since `initReverseDesigner` does all of this when it is shown
  // next.
  if (!document.getElementById('view-reverse')?.classList.contains('active')) return
  renderCrossoverPanel()
  syncReverseMultiWayView()
  scheduleReverseResize()
}

/** Whether the target has started from the open project already. */
let revBaselineLoaded = false

/** Called when another project is opened: the next look at the view starts from that one. */
function resetReverseBaseline(): void {
  revBaselineLoaded = false
}

function setBoxType(type: 'ported' | 'sealed'): void {
  const select = document.getElementById('revBoxType') as HTMLSelectElement | null
  if (select) select.value = type
}

function seedHandlesFromCurrentProject(): void {
  if (revBaselineLoaded) return
  revBaselineLoaded = true
  // Matches anywhere in the value, so a longer name containing either word counts as vented too;
  // whatever else is chosen starts as sealed.
  const vented = /ported|bandpass/.test(g('boxType'))
  setBoxType(vented ? 'ported' : 'sealed')
  // Without a simulation F3 goes in as 0, and so does the tuning when its field is empty.
  startFrom({ vented, f3: simData?.metrics.f3 ?? 0, fb: Number(g('tuningFreq')) })
}

function applyTargetPreset(key: string): void {
  const preset = TARGET_PRESETS[key]
  if (preset) {
    showTuning()
    handleOf('f3').fx = preset.f3
    handleOf('fb').fx = preset.fb
    handleOf('spl').db = preset.spl
    handleOf('hf').fx = preset.hf
    // The solver reads the type from this select, so it has to be set before the run below.
    setBoxType(preset.boxType)
  }
  runInverseSolver()
  toast(`Preset loaded: ${key.replaceAll('_', ' ')}`)
}

// The delay lets the click's other listeners finish first, since the canvases can only be measured
// once their view is laid out.
onContentReady(() => {
  document
    .querySelector('.nav-btn[data-view="reverse"]')
    ?.addEventListener('click', () => setTimeout(initReverseDesigner, 50))
})

const published = publish({
  HANDLES,
  initReverseDesigner,
  refreshReverseForMode,
  resetReverseBaseline,
  seedHandlesFromCurrentProject,
  applyTargetPreset,
  drawReverseCurve,
  drawTargetCurve,
  fitCanvasToDisplay,
  fitReverseCanvases,
  scheduleReverseResize,
  revMouseDown,
  revMouseMove,
  revMouseUp,
  revTouchStart,
  revTouchMove,
  revTouchEnd,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
