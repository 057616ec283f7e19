/*
 * Draws the colour bar beside the maps, with its unit, level labels and tooltip. The caller passes
 * the top of the scale and the loudest seat; band and weighting are read from the map controls at
 * each call.
 */
import { html, nothing, render } from 'lit-html'
import { clamp } from '../../../../core/numbers'
import { bothLanguages } from '../../../shell/i18n/both-languages'
import { t } from '../../../shell/page-helpers'
import { BELOW, COLORS, legendLevels, SCALE_SPAN_DB } from '../../model/maps/map-colours'
import { bandCaption, mapSettings } from './map-bar'
import './map-legend.css'

const BAR_PX = 120

const gradient = COLORS.map((colour, i) => `${colour} ${((100 * i) / (COLORS.length - 1)).toFixed(1)}%`)

/**
 * Shown only for a finite level below the scale's bottom, so a loudest seat of -Infinity doesn't
 * bring it up.
 */
const ALL_BELOW = bothLanguages({
  id: 'Seluruh area penonton di bawah skala ini. Pilih "Warna: Otomatis".',
  en: 'The whole audience lies below this scale. Choose "Color: Auto".',
})

/** The colours of the maps and their levels; `top` and the level of the loudest seat in dB. */
export function drawLegend(top: number, loudestSeat: number): void {
  const { band, weighting } = mapSettings()
  const unit = `dB${weighting}`
  t('a3d-scaleUnit', unit)
  const legend = document.getElementById('a3d-legend')
  if (!legend) return
  const bottom = top - SCALE_SPAN_DB
  legend.title = `${unit} SPL · ${bandCaption(band)} · ${bottom}–${top} dB (warna bawah: < ${bottom} dB)`
  // Distance from the bar's upper end in pixels, moved up by 5 and kept between 0 and 110. The top
  // level lands at 0 instead of −5, the middle at 55, the bottom at 110 instead of 115.
  const tickAt = (level: number) => clamp(((top - level) / SCALE_SPAN_DB) * BAR_PX - 5, 0, BAR_PX - 10)
  render(
    html`
      <b>${unit}</b>
      <div class="a3d-legendScale" role="img" aria-label="Skala warna ${unit} SPL">
        <i style="background: linear-gradient(${gradient.join(', ')})"></i>
        <i class="a3d-legendBelow" style="background: ${BELOW}"></i>
        ${legendLevels(top).map(level => html`<span class="num" style="top: ${tickAt(level)}px">${level}</span>`)}
      </div>
      ${Number.isFinite(loudestSeat) && loudestSeat < bottom ? html`<p>${ALL_BELOW}</p>` : nothing}`,
    legend,
  )
}
