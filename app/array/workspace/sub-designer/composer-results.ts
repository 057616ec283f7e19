/*
 * Turns composer results into lit-html templates and text, without computing levels or keeping
 * state. The panel renders designResult right after a run, and again with the output of
 * presentDesign, so the delays listed can be newer than the levels beside them. candidateCards
 * takes a callback instead of applying anything: a click hands back the key of the card, which the
 * panel sets as the goal before it runs the composer again. Names and translations are bound as
 * text, so markup in them would show literally.
 */
import { html, nothing } from 'lit-html'
import { figure } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { SubComposerCandidate } from '../../model/subwoofers/sub-candidates'
import type { SubComposerResult, SubSetting } from '../../model/subwoofers/sub-composer-result'
import { dB } from '../response/decibels'

/** What a design did to the levels, what to watch, and the setting of every subwoofer. */
export const designResult = (result: SubComposerResult) => html`
  ${result.topRef ? html`<p class="note">${anchorText(result.topRef)}</p>` : nothing}
  ${remarks(result)}
  ${result.tunedAtHz ? html`<p class="note">Tuning: ${result.tunedAtHz} Hz (bukan broadband)</p>` : nothing}
  <p>${levelChanges(result, [tr('subcomp_result_front'), tr('subcomp_result_rear'), tr('subcomp_result_stage')])}</p>
  ${result.hitSearchLimit ? html`<p class="bad">${limitWarning(result)}</p>` : nothing}
  ${result.spacingWarning ? html`<p class="warn">⚠ ${result.spacingWarning}</p>` : nothing}
  <ul class="a3d-subSettings">${result.subs.map(sub => html`<li>${settingText(sub)}</li>`)}</ul>`

/** What the design could not do. */
export const remarks = ({ hasChanged, earlyTop }: SubComposerResult) => html`
  ${hasChanged ? nothing : html`<p class="note">${tr('subcomp_unchanged')}</p>`}
  ${earlyTop ? html`<p class="warn">⚠ ${earlyTopText(earlyTop)}</p>` : nothing}`

/**
 * Both placeholders are filled in one pass by a function, so a speaker name that itself contains
 * "{ms}" or "$&" comes out unchanged. A byMs of 2.34 reads "2.3".
 */
const earlyTopText = ({ name, byMs }: { name: string; byMs: number }) =>
  tr('subcomp_early_top').replace(/\{(top|ms)\}/g, (_, word) => (word === 'top' ? name : byMs.toFixed(1)))

/**
 * The parenthesis closed after the names has to be opened by the translated label.
 */
const anchorText = (tops: string[]) =>
  `${tr('subcomp_anchor_top_label')}${tops.join(', ')})${tr('subcomp_anchor_top_note')}`

/** "Depan: 129.1 → 129.2 dB · Belakang: …", with labels for front, rear and stage. */
export function levelChanges(result: SubComposerResult, [toFront, toRear, toStage]: readonly string[]) {
  // Labels are matched by position, so a caller has to pass them in this order.
  const front = change(toFront, result.frontDbBefore, result.frontDbAfter)
  const rear = change(toRear, result.rearDbBefore, result.rearDbAfter)
  const stage = change(toStage, result.stageDbBefore, result.stageDbAfter)
  return html`${front} · ${rear} · ${stage}`
}

const change = (label: string, before: number, after: number) =>
  html`<span class="a3d-subChange">${label}${figure(before)} → <b>${dB(after)}</b></span>`

/**
 * Only the first {ms} of the translation is filled. A result without a limit reads "0.0".
 */
const limitWarning = ({ searchLimitMs }: SubComposerResult) =>
  tr('subcomp_search_limit_warning').replace('{ms}', (searchLimitMs ?? 0).toFixed(1))

/**
 * The polarity text follows "ms" directly, so any space between them has to come from the
 * translation. A delay of 12.34 reads "delay 12.3ms".
 */
const settingText = ({ name, delayMs, polarityInverted }: SubSetting) =>
  `${name}: delay ${delayMs.toFixed(1)}ms${polarityInverted ? tr('subcomp_polarity_inverted') : ''}`

/** The compared patterns as cards, each with a button that takes it. */
export const candidateCards = (candidates: SubComposerCandidate[], take: (goal: string) => void) => html`
  <div class="a3d-subCards">
    ${candidates.map(
      ({ key, label, desc, best, rataDots, panggungSepiDots, jangkauJauhDots }) => html`
        <article class="a3d-subCard ${best ? 'best' : ''}">
          <header>
            <b>${label}</b>
            ${best ? html`<span class="a3d-subBest">TERBAIK</span>` : nothing}
            <button class="btn-small" type="button" @click=${() => take(key)}>Pakai</button>
          </header>
          <p class="note">${desc}</p>
          <p class="a3d-subRatings">
            ${rating('Rata kiri-kanan', rataDots)} ${rating('Panggung sepi', panggungSepiDots)}
            ${rating('Jangkau jauh', jangkauJauhDots)}
          </p>
        </article>`,
    )}
  </div>`

const rating = (caption: string, dots: number) =>
  html`<span>${caption} <span class="a3d-subDots" role="img" aria-label="${dots}/5">${dotsHtml(dots)}</span></span>`

/**
 * Needs a whole n from 0 to 5, as repeat throws on a negative count: 3 gives "●●●○○".
 */
const dotsHtml = (n: number) => '●'.repeat(n) + '○'.repeat(5 - n)
