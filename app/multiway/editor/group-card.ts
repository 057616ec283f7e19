/*
 * Builds the card in which one driver group is edited, from its box and crossover to its port and
 * chain. Each part makes its controls with controlsFor, and their edits go to
 * updateDriverGroupField under the group's index. An edit that alters other parts of the card also
 * rebuilds the cards; other edits leave them standing. Whether the group has a chain decides
 * across several parts what is shown and what is locked.
 */
import { html } from 'lit-html'
import { DRIVER_FIGURES, GROUP_DRIVER_FIELDS } from '../../../contract/driver-figures'
import { type DriverGroup, groupColor } from '../../../contract/driver-group'
import { driverFacingAngleDeg } from '../../../core/geometry/interior/driver-facing'
import { rounded, storedNumber } from '../../../core/numbers'
import { PRESET_LABELS, PRESETS } from '../../design/driver-presets'
import { tr } from '../../shell/i18n/tr'
import { driverGroups, segmentsOf } from '../groups/driver-groups'
import { isPlacedAcross } from '../layout/group-layout'
import { checkBox, choice, controlsFor, inCapitals, removeButton } from './card-controls'
import { TIPS } from './card-tips'
import { chainSection } from './chain-section'
import { type Entered, rebuildCards } from './field-edit'
import { loadGroupDriverPreset, removeDriverGroup, updateDriverGroupField } from './group-edits'
import { hornSection } from './horn-section'

/**
 * Quick picks, with the left side as negative angles: -90 and not 270. The number field beside
 * them takes other angles too.
 */
const FACING_ANGLES = [0, 45, 90, 135, 180, -45, -90, -135]
/**
 * The keys are what is stored. A group without a polarity shows the first, normal, and nothing is
 * written by that.
 */
const POLARITIES = { normal: 'Polarity: Normal', inverted: 'Polarity: Inverted' }

/** A field that goes with its card reports what was half typed, though another group may have taken the place. */
const onlyWhileItStands = (group: DriverGroup, index: number) => ({
  capture: true,
  // Capturing on the section lets this run before the field's own handler. Say group 1 is removed
  // while one of its fields is half typed: index 1 now holds the next group, the comparison fails,
  // and the event is stopped before it can write to that one.
  handleEvent: (event: Event) => driverGroups[index] === group || event.stopPropagation(),
})

/**
 * The geometry offer and the cut list find their places in the card by ids that end in the index,
 * so a card has to be rendered again when its group's index changes.
 */
export const groupCard = (group: DriverGroup, index: number) =>
  html`<section class="mw-group-card ${group.mute ? 'muted' : ''}" style="--group: ${groupColor(index)}"
    @change=${onlyWhileItStands(group, index)}>
    <div class="mw-grid">${boxFields(group, index)}</div>
    <div class="mw-grid">${crossoverFields(group, index)}</div>
    <div class="mw-grid">${positionFields(group, index)}</div>
    <div class="mw-grid">${trimFields(group, index)}</div>
    <div class="mw-section">${driverPreset(group, index)}<div class="mw-grid">${driverFields(group, index)}</div>
      <p class="note warn" id="mwTotalQNote${index}"></p></div>
    ${hornSection(group, index)} ${hasStraightPort(group) ? portSection(group, index) : ''}
    ${chainSection(group, index)}
  </section>`

/** A straight port and a folded chain are never used together. */
const hasStraightPort = (group: DriverGroup) => group.boxType === 'ported' && !segmentsOf(group).length

/**
 * An emptied Chamber field is stored as null instead of an empty text, so that it counts as not
 * set.
 */
const controls = (group: DriverGroup, index: number) =>
  controlsFor(group, (field, value, isNumber) =>
    updateDriverGroupField(index, field, field === 'chamberId' ? value || null : value, isNumber),
  )

/**
 * For edits that show in more than their own control: a facing button also changes the angle
 * field, and mute changes the look of the whole card.
 */
function setAndRebuild(index: number, field: keyof DriverGroup, value: Entered): void {
  updateDriverGroupField(index, field, value)
  rebuildCards()
}

function boxFields(group: DriverGroup, index: number) {
  const { number, text, select } = controls(group, index)
  // With a chain, volume and tuning follow from its segments, so both fields are locked. Fb is
  // open in one case only: a ported box without segments.
  const hasChain = segmentsOf(group).length > 0
  return [
    text('Label', 'label'),
    select('Band', 'band', inCapitals('low', 'mid', 'high')),
    number('Qty', 'quantity', { min: 1, max: 8, step: 1 }),
    select('Wiring', 'wiring', { parallel: 'Parallel', series: 'Series' }),
    select('Box', 'boxType', { sealed: 'Sealed', ported: 'Ported' }, { reshapes: true, title: TIPS.boxType }),
    number('Vol(L)', 'volume', { disabled: hasChain, title: hasChain ? TIPS.volumeOfChain : undefined }),
    html`<div class="bar mw-geometry" id="mwGeometryOffer${index}" title=${TIPS.geometry}></div>`,
    number('Fb(Hz)', 'tuningFreq', {
      disabled: !hasStraightPort(group),
      title: hasChain ? TIPS.tuningOfChain : undefined,
    }),
    html`<p class="note warn mw-wide" id="mwTuningNote${index}"></p>`,
  ]
}

/**
 * The filter's keys look like numbers, so the select passes them on as such and 2 is stored, not
 * '2'. A missing order shows as LR4.
 */
function crossoverFields(group: DriverGroup, index: number) {
  const { number, select } = controls(group, index)
  return [
    number('XO Low(Hz)', 'crossoverLow', { placeholder: '—' }),
    number('XO High(Hz)', 'crossoverHigh', { placeholder: '—' }),
    select('Filter', 'crossoverOrder', { 2: 'LR2', 4: 'LR4' }, { shown: () => group.crossoverOrder || 4 }),
    select('Polaritas', 'polarity', POLARITIES, { wide: true, title: TIPS.polarity }),
  ]
}

function positionFields(group: DriverGroup, index: number) {
  const { number } = controls(group, index)
  // A drag leaves offsets with more digits than the field has room for.
  const offset = (label: string, axis: 'acoustic' | 'lateral' | 'vertical') =>
    number(label, `${axis}Offset`, {
      // Only the display is rounded: 12.3456 shows as 12.35 and stays stored in full until someone
      // edits the field. A group not placed across shows a blank with "auto", as a 0 would look
      // like a chosen position.
      shown: () =>
        axis === 'lateral' && !isPlacedAcross(group) ? '' : rounded(storedNumber(group[`${axis}Offset`]), 2),
      placeholder: axis === 'lateral' ? 'auto' : undefined,
      title: TIPS[axis],
      wide: axis === 'acoustic',
    })
  const angles = FACING_ANGLES.map(
    angle =>
      html`<button type="button" class="btn-small" title="${angle}°" @click=${() => setAndRebuild(index, 'facing', angle)}>${angle}°</button>`,
  )
  return [
    offset('Depan-Belakang(mm)', 'acoustic'),
    offset('Kiri-Kanan(mm)', 'lateral'),
    number('Arah Hadap (°)', 'facing', {
      // Shows the angle worked out for the group, which need not be a stored `facing`.
      shown: () => driverFacingAngleDeg(group),
      step: 1,
      title: TIPS.facing,
    }),
    html`<div class="facing-angles mw-wide">${angles}</div>`,
    offset('Atas-Bawah(mm)', 'vertical'),
  ]
}

/**
 * Delay and gain show 0 where the group has none, without storing it.
 */
function trimFields(group: DriverGroup, index: number) {
  const { number, text } = controls(group, index)
  const mute = checkBox('🔇 Mute', Boolean(group.mute), on => setAndRebuild(index, 'mute', on))
  return [
    number('Delay(ms)', 'delayMs', { shown: () => group.delayMs ?? 0, step: 0.01, title: TIPS.delay }),
    number('Gain(dB)', 'gainDb', { shown: () => group.gainDb ?? 0, step: 0.1, title: TIPS.gain }),
    number('Basket(in)', 'basketIn', { step: 0.5, min: 0, placeholder: 'auto', title: TIPS.basket }),
    text('Chamber', 'chamberId', { placeholder: 'belum diset', title: TIPS.chamber }),
    html`<div class="mw-mute" title=${TIPS.mute}>${mute}</div>`,
    removeButton('Hapus grup', () => removeDriverGroup(index)),
  ]
}

function driverPreset({ driverModelName: model }: DriverGroup, index: number) {
  // The empty key must come first, since choice falls back on the first option when the model is
  // unset or not among PRESETS. Its text then tells whether the group has a model name.
  const options = Object.fromEntries([
    ['', model ? '— Ganti Driver Preset —' : tr('mw_load_driver_preset_custom')],
    ...Object.keys(PRESETS).map(key => [key, (PRESET_LABELS[key] ?? key) + (key === model ? ' ✓' : '')]),
  ])
  // Picking the empty entry loads nothing and leaves the driver's figures alone.
  return choice('Driver', options, model, key => key && loadGroupDriverPreset(index, key), {
    title: TIPS.preset,
  })
}

/**
 * A group without a driver gets an empty record to read from, so its fields are blank. Edits don't
 * go into that record but by path, such as driver.Pe, through updateDriverGroupField, and always
 * as numbers.
 */
function driverFields(group: DriverGroup, index: number) {
  const { number } = controlsFor(group.driver ?? {}, (field, value) =>
    updateDriverGroupField(index, `driver.${field}`, value, true),
  )
  return GROUP_DRIVER_FIELDS.map(field => {
    const { unit } = DRIVER_FIGURES[field]
    return number(unit ? `${field} (${unit})` : field, field)
  })
}

function portSection(group: DriverGroup, index: number) {
  const { number, select } = controls(group, index)
  // Any shape but slot, an unset one included, gets the diameter field, in step with the select
  // showing round. The 7 is only shown until a diameter is entered. A change of shape swaps these
  // fields, which is why that select rebuilds the cards.
  const sizes =
    group.portShape === 'slot'
      ? [number('W(mm)', 'slotPortWMm', { min: 1 }), number('H(mm)', 'slotPortHMm', { min: 1 })]
      : number('Ø(cm)', 'portDiamCm', { shown: () => group.portDiamCm ?? 7, min: 1, step: 0.5 })
  return html`<div class="mw-section">
    <div class="mw-grid">
      <b class="mw-port">Port</b>
      ${select('Bentuk', 'portShape', { round: 'Bulat', slot: 'Slot' }, { reshapes: true })} ${sizes}
      ${number('Jumlah', 'portCount', { shown: () => group.portCount ?? 1, min: 1, max: 8, step: 1 })}
      ${number('L aktual(mm)', 'portLengthMm', { min: 0, placeholder: 'rekomendasi', wide: true, title: TIPS.portLength })}
    </div>
  </div>`
}
