import { html, nothing, render } from 'lit-html'
import { sumOf } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import { field, fieldOf, listen } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { messageOf } from '../../../shell/message-of'
import { page, publish } from '../../../shell/page'
import { g, show, t } from '../../../shell/page-helpers'
import { onContentReady } from '../../../shell/start-up'
import { painted } from '../../../shell/timing/wait'
import { cabinetCount, isSubGroup } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import type { SubComposerResult } from '../../model/subwoofers/sub-composer-result'
import { identifySubSpeakers, recommendSubCount, speakersWithSubs } from '../../model/subwoofers/sub-speakers'
import { unlessRefused } from '../cabinet-allowance'
import { P } from '../project-store'
import { provide } from '../redraw'
import { designBasis, presentDesign } from './composer'
import { candidateCards, designResult } from './composer-results'
import './sub-designer.css'

// The Sub Designer above the Array board. It reads its controls, asks Array3D and shows the answer, or why there is
// none.

const number = (id: string) => Number.parseFloat(g(id)) || 0

let isOutdated = () => false
let update = () => {}

/** Shows an answer, which holds for as long as its basis stays the same. `present` is what it says by then. */
function report(answer: () => unknown, basis = () => '', present?: () => unknown): void {
  const area = document.getElementById('a3d-subResult')
  if (!area) return
  update = () => {}
  try {
    render(answer(), area)
    if (present) update = () => render(present(), area)
  } catch (error) {
    render(messageOf(error), area)
  }
  const before = basis()
  isOutdated = () => basis() !== before
}

/** The notice takes the room of the answer, so that the board below stays under the hand that is dragging there. */
function checkSubDesign(): void {
  if (!isOutdated()) {
    update()
    return
  }
  const height = document.getElementById('a3d-subResult')?.offsetHeight
  report(() => html`<p style="min-height: ${height}px">${tr('subcomp_outdated')}</p>`)
}

provide({
  showSubs: () => isOpen() && renderSubComposerSetup(),
  forgetSubDesign() {
    // It was asked for in the project that goes.
    clearTimeout(_subComposerLiveTimer)
    report(() => nothing)
  },
  checkSubDesign,
})

const isOpen = () => document.getElementById('a3d-subComposer')?.hidden === false

function toggleSubComposerPanel(): void {
  const panel = document.getElementById('a3d-subComposer')
  if (!panel) return
  panel.hidden = !panel.hidden
  if (!panel.hidden) renderSubComposerSetup()
}

/** The least that can be composed. */
const LEAST_SUBS = 2

/** As long as the venue has no group of subwoofers, the panel helps to place one. */
function renderSubComposerSetup(): void {
  const { Array3D } = page
  if (!Array3D) return
  const tops = Array3D.identifyTopSpeakers()
  const names = { subs: Array3D.subSpeakerLabels(), tops }
  const listed = (list: string[]) => list.join(', ') || tr('subcomp_none_placeholder')
  t(
    'a3d-subList',
    tr('subcomp_sub_top_summary').replace(/\{(subs|tops)\}/g, (_, key: keyof typeof names) =>
      listed(names[key]),
    ),
  )
  const setup = document.getElementById('a3d-subSetup')
  if (!setup) return
  const speakers = speakersWithSubs(P, MODELS)
  const subs = sumOf(speakers, speaker => (isSubGroup(speaker) ? cabinetCount(speaker) : 1))
  const isReady = subs >= LEAST_SUBS
  show('a3d-subControls', isReady)
  setup.hidden = isReady && speakers.some(isSubGroup)
  if (!setup.hidden) render(recommendation(subs, tops.length), setup)
}

/** Until it is applied. */
let typedCount: number | null = null

const recommendation = (subs: number, tops: number) => html`
  <p>${reasonForGroup(subs, tops)}</p>
  <div class="bar">
    <label for="a3d-subRecN">${tr('subcomp_sub_count_label')}</label>
    <input id="a3d-subRecN" type="number" min="1" max="24" step="1"
      ${storedText(typedCount ?? (recommendSubCount(tops) || LEAST_SUBS))}
      @input=${(event: Event) => {
        typedCount = fieldOf(event).valueAsNumber
      }}>
    <button class="btn-accent" type="button" @click=${applySubRecommendation}>${tr('subcomp_apply')}</button>
    ${tops ? html`<small class="note">${tr('subcomp_rec_hint')}</small>` : nothing}
  </div>`

function reasonForGroup(subs: number, tops: number): string {
  if (subs < LEAST_SUBS && tops) return tr('subcomp_not_enough_subs').replace('{n}', String(tops))
  return tr(subs ? 'subcomp_no_group' : 'subcomp_no_top_no_sub')
}

function applySubRecommendation(): void {
  if (!field('a3d-subRecN')) return
  unlessRefused(() => {
    page.Array3D?.addSubGroup(number('a3d-subRecN'))
    typedCount = null
  })
  renderSubComposerSetup()
}

/** Only a cardioid can be tuned. */
function updateSubTuneVisibility(): void {
  show('a3d-subTuneWrap', g('a3d-subGoal').startsWith('cardioid'))
}

function applySubComposerSpacing(): void {
  const { Array3D } = page
  if (!Array3D) return
  report(() => {
    const axis = /endfire|cardioid/.test(g('a3d-subGoal')) ? 'z' : 'x'
    const { movedCount, skippedGroupedCount } = Array3D.subComposerApplySpacing({
      spacingM: number('a3d-subSpacing'),
      axis,
    })
    const skipped = skippedGroupedCount
      ? ` ${skippedGroupedCount} box dalam grup dilewati — atur di "Susunan grid".`
      : ''
    return html`<p class="note">${`Jarak diterapkan ke ${movedCount} box (sub lepas).${skipped} Klik Jalankan/Saran lagi untuk hitung ulang delay.`}</p>`
  })
}

const basisOfAll = (anchor: string) => designBasis(identifySubSpeakers(P, MODELS), anchor)

const choices = () => ({ anchor: g('a3d-subAnchor'), tuneHz: number('a3d-subTuneHz') || null })

function runSubComposerAuto(): void {
  const { Array3D } = page
  if (!Array3D) return
  const options = { goal: g('a3d-subGoal'), ...choices() }
  let result: SubComposerResult
  report(
    () => {
      result = Array3D.subComposerAuto(options)
      return designResult(result)
    },
    () => basisOfAll(options.anchor),
    () => designResult(presentDesign(result, identifySubSpeakers(P, MODELS))),
  )
}

async function runSubComposerSaran(): Promise<void> {
  const { Array3D } = page
  if (!Array3D) return
  // With a festival's subwoofers the page stands still for a second or more.
  report(() => 'Menghitung ke-4 pola...')
  await painted()
  report(
    () => candidateCards(Array3D.subComposerCandidates(choices()), applySubComposerCandidate),
    // The TOP speakers are heard along.
    () => basisOfAll('top'),
  )
}

function applySubComposerCandidate(goal: string): void {
  const choice = field('a3d-subGoal')
  if (choice) choice.value = goal
  updateSubTuneVisibility()
  runSubComposerAuto()
}

/** Several changes in a row give one run. */
const LIVE_MS = 250
let _subComposerLiveTimer: ReturnType<typeof setTimeout> | undefined

/** Runs the composer again soon, while the panel is open and follows its controls. */
function measSubComposerLiveInput(): void {
  if (!isOpen() || !field('a3d-subLive')?.checked) return
  clearTimeout(_subComposerLiveTimer)
  _subComposerLiveTimer = setTimeout(runSubComposerAuto, LIVE_MS)
}

listen('a3d-subGoal', 'change', () => {
  updateSubTuneVisibility()
  measSubComposerLiveInput()
})
listen('a3d-subAnchor', 'change', measSubComposerLiveInput)
listen('a3d-subTuneHz', 'input', measSubComposerLiveInput)
listen('a3d-subLive', 'change', measSubComposerLiveInput)
listen('a3d-subApplySpacing', 'click', applySubComposerSpacing)

// These four are members of the measurement workspace's interface, which loads after this one.
onContentReady(() => {
  const members = {
    applySubRecommendation,
    applySubComposerSpacing,
    updateSubTuneVisibility,
    applySubComposerCandidate,
  }
  if (page.Meas) Object.assign(page.Meas, members)
})

const published = publish({
  toggleSubComposerPanel,
  runSubComposerAuto,
  runSubComposerSaran,
  measSubComposerLiveInput,
})
declare module '../../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
