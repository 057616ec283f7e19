/*
 * Switches the Internal tab between the exploded 3D view and a flat section, and publishes the
 * drawing functions to the page. drawInternal reads the chosen view, shows the matching canvas and
 * draws into it; chosenSection supplies the flat picture and its title.
 */
import './sections.css'
import { publish } from '../../shell/page'
import { g, show, t } from '../../shell/page-helpers'
import { drawnCabinet } from '../drawn-cabinet'
import { initExploded3D, resizeExploded3D, updateExploded3D } from '../model3d/main'
import { type Picture, showPicture } from '../pen/picture'
import { drawCornerDetail, drawWoodPanel } from './corner-joint'
import { darkCallout, darkDimLine, drawDarkLegend, drawEngrHatch } from './dark-drafting'
import { drawDriverCrossSection } from './driver-anatomy'
import { drawDetailedBracingH, HORIZONTAL_SECTION } from './horizontal-section'
import { NETWORK_PATH } from './network-path'
import { VERTICAL_SECTION } from './vertical-section'

/** The tab's flat drawing. While the exploded view is chosen, it is the one that the tab starts with. */
export function chosenSection(): { title: string; picture: Picture } {
  // A network box has its own picture, whichever section is selected.
  if (drawnCabinet().boxType === 'network')
    return { title: 'Internal Network Path — live-linked to simulation', picture: NETWORK_PATH }
  // Every value but 'section_v' falls to the horizontal section, 'exploded' included.
  return g('internalView') === 'section_v'
    ? { title: 'Vertical Section — Side View Cut (B-B)', picture: VERTICAL_SECTION }
    : { title: 'Horizontal Section — Top View Cut (A-A)', picture: HORIZONTAL_SECTION }
}

const showSection = (picture: Picture): void => void showPicture('internalCanvas', picture)

export function drawInternal(): void {
  const isExploded = g('internalView') === 'exploded'
  // The canvases are switched before drawing, so the 3D view is already shown when it is set up
  // and resized.
  show('internalCanvas', !isExploded)
  show('explodedCanvas', isExploded)
  show('explodedControls', isExploded)
  if (isExploded) {
    t('internalViewTitle', 'Exploded Assembly — Joint Detail (CNC Reference)')
    initExploded3D()
    updateExploded3D()
    resizeExploded3D()
  } else {
    const { title, picture } = chosenSection()
    t('internalViewTitle', title)
    showSection(picture)
  }
  // Drawn with either view.
  drawCornerDetail()
}

const published = publish({
  drawInternal,
  // These three draw straight into the flat canvas and leave the title and the visible canvas as
  // they are.
  drawHorizontalSection: () => showSection(HORIZONTAL_SECTION),
  drawVerticalSection: () => showSection(VERTICAL_SECTION),
  drawNetworkPath: () => showSection(NETWORK_PATH),
  drawCornerDetail,
  drawWoodPanel,
  drawDriverCrossSection,
  drawDetailedBracingH,
  drawEngrHatch,
  darkCallout,
  darkDimLine,
  drawDarkLegend,
})
/**
 * Derived from the list above, so a function added there is typed on the page too.
 */
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
