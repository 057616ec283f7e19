/** The outline icon of each view button: a 24-unit drawing, shown 14 px square in the colour of the label. */
const drawing = (shapes: string) =>
  '<svg class="nav-icon" viewBox="0 0 24 24" width="14" height="14" fill="none" stroke="currentColor" ' +
  `stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${shapes}</svg>`

/**
 * Keyed by view name; the values are markup strings, so they have to be inserted as HTML, not as
 * text. The drawing is hidden from screen readers, which leaves the button's label to name it.
 * Shapes inherit "no fill" and a 1.6-unit stroke, about 0.9 px at 14/24 scale, so a solid spot
 * needs its own fill, as the centre of `reverse` has. Keep shapes off the edge by half a stroke:
 * in `array` the lower box ends at 13.5 + 9 = 22.5, its stroke at 23.3 of 24.
 */
export const NAV_ICON = {
  designer: drawing(
    '<circle cx="12" cy="12" r="6.5"/><circle cx="12" cy="12" r="2.5"/>' +
      '<path d="M12 1.5v2M12 20.5v2M1.5 12h2M20.5 12h2M4.6 4.6 6 6M18 18l1.4 1.4M4.6 19.4 6 18M18 6l1.4-1.4"/>',
  ),
  simulation: drawing('<path d="M2.5 20.5h19M4 20.5v-7h3.4v7M10.3 20.5V4h3.4v16.5M16.6 20.5V9H20v11.5"/>'),
  internal: drawing('<circle cx="10.5" cy="10.5" r="7"/><path d="m15.6 15.6 5.4 5.4"/>'),
  drawings: drawing('<path d="M3 4v17h17zM11 8V6.5M15 8V4.5M19 8V2.5"/>'),
  audio: drawing(
    '<path d="M3.5 14v-1.5a8.5 8.5 0 0 1 17 0V14"/>' +
      '<path d="M3.5 14h2A1.5 1.5 0 0 1 7 15.5V19a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 19z"/>' +
      '<path d="M20.5 14h-2a1.5 1.5 0 0 0-1.5 1.5V19a1.5 1.5 0 0 0 1.5 1.5h.5a1.5 1.5 0 0 0 1.5-1.5z"/>',
  ),
  array: drawing(
    '<rect x="5" y="1.5" width="14" height="9" rx="1"/><rect x="5" y="13.5" width="14" height="9" rx="1"/>' +
      '<circle cx="12" cy="6" r="2.4"/><circle cx="12" cy="18" r="2.4"/>',
  ),
  reverse: drawing(
    '<circle cx="12" cy="12" r="10"/><circle cx="12" cy="12" r="6.7"/><circle cx="12" cy="12" r="3.4"/>' +
      '<circle cx="12" cy="12" r="1" fill="currentColor"/>',
  ),
  livecontrol: drawing(
    '<path d="M5 3v8M5 15v6M12 3v3M12 10v11M19 3v11M19 18v3M2.5 13h5M9.5 8h5M16.5 16h5"/>',
  ),
  ai: drawing(
    '<path d="M4.5 4h15A1.5 1.5 0 0 1 21 5.5v10a1.5 1.5 0 0 1-1.5 1.5H11l-5 4v-4H4.5A1.5 1.5 0 0 1 3 15.5v-10A1.5 1.5 0 0 1 4.5 4z"/>',
  ),
}
