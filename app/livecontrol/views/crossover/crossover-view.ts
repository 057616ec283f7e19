/*
 * Shows the driver groups' crossovers and delays as a graph with handles and a table of fields,
 * both drawn from the same rows. Typing, committing and dragging change those rows, and committed
 * or dragged values go through `crossovers` to the device. `paint` builds the whole card anew from
 * the rows, while the helpers ask for a repaint through `redraw`. The order at the end matters:
 * the first `paint` creates the graph, `dragHandles` attaches to it and yields `redraw`, and the
 * rows are loaded after that.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { bothLanguages } from '../../../shell/i18n/both-languages'
import { tr } from '../../../shell/i18n/tr'
import { fieldOf } from '../../../shell/input/fields'
import { storedText } from '../../../shell/input/stored-text'
import { page, publish, withdraw } from '../../../shell/page'
import { remind, toast } from '../../../shell/page-helpers'
import { type Drag, dragHandles } from '../../components/handle-drag'
import { latestWrites } from '../../components/latest-write'
import { IN_DOUBT, linkBadge, linkDoubts } from '../../components/link-doubt'
import { colourAt, draggedFrequency } from '../../components/plot'
import { colourDot, mountCard, viewHead } from '../../components/view-card'
import { alignmentOf, NUMBER_LABELS, type NumberField, type Texts } from './alignment-texts'
import { CORNER_OF_SIDE, crossoverGraph, type Handle } from './crossover-graph'
import { CROSSOVER_PLOT } from './crossover-response'
import { crossoverRows, enter, type Row, shownTexts } from './crossover-rows'
import { type CrossoverTransport, cornerText } from './high-pass-guard'
import { FORMER_ORDER } from './output-order'

const NOTE =
  "The groups are the driver groups of the Simulation view in this window. Writes go to the device's cabinet domain; a field-user connection cannot write these parameters at all. A group's gain, polarity and mute are not sent: set them at the amplifier."

/** Crossover and delay of every driver group, live in both directions between the design and the device. */
export function renderCrossoverAlignmentView(
  container: Element,
  deviceId: string,
  transport: CrossoverTransport,
) {
  const card = mountCard(container, 'xo-view')
  const crossovers = crossoverRows(transport, {
    isMounted: card.isMounted,
    // `redraw` and `doubts` are constants declared further down. The arrow functions put off
    // reading them until they are called; passing `redraw` itself here would throw a
    // ReferenceError.
    paint: () => redraw(),
    notify: toast,
    settle: row => doubts.settle(row),
  })
  // `rows` is taken once, so a change of groups appears in the table and the graph only if it is
  // made in this same array.
  const { rows, allRows, driftOf, nameOf } = crossovers
  const doubts = linkDoubts<Row>({
    // Locked rows keep the status they have instead of the doubtful one.
    shown: () => allRows.filter(row => !row.isLocked),
    doubt: row => Object.assign(row, { status: IN_DOUBT }),
    paint: () => redraw(),
  })
  const queueDragWrite = latestWrites<Row>()
  let selected: Handle | undefined

  // The reminder stands outside the card, so it needs its own check: a repaint that comes after
  // `unmount` must not bring it back.
  function paint(): void {
    if (card.isMounted()) remindOfWaiting()
    card.show(html`${viewHead(`Cabinet Crossover & Alignment — ${deviceId}`, linkBadge(), NOTE)}
      ${doubts.note({
        id: 'untuk mengirim crossover dan delay desain',
        en: 'to send it the crossovers and delays of the design',
      })}
      ${waitingNote()}
      ${crossoverGraph(rows, selected)}
      <div class="fit-table"><table class="lc-table xo-rows">
        <thead><tr>
          <th></th><th>Group</th><th>${NUMBER_LABELS.crossoverLow}</th><th>${NUMBER_LABELS.crossoverHigh}</th>
          <th>Order</th><th>${NUMBER_LABELS.delayMs}</th><th>Status</th>
        </tr></thead>
        <tbody>${rows.map(tableRow)}</tbody>
      </table></div>
      ${rows.some(({ index }) => driftOf(index)) ? html`<p class="warn" role="alert">⚠ ${bothLanguages(FORMER_ORDER)}</p>` : nothing}`)
  }

  /** In the header: a notice is soon gone, and was perhaps read in another view. */
  function remindOfWaiting(): void {
    // With nobody waiting `first` is undefined, and so is what `remind` gets. Three names such as
    // Sub, Mid and Top become "Sub +2".
    const [first, ...others] = crossovers.waitingNames()
    const names = others.length ? `${first} +${others.length}` : first
    // The Send button is drawn only when `waiting()` has rows. If there are names without such
    // rows, the notice points to Live Control without promising a button.
    const place = crossovers.waiting().length ? 'Live Control → Send' : 'Live Control'
    remind(first ? { id: `${names} menunggu: ${place}`, en: `${names} waiting: ${place}` } : undefined)
  }

  function waitingNote() {
    const waiting = crossovers.waiting()
    if (!waiting.length) return nothing
    // Held-back rows are listed with the high-pass that waits in their texts, not the one that the
    // device keeps, for example "Top 0 Hz (no high-pass)". The other waiting rows are listed by
    // name alone.
    const heldBack = waiting
      .filter(row => row.isHeldBack)
      .map(row => `${nameOf(row)} ${cornerText(alignmentOf(row.texts).crossoverLow)}`)
    const unsure = waiting.filter(row => !row.isHeldBack).map(nameOf)
    const list = (key: string, entries: string[]) =>
      entries.length
        ? html`<div><span data-i18n=${key} .innerHTML=${tr(key)}></span> <b>${entries.join(', ')}</b></div>`
        : nothing
    return html`<div class="banner warn bar" role="status">
      <div>${list('lc_held_back', heldBack)}${list('lc_unsure', unsure)}</div>
      <button @click=${crossovers.sendWaiting}>Send</button>
    </div>`
  }

  function tableRow(row: Row) {
    // The order select takes its value from here through `live`, which compares with the element's
    // present value. A choice by the user changes the element without lit's knowledge, so a
    // comparison with the last rendered value could leave the wrong option showing.
    const shown = shownTexts(row)
    const drift = driftOf(row.index)
    const name = nameOf(row)
    // Replaces the whole of `typed`, so at most one field of a row holds uncommitted text. The
    // row's `texts` stay as they are until the change event.
    const type = (field: keyof Texts) => (event: Event) => {
      row.typed = { [field]: fieldOf(event).value }
      paint()
    }
    // The text is entered before `typed` is emptied, and the row goes to `editRow` last, when it
    // holds the new text and nothing half typed.
    const commit = (field: keyof Texts) => (event: Event) => {
      enter(row, field, fieldOf(event).value)
      row.typed = {}
      crossovers.editRow(row)
    }
    // `nothing` removes the step attribute, which leaves the browser's default step of 1 for the
    // two corners. The delay passes 0.01, so 1.25 ms is a valid entry there.
    const numberCell = (
      field: NumberField,
      step?: number,
    ) => html`<td data-head=${NUMBER_LABELS[field]}><input type="number" name=${field}
      step=${step ?? nothing} aria-label="${name}: ${NUMBER_LABELS[field]}" ?disabled=${row.isLocked}
      ${storedText(row.texts[field])} @input=${type(field)} @change=${commit(field)}></td>`
    // A click inside a field bubbles up to the table row, so starting to edit selects the group as
    // well. A row click picks the low side, whichever field was hit.
    const select = () => {
      selected = { row, side: 'low' }
      paint()
    }
    return html`<tr data-group=${row.index} @click=${select}>
      <td class="row-title">${colourDot(colourAt(row.index))}</td>
      <td class="row-title">${name}${drift ? html` <span class="warn">⚠ ${drift}</span>` : nothing}</td>
      ${numberCell('crossoverLow')}${numberCell('crossoverHigh')}
      <td data-head="Order"><select name="crossoverOrder" aria-label="${name}: Order" ?disabled=${row.isLocked}
        .value=${live(shown.crossoverOrder)} @input=${type('crossoverOrder')} @change=${commit('crossoverOrder')}>
        <option value="2">LR2</option><option value="4">LR4</option>
      </select></td>
      ${numberCell('delayMs', 0.01)}
      <td class="row-wide lc-status ${row.status.tone}">${row.status.text}</td>
    </tr>`
  }

  // Both arguments are data attributes and therefore strings: the group is a position in `rows`,
  // and any handle other than "low" counts as the high side. A locked row gives no drag and leaves
  // the selection alone.
  function startDrag({ group, handle }: DOMStringMap): Drag | undefined {
    const row = rows[Number(group)]
    if (row.isLocked) return undefined
    const side = handle === 'low' ? 'low' : 'high'
    selected = { row, side }
    // A text that was typed back to what it was has had no change event.
    row.typed = {}
    return {
      move({ x }) {
        // Converted to a string because the row keeps its values as texts, so a dragged corner
        // takes the same way through `enter` as a typed one.
        const hertz = String(draggedFrequency(CROSSOVER_PLOT, x))
        enter(row, CORNER_OF_SIDE[side], hertz)
        // Who drags a high-pass down means it. A drag of the low-pass may find another one held back.
        queueDragWrite(row, () => crossovers.writeRow(row, side === 'low' ? hertz : undefined))
      },
    }
  }

  // This must come first, since `card.find('svg')` on the next line needs the graph to exist. It
  // calls `paint` directly because `redraw` has no value yet.
  paint()
  const redraw = dragHandles(card.find('svg'), startDrag, paint)
  for (const row of rows) crossovers.loadRow(row)
  const { syncFromDriverGroup, groupRemoved, followDesign } = crossovers
  publish({ __onMultiwayDataUpdated: followDesign })

  return {
    syncFromDriverGroup,
    groupRemoved,
    // The card is unmounted before the reminder is cleared, so that `paint` already finds it gone
    // and leaves the reminder empty.
    unmount(): void {
      card.unmount()
      remind()
      doubts.end()
      // A view that was mounted later has taken the hook over.
      if (page.__onMultiwayDataUpdated === followDesign) withdraw('__onMultiwayDataUpdated')
    },
  }
}

declare module '../../../shell/page' {
  interface Page {
    /** While a crossover view is mounted: it shows a new multi-way result, or other groups. */
    __onMultiwayDataUpdated(): void
  }
}
